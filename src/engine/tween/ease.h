#pragma once

#include "engine/core/curve.h"

namespace Engine {

/// How a movement speeds up and slows down. Levels save the numbers, so they never change.
// clang-format off
NAMED_ENUM(Ease,
  Unset = 0,  // OutQuad
  Linear = 1,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InElastic, OutElastic, InOutElastic,
  InBack, OutBack, InOutBack,
  InBounce, OutBounce, InOutBounce,
  Custom = 37  // a curve, stretched to the duration
)
// clang-format on

/// 0 at 0 and 1 at 1; some go beyond in between. `strength` is how far Back overshoots (1.70158 by default)
/// or the amplitude of Elastic (1); `period` is that of Elastic (0.3).
float Eased(Ease ease, float t, float strength = 0, float period = 0);

inline float Between(float from, float to, float t, Ease ease) {
  return from + (to - from) * Eased(ease, t);
}

}  // namespace Engine
