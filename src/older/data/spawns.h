#pragma once

#include "older/data/levels.h"

namespace Vadirivu::Older {

NAMED_ENUM(SpawnedKind, Collectable, Key)

struct GemSpawn {
  int count = 0;
  float chance = 0;
  FIELDS(count, chance)
};

/// Decides what lies in which level. Each list begins at a level and repeats.
struct Spawns {
  int gemStart = 0, itemStart = 0;
  std::vector<GemSpawn> gems;
  std::vector<float> items;  // the chance of a thing or a key
  int turn = 10;             // levels with things, then as many with keys
  FIELDS(gemStart, itemStart, gems, items, turn)

  GemSpawn GemsAt(int level) const { return Looped(gems, level - gemStart); }
  float ItemChance(int level) const { return Looped(items, level - itemStart); }
  SpawnedKind KindAt(int level) const {
    bool isKey = turn > 0 && level >= itemStart && (level - itemStart) / turn % 2 == 1;
    return isKey ? SpawnedKind::Key : SpawnedKind::Collectable;
  }
};

}  // namespace Vadirivu::Older
