#pragma once

#include "engine/ui/layout.h"
#include "ui/buttons.h"

namespace Vadirivu {

enum class SettingsSwitchButtonAnimatorType { Default, OneButton, TwoButtons, ThreeButtons };
VALUES(SettingsSwitchButtonAnimatorType, Default, OneButton, TwoButtons, ThreeButtons)

/// Is on or off, and moves accordingly. It starts in its default state by a real switch.
class SwitchButton : public ButtonView {
 public:
  bool IsSwitched() const { return _isSwitched; }
  Signal<bool> Switched;         // to the new state, before it moves
  Signal<> OnEnded, OffEnded;    // it has moved there

  void Switch();
  /// At once, if that is another state.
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

/// A row that becomes a column by a flag.
using HorizontalAndVerticalLayoutGroup = Engine::StackLayout;

/// Lines its children up at even steps: a row about its middle, a column from its origin.
class LayoutSorter : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  bool isVertical = false;
  float spaceBetween = 100;
  void SortImmediately(bool withInactive = false);
  FIELDS(isVertical, spaceBetween)
};

/// Does it with some of many items, and may take its time.
template <class Item>
class VerticalLayoutSorter {
 public:
  float spaceBetween = 100, sortDuration = 0.3f;

  /// `filter` tells whether an item is taken, and what is moved for it.
  void Setup(std::function<std::vector<Item>()> items, std::function<std::pair<bool, Transform*>(const Item&)> filter) {
    _itemsToSort = std::move(items);
    _filterSortingBy = std::move(filter);
  }
  void SortImmediately() {
    ForEachTaken([](Transform& item, float y) {
      auto place = item.LocalPosition();
      item.SetLocalPosition({place.x, y, place.z});
    });
  }
  void Sort() {
    ForEachTaken([this](Transform& item, float y) {
      _tweens.push_back(Engine::LocalMoveTo(item, Engine::Axis::Y, y, sortDuration));
    });
  }

 private:
  template <class Place>
  void ForEachTaken(Place place) {
    for (auto& tween : _tweens) tween.Kill();
    _tweens.clear();
    float y = 0;
    for (auto& item : _itemsToSort())
      if (auto [isTaken, transform] = _filterSortingBy(item); isTaken) place(*transform, y), y += spaceBetween;
  }

  std::function<std::vector<Item>()> _itemsToSort;
  std::function<std::pair<bool, Transform*>(const Item&)> _filterSortingBy;
  std::vector<Engine::Tween> _tweens;
};

/// Makes the content of a scroll view as large as some rectangles together, once after all that asked for it in a frame.
class ScrollContentFitter : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Signal<> OnFitCalled;  // raise it
  FIELDS(rect, contentTransforms, offset, alignBothSides, isVertical)

 protected:
  void OnCreate() override;

 private:
  void Fit(int axis);

  Ref<Engine::Rectangle> rect;
  std::vector<Ref<Engine::Rectangle>> contentTransforms;
  Vector2 offset{0};
  bool alignBothSides = false, isVertical = true;
  bool _isFitCalled = false;
};

}  // namespace Vadirivu
