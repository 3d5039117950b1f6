#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rectangle.h"
#include "framework/module.h"

namespace UIBuilder {

/// A switch for tools. It moves in real time, so also while the game stands still.
class UIToggle final : public Engine::Component, public Engine::PointerListener {
 public:
  /// Writing this field neither changes its look nor notifies anybody.
  bool State = false;
  Engine::Signal<bool> OnValueChange;  // comes last
  Engine::Signal<> ValueSetOn, ValueSetOff;

  /// Setting the same value again does nothing, unless it is `hard`.
  void SetValueAnimated(bool value, bool hard = false) { Set(value, hard, swichDuration); }
  void SetValueImmediately(bool value, bool hard = false) { Set(value, hard, 0); }

  FIELDS(swichDuration, swichEase, toggle, background, toggleMoveRange, toggleOnColor, toggleOffColor,
         BackgroundOnColor, BackgroundOffColor)

 private:
  void PointerClick(const Engine::PointerEvent&) override { SetValueAnimated(!State, true); }
  void Set(bool value, bool hard, float seconds);

  float swichDuration = 0.15f;
  Engine::Ease swichEase = Engine::Ease::OutQuad;
  Engine::Ref<Engine::Image> toggle, background;  // the knob, and what it slides on
  Engine::Vector2 toggleMoveRange{0};             // its x when off and when on
  Engine::Color toggleOnColor, toggleOffColor, BackgroundOnColor, BackgroundOffColor;
  Engine::OwnedTween _motion{Token()};
};

}  // namespace UIBuilder
