#pragma once

#include "ui/views/buttons.h"

namespace Vadirivu {

NAMED_ENUM(SettingsSwitchButtonAnimatorType, Default, OneButton, TwoButtons, ThreeButtons)

/// A switch that is on or off, and moves accordingly. It starts by switching to its default state.
/// The second half of a double click doesn't switch it back.
class SwitchButton : public ButtonView {
 public:
  SwitchButton() { wakesAfter = 0.3f; }
  bool IsSwitched() const { return _isSwitched; }
  Signal<bool> Switched;       // to the new state, before it moves
  Signal<> OnEnded, OffEnded;  // it has moved there

  void Switch();
  /// As a tap does it.
  void SwitchAndMove();
  /// Switches at once, if that is another state.
  SwitchButton& SetupSwitchState(bool isOn);
  /// Which of its animations it plays from now on.
  void SetSwitchOnModule(SettingsSwitchButtonAnimatorType type) { _on = Choose(switchOnModules, type); }
  void SetSwitchOffModule(SettingsSwitchButtonAnimatorType type) { _off = Choose(switchOffModules, type); }
  /// The state after the next switch.
  Task<bool> AsyncWaitSwitch(CancellationToken token = {});

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  virtual void OnSwitched(bool /*isOn*/) {}
  virtual void OnOnEnded() {}
  virtual void OnOffEnded() {}
  void OnInit() override;
  void OnClick(const Engine::PointerEvent& event) override;
  void OnDestroy() override;

 private:
  using Motions = ListedDictionary<SettingsSwitchButtonAnimatorType, ToolKit::Motion>;
  static const ToolKit::Motion* Choose(const Motions& motions, SettingsSwitchButtonAnimatorType type);
  const ToolKit::Motion& Current() const;

  Motions switchOnModules, switchOffModules;
  bool defaultSwitchState = false;
  const ToolKit::Motion *_on = nullptr, *_off = nullptr;
  Engine::Tween _switchTween;
  bool _isSwitched = false, _wasSwitched = false;
};

/// Shows one of two things.
class ContainerSwitchButton : public SwitchButton {
 public:
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnSwitched(bool isOn) override;

 private:
  Ref<SceneObject> offContainer, onContainer;
};

}  // namespace Vadirivu
