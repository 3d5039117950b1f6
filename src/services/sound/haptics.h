#pragma once

#include "engine/core/fields.h"
#include "engine/core/signal.h"

namespace Vadirivu {

NAMED_ENUM(HapticType, None, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact)

/// Small knocks that the player feels.
struct Haptics {
  static inline bool isOn = true;
  static void Play(HapticType kind) {
    if (isOn && kind != HapticType::None) Played.Raise(kind);
  }
  static inline Engine::Signal<HapticType> Played;
  /// From now on game pads and phones vibrate.
  static void UseDevices();
};

}  // namespace Vadirivu
