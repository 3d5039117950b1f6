/*
 * Switches a UIToggle: Set records the state, moves the knob and tints both images in one joint
 * motion, then tells the listeners.
 */
#include "debug/toggle.h"

namespace UIBuilder {

using namespace Engine;

static const NamedComponent<UIToggle> toggle("UIToggle");

// The height is read afresh at each step, so the slide changes only x.
static Tween Slide(Rectangle& knob, float x, float seconds) {
  return TweenTo([&knob] { return knob.AnchoredPosition().x; },
                 [&knob](float now) { knob.SetAnchoredPosition({now, knob.AnchoredPosition().y}); }, x,
                 seconds);
}
static Tween Tint(Image& image, const Color& color, float seconds) {
  return TweenTo([&image] { return image.color; }, [&image](Color now) { image.color = now; }, color,
                 seconds);
}

void UIToggle::Set(bool value, bool hard, float seconds) {
  if (!hard && value == State) return;
  // Written before the signals are raised, so a listener that reads State finds the new value.
  State = value;
  auto x = value ? toggleMoveRange.y : toggleMoveRange.x;
  auto motion = Sequence::New();
  for (auto& part : {Slide(toggle->Object().Get<Rectangle>(), x, seconds),
                     Tint(*toggle, value ? toggleOnColor : toggleOffColor, seconds),
                     Tint(*background, value ? BackgroundOnColor : BackgroundOffColor, seconds)})
    motion.Join(Tween(part).SetEase(swichEase));
  motion.SetUnscaled();
  _motion = motion;
  // An immediate change takes the same path as an animated one and is merely finished at once, so
  // its final look is there before anybody is notified.
  if (seconds == 0) _motion.Complete();
  value ? ValueSetOn.Raise() : ValueSetOff.Raise();
  OnValueChange.Raise(value);
}

}  // namespace UIBuilder
