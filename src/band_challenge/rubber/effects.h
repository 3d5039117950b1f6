#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "framework/animator.h"

namespace Vadirivu {

/// Counts in a label: `TweenTextInt(label, 0, 250, 1.5f, Ease::InOutExpo, "+")`.
Engine::Tween TweenTextInt(Engine::Label& text, int initialValue, int finalValue, float seconds,
                           Engine::Ease ease = Engine::Ease::OutQuad, std::string prefix = {},
                           std::string postfix = {});

/// Lets something swell and swing back. However often it is interrupted, it ends as large as it was at first.
class TransformPunchScaleAnimator final : public IAnimator<> {
 public:
  void Play() override;
  void PlayImmediately() override { Stop(); }
  void Stop() override;
  bool IsPlaying() const override { return _tween.IsPlaying(); }

 private:
  void OnDestroy() override { _tween.Kill(); }

  Vector3 punch{1};
  float duration = 1, delay = 0;
  int vibrato = 10;
  float elasticity = 1;
  Engine::Ease ease = Engine::Ease::Unset;
  int loops = 1;
  Engine::LoopKind loopKind = Engine::LoopKind::Restart;
  Ref<Transform> animationObject;
  FIELDS(punch, duration, delay, vibrato, elasticity, ease, loops, loopKind, animationObject)

  Engine::Tween _tween;
  std::optional<Vector3> _startScale;
};

}  // namespace Vadirivu
