/*
 * Maps the time of a tween, from 0 to 1, to its progress. `Eased` settles the plain cases itself
 * and derives the others from `EaseIn`, which holds one formula for each family: mirrored for out,
 * and two halves for in and out. It keeps no state. A strength or period of 0 stands for the
 * default.
 */
#include "engine/tween/ease.h"

#include <cmath>
#include <numbers>

namespace Engine {

static constexpr float Pi = std::numbers::pi_v<float>;

/// The way in. Out is the same backwards, and InOut is both, each half as long.
static float EaseIn(Ease ease, float t, float strength, float period) {
  switch (ease) {
    case Ease::InSine:
      return 1 - std::cos(t * Pi / 2);
    case Ease::InQuad:
      return t * t;
    case Ease::InCubic:
      return t * t * t;
    case Ease::InQuart:
      return t * t * t * t;
    case Ease::InQuint:
      return t * t * t * t * t;
    case Ease::InExpo:
      return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case Ease::InCirc:
      return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Ease::InElastic: {
      if (t <= 0 || t >= 1) return t;
      if (period <= 0) period = 0.3f;
      float shift = period / 4;
      // The arcsine needs 1 / strength to be at most 1, so smaller strengths are raised to 1,
      // where the shift is a quarter of the period.
      if (strength < 1) {
        strength = 1;
      } else {
        shift = period / (2 * Pi) * std::asin(1 / strength);
      }
      return -strength * std::exp2(10 * (t - 1)) * std::sin((t - 1 - shift) * 2 * Pi / period);
    }
    case Ease::InBack: {
      if (strength == 0) strength = 1.70158f;
      return t * t * ((strength + 1) * t - strength);
    }
    case Ease::InBounce: {
      t = 1 - t;  // falling on to the ground and up again, three times
      auto arc = [t](float top) { return 7.5625f * (t - top) * (t - top); };
      if (t < 1 / 2.75f) return 1 - arc(0);
      if (t < 2 / 2.75f) return 1 - (arc(1.5f / 2.75f) + 0.75f);
      if (t < 2.5f / 2.75f) return 1 - (arc(2.25f / 2.75f) + 0.9375f);
      return 1 - (arc(2.625f / 2.75f) + 0.984375f);
    }
    default:
      return t;
  }
}

float Eased(Ease ease, float t, float strength, float period) {
  if (ease == Ease::Unset || ease == Ease::OutQuad) return t * (2 - t);
  if (ease <= Ease::Linear || ease >= Ease::Custom) return t;
  // Relies on the order of the enum: from 2 on, each family has three values in a row.
  int kind = (static_cast<int>(ease) - 2) % 3;  // in, out, in and out
  auto in = Ease{static_cast<int>(ease) - kind};
  if (kind == 0) return EaseIn(in, t, strength, period);
  if (kind == 1) return 1 - EaseIn(in, 1 - t, strength, period);
  if (in == Ease::InBack) strength = (strength == 0 ? 1.70158f : strength) * 1.525f;
  if (in == Ease::InElastic) period = (period <= 0 ? 0.3f : period) * 1.5f;
  // InOutQuad at 0.25 gives 0.5 * 0.5 / 2 = 0.125, and at 0.75 the mirrored 0.875; both halves
  // meet at 0.5.
  return t < 0.5f ? EaseIn(in, 2 * t, strength, period) / 2 : 1 - EaseIn(in, 2 - 2 * t, strength, period) / 2;
}

}  // namespace Engine
