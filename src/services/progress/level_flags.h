#pragma once

#include "engine/core/fields.h"

namespace Vadirivu::Sprackle {

/// What a level has and how it is played. The numbers lie in saved levels.
NAMED_FLAGS(LevelFlags, None = 0, Majong = 1, Gem = 2, Big = 4, Long = 8, Tutorial = 16, Picture = 32,
            ColorZones = 64, ColoredPins = 128, BlackHoles = 256, Gates = 512, BlockedPins = 1024,
            MovingStack = 2048, RotateLevel = 4096, MovablePins = 8192, HittableTargets = 16384,
            DragPins = 32768, NeonRubbers = 65536, CompositeLevel = 131072, ZipLevel = 262144,
            ZipVodavaVozazu = 524288)

constexpr LevelFlags operator|(LevelFlags a, LevelFlags b) {
  return static_cast<LevelFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr LevelFlags operator&(LevelFlags a, LevelFlags b) {
  return static_cast<LevelFlags>(static_cast<int>(a) & static_cast<int>(b));
}

/// Whether a level has all of them; it always has `None`.
constexpr bool Has(LevelFlags level, LevelFlags flags) {
  return (level & flags) == flags;
}

}  // namespace Vadirivu::Sprackle
