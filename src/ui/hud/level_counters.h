#pragma once

#include "ui/widgets/counters.h"
#include "ui/widgets/looks.h"

// Shows which level is being played:
//
//   Choice<LevelCounterBase> counter;                   // in words, or in boxes
//   counter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("LEVEL");
//   counter->SetupValue(12);

namespace Vadirivu {

NAMED_ENUM(BoxStateType, Inactive, Active, Complete)

/// A numbered box with one look for each state.
class LevelBox : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void SetState(BoxStateType state);
  BoxStateType State() const { return _state; }
  /// Written wherever it has a number.
  void SetValue(int value);
  void SetActive(bool isActive);
  FIELDS(states, texts)

 private:
  Looks<BoxStateType> states;
  std::vector<Ref<Engine::Label>> texts;
  BoxStateType _state{};
};

/// Swells and shrinks as long as it is seen.
class ActiveBoxState : public Engine::Component {
 public:
  FIELDS(bounceValue, inDuration, inEase, outDuration, outEase)

 protected:
  void OnCreate() override { _defaultScale = Object().transform.LocalScale(); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  float bounceValue = 0.1f;  // how much it grows
  float inDuration = 0.5f;
  Engine::Ease inEase = Engine::Ease::InOutSine;
  float outDuration = 0.5f;
  Engine::Ease outEase = Engine::Ease::InOutSine;
  Vector3 _defaultScale{1};
  Engine::OwnedTween _bounce{Token()};
};

class LevelCounterBase : public View {
 public:
  virtual void SetupValue(int /*level*/) {}
  virtual LevelCounterBase& SetupMin(int /*min*/) { return *this; }
  virtual LevelCounterBase& SetupMax(int /*max*/) { return *this; }
  virtual LevelCounterBase& SetupShowMax(bool /*isShown*/) { return *this; }
  virtual LevelCounterBase& SetupPrefix(const std::string& /*text*/) { return *this; }
};

/// In words: "LEVEL 12".
class LevelCounterV1 : public LevelCounterBase {
 public:
  void SetupValue(int level) override { counter->SetupStart(level); }
  LevelCounterBase& SetupMin(int min) override;
  LevelCounterBase& SetupMax(int max) override;
  LevelCounterBase& SetupShowMax(bool isShown) override;
  LevelCounterBase& SetupPrefix(const std::string& text) override;
  FIELDS_OF(LevelCounterBase, counter)

 protected:
  void OnInit() override;

 private:
  Ref<UniversalCounter> counter;
};

/// As one of a few boxes, whose numbers go on with the levels.
class LevelCounterV2 : public LevelCounterBase {
 public:
  void SetupValue(int level) override;
  FIELDS_OF(LevelCounterBase, boxes)

 protected:
  void OnBeforeShow() override;
  void OnAfterHide() override;
  /// The boxes before `active` are complete.
  void SetupBoxes(int firstNumber, int active);

  std::vector<Ref<LevelBox>> boxes;
};

/// The parts of a level that is made of several, with a chest at the end. They count from 0, and are set up
/// after it is shown.
class ComplexLevelCounter : public LevelCounterV2 {
 public:
  void SetupValue(int part) override;
  LevelCounterBase& SetupMax(int count) override;
  void SetActiveChest(bool isActive) { chest->SetActive(isActive); }
  FIELDS_OF(LevelCounterV2, chest)

 protected:
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  Ref<SceneObject> chest;
};

}  // namespace Vadirivu
