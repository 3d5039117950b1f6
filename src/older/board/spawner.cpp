#include "older/board/spawner.h"

#include "engine/ui/graphic.h"
#include "older/data/counters.h"
#include "older/data/options.h"
#include "puzzle/level/collectable_placer.h"
#include "services/saving/saver.h"

namespace Vadirivu::Older {

using VodavaVozazu::CollectableType;

/// Drawn once for each level: beginning anew is no second chance.
static float LuckAt(int level) {
  constexpr const char *levelKey = "SPAWN_LUCK_LEVEL", *luckKey = "SPAWN_LUCK";
  auto& stored = Engine::Preferences::Get();
  if (stored.Int(levelKey, -1) != level) {
    Keep(luckKey, Random::Get().Float());
    Keep(levelKey, level);
  }
  return stored.Float(luckKey);
}
/// A chance of 0 never comes true, and 1 always does.
static bool Comes(float chance, float luck) {
  return chance > 0 && luck <= chance;
}

bool IsKeyTaken() {
  return Saver().Deserialize<bool>("SPAWN_KEY_ITEM_SPAWNED");
}

/// What there is to find in this level, or None.
static CollectableType ChooseItem(const Spawns& spawns, int level) {
  if (level < 10 || !Comes(spawns.ItemChance(level), LuckAt(level))) return CollectableType::None;
  if (spawns.KindAt(level) == SpawnedKind::Collectable)
    return Collection::Get().FindMissing() ? CollectableType::Jigsaw : CollectableType::None;
  return IsKeyTaken() ? CollectableType::None : CollectableType::Key;
}

/// Beyond each pin, in line with any other one: there the band flies that has let go of all others. The picture of the
/// board needn't grow for it, or only by the room aside.
static std::vector<Vector3> FindPlaces(const VodavaVozazu::Level::IProcessor& board,
                                       const VodavaVozazu::Rubber::IProcessor& band, float aside) {
  if (board.pins.empty()) return {};
  constexpr float nearest = 0.9f, farthest = 2, step = 0.1f;
  constexpr int none = -1;  // its own band would cover it, too
  Engine::Bounds pins(board.pins.front()->root->Position(), Vector3(0));
  for (auto& pin : board.pins) pins.Encapsulate(pin->root->Position());
  auto isFree = [&](const Vector3& place) {
    return place.z >= pins.Min().z - aside && place.z <= pins.Max().z + aside &&
           place.y >= pins.Min().y - 1 && place.y <= pins.Max().y + 1 &&
           VodavaVozazu::Gameplay::Loader::IsFree(board, place, none);
  };
  std::vector<Vector3> places;
  auto points = band.path->ToActivePoints();
  for (auto* end : points)
    for (auto* other : points) {
      constexpr Vector3 flat(0, 1, 1);
      auto from = end->Position() * flat, way = Engine::Normalized(from - other->Position() * flat);
      std::vector<Vector3> free;
      for (float away = nearest; end != other && away <= farthest; away += step)
        if (auto place = from + way * away; isFree(place)) free.push_back(place);
      if (!free.empty()) places.push_back(Random::Get().Pick(free));
    }
  return places;
}

void PutItem(VodavaVozazu::Level::IProcessor& board, CollectableType type, const Vector3& place) {
  auto& thing = board.CreateCollectable(type);
  thing.SetPosition(place);
  if (auto* next = type == CollectableType::Jigsaw ? Collection::Get().FindMissing() : nullptr)
    for (auto* picture : thing.Object().All<Engine::Image>()) picture->sprite = next->icon;
  thing.animator->main->ShowImmediately();
}

void SpawnItems(VodavaVozazu::Level::IProcessor& board, const Spawns& spawns, int level, bool isGemLevel) {
  auto bands = board.rubbers;
  Random::Get().Shuffle(bands);
  const auto all = bands;
  // Each on the way of another band, so that all of them can be had.
  auto place = [&](CollectableType type) {
    std::vector<Vector3> places;
    for (; places.empty() && !bands.empty(); bands.pop_back()) places = FindPlaces(board, *bands.back(), 0);
    constexpr float room = 0.7f;  // on the screen it is still whole
    if (type != CollectableType::Gem)
      for (auto band = all.begin(); places.empty() && band != all.end(); ++band)
        places = FindPlaces(board, **band, room);
    if (!places.empty())
      PutItem(board, type, Random::Get().Pick(places));
    else if (type != CollectableType::Gem)
      Engine::LogError("Spawn Item[{}] Failed. spawnLinesInRubbers.Count == 0",
                       type == CollectableType::Key ? "Key" : "Collectable");
  };
  if (isGemLevel) {
    for (std::size_t i = 0; i < board.rubbers.size(); ++i) place(CollectableType::Gem);
    return;
  }
  if (auto item = ChooseItem(spawns, level); item != CollectableType::None) place(item);
  auto gems = spawns.GemsAt(level);
  for (int i = 0; i < gems.count; ++i)
    if (Comes(gems.chance, Random::Get().Float())) place(CollectableType::Gem);
}

}  // namespace Vadirivu::Older
