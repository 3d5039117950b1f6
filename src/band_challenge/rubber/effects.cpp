/*
 * Turns values over time into what is seen: a count written into a label, and a scale that swells
 * and swings back around a remembered resting size.
 */
#include "band_challenge/rubber/effects.h"

namespace Vadirivu {

Engine::Tween TweenTextInt(Engine::Label& text, int initialValue, int finalValue, float seconds,
                           Engine::Ease ease, std::string prefix, std::string postfix) {
  auto show = [label = Ref(text), prefix = std::move(prefix), postfix = std::move(postfix)](float value) {
    // Rounds to the nearest whole number, so 249.6 already reads 250.
    label->SetText(fmt::format("{}{}{}", prefix, std::lround(value), postfix));
  };
  return Engine::TweenFrom(static_cast<float>(initialValue), static_cast<float>(finalValue), seconds, show)
      .SetEase(ease)
      .SetTarget(text);
}

void TransformPunchScaleAnimator::Play() {
  Stop();
  _tween = Engine::PunchScale(*animationObject, punch, duration, vibrato, elasticity);
  _tween.SetDelay(delay).SetEase(ease).SetLoops(loops, loopKind);
}

void TransformPunchScaleAnimator::Stop() {
  // Taken once, before the first punch; later on it could be a swollen scale.
  if (!_startScale) _startScale = animationObject->LocalScale();
  _tween.Kill();
  animationObject->SetLocalScale(*_startScale);
}

static const NamedComponent<TransformPunchScaleAnimator> punchScale("PunchScale");

}  // namespace Vadirivu
