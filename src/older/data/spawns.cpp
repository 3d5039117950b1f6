/*
 * Looks up what a level offers, counting from the start of each list; levels before it get nothing
 * from that list.
 */
#include "older/data/spawns.h"

#include "older/data/levels.h"

namespace Vadirivu::Older {

GemSpawn Spawns::GemsAt(int level) const {
  int place = Wrap(level - gemStart, gems.size());
  return place < 0 ? GemSpawn() : gems[static_cast<std::size_t>(place)];
}
SpawnedKind Spawns::KindAt(int level) const {
  // With itemStart 5 and turn 10, levels 5 to 14 have things and 15 to 24 keys.
  return turn > 0 && level >= itemStart && (level - itemStart) / turn % 2 == 1 ? SpawnedKind::Key
                                                                               : SpawnedKind::Collectable;
}
float Spawns::ItemChance(int level) const {
  int place = Wrap(level - itemStart, items.size());
  return place < 0 ? 0 : items[static_cast<std::size_t>(place)];
}

}  // namespace Vadirivu::Older
