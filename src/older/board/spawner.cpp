#include "older/board/spawner.h"

#include "older/data/counters.h"
#include "puzzle/level/collectable_placer.h"
#include "services/saving/saver.h"

namespace Vadirivu::Older {

using VodavaVozazu::CollectableType;

/// A chance of 0 never comes true, and 1 always does.
static bool IsLucky(float chance, Random& random = Random::Get()) {
  return chance > 0 && random.Float() <= chance;
}

/// What there is to find in this level, or None. It is the same when the level begins anew.
static CollectableType ChooseItem(const Spawns& spawns, int level) {
  Random luck;
  luck.Seed(static_cast<std::uint32_t>(level));
  if (level < 10 || !IsLucky(spawns.ItemChance(level), luck)) return CollectableType::None;
  if (spawns.KindAt(level) == SpawnedKind::Collectable)
    return Collection::Get().FindMissing() ? CollectableType::Jigsaw : CollectableType::None;
  bool isTaken = Saver().Deserialize<bool>("SPAWN_KEY_ITEM_SPAWNED");
  return isTaken ? CollectableType::None : CollectableType::Key;
}

void SpawnItems(VodavaVozazu::Level::IProcessor& board, const Spawns& spawns, int level, bool isGemLevel) {
  auto bands = board.rubbers;
  Random::Get().Shuffle(bands);
  // Each on the way of another band, so that all of them can be had.
  auto place = [&](CollectableType type) {
    std::vector<Vector3> places;
    for (; places.empty() && !bands.empty(); bands.pop_back())
      places = VodavaVozazu::Gameplay::Loader::FindFreePlaces(board, *bands.back());
    if (places.empty()) return;
    auto& thing = board.CreateCollectable(type);
    thing.SetPosition(Random::Get().Pick(places));
    thing.animator->main->ShowImmediately();
  };
  if (isGemLevel) {
    for (std::size_t i = 0; i < board.rubbers.size(); ++i) place(CollectableType::Gem);
    return;
  }
  if (auto item = ChooseItem(spawns, level); item != CollectableType::None) place(item);
  auto gems = spawns.GemsAt(level);
  for (int i = 0; i < gems.count; ++i)
    if (IsLucky(gems.chance)) place(CollectableType::Gem);
}

}  // namespace Vadirivu::Older
