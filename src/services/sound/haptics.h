#pragma once

#include "engine/core/fields.h"
#include "engine/core/signal.h"

namespace Vadirivu {

NAMED_ENUM(HapticType, None, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact)

/// Small knocks that the player feels.
struct Haptics {
  static inline bool isOn = true;
  /// One that isn't stronger than the last is left out until that is over: many at once would buzz.
  static void Play(HapticType kind);
  static inline Engine::Signal<HapticType> Played;
  /// From now on game pads and phones vibrate.
  static void UseDevices();
};

}  // namespace Vadirivu
