#include "debug/toggle.h"

namespace UIBuilder {

using namespace Engine;

static const NamedComponent<UIToggle> toggle("UIToggle");

static Tween Slide(Rectangle& knob, float x, float seconds) {
  return TweenTo([&knob] { return knob.AnchoredPosition().x; },
                 [&knob](float now) { knob.SetAnchoredPosition({now, knob.AnchoredPosition().y}); }, x,
                 seconds)
      .SetTarget(knob);
}
static Tween Tint(Image& image, const Color& color, float seconds) {
  return TweenTo([&image] { return image.color; }, [&image](Color now) { image.color = now; }, color, seconds)
      .SetTarget(image);
}

void UIToggle::Set(bool value, bool hard, float seconds) {
  if (!hard && value == State) return;
  State = value;
  Stop();
  auto& knob = toggle->Object().Get<Rectangle>();
  tweens0 = {Slide(knob, value ? toggleMoveRange.y : toggleMoveRange.x, seconds),
             Tint(*toggle, value ? toggleOnColor : toggleOffColor, seconds),
             Tint(*background, value ? BackgroundOnColor : BackgroundOffColor, seconds)};
  for (auto& tween : tweens0) {
    tween.SetEase(swichEase).SetUnscaled();
    if (seconds == 0) tween.Complete();
  }
  value ? ValueSetOn.Raise() : ValueSetOff.Raise();
  OnValueChange.Raise(value);
}

void UIToggle::Stop() {
  for (auto& tween : tweens0) tween.Kill();
  tweens0.clear();
}

}  // namespace UIBuilder
