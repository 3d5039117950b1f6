#pragma once

#include "engine/core/fields.h"
#include "engine/core/signal.h"

namespace Vadirivu {

enum class HapticType { None, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact };
VALUES(HapticType, None, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact)

/// Small knocks that the player feels.
struct Haptics {
  static inline bool isOn = true;
  static void Play(HapticType kind) {
    if (isOn && kind != HapticType::None) Played.Raise(kind);
  }
  /// A device that can vibrate listens to this.
  static inline Engine::Signal<HapticType> Played;
};

}  // namespace Vadirivu
