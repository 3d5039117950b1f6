/*
 * Keeps the board of an unfinished level in the save, so that it can be taken up again. Watch
 * calls Keep every second and before an ad; Keep stores what Read gathers, along with the level,
 * the board's name, gems, find and stars. Find checks that the level and board are the same and
 * turns the saved form into a loader's State. The flag in LevelReport tells whether the other keys
 * count at all.
 */
#include "older/board/capture.h"

#include "older/board/spawner.h"
#include "older/data/counters.h"
#include "puzzle/level/build_level.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"

// The saved form of a board. All numbers of points are those of bands at their pins.
namespace Vadirivu::Sprackle {

struct LevelReport {
  bool hasCapture = false;
  std::string _salt = "0";  // of levels
  FIELDS(hasCapture, _salt)
};
SAVED_AS(LevelReport, "Vadirivu.Sprackle.LevelReport")

struct RubberStateInfo {
  int id = -1;
  std::vector<int> pins, blockers;  // that it holds, and that hang on it
  bool isBlocked = false;
  FIELDS(id, pins, blockers, isBlocked)
};
struct PinStateInfo {
  int id = -1, blockedId = 0, obstacleId = 0;  // the band that hangs elsewhere, and the one on which it does
  float x = 0, y = 0, z = 0;
  FIELDS(id, blockedId, obstacleId, x, y, z)
};
struct ItemStateInfo {
  int type = -1;  // 0 is a key, 1 a gem, 2 a thing for the collection
  float x = 0, y = 0, z = 0;
  FIELDS(type, x, y, z)
};
template <class Info>
struct StatesOf {
  std::vector<Info> states;
  FIELDS(states)
};
struct LevelStateCache {
  StatesOf<RubberStateInfo> rubber;
  StatesOf<PinStateInfo> pin;
  StatesOf<ItemStateInfo> item;
  FIELDS(rubber, pin, item)
};
SAVED_AS(LevelStateCache, "Vadirivu.Sprackle.LevelStateCache")

}  // namespace Vadirivu::Sprackle

namespace Vadirivu::Older {

using namespace Sprackle;
using VodavaVozazu::CollectableType, VodavaVozazu::Gameplay::Loader::State,
    VodavaVozazu::Rubber::Point::Flags;

constexpr const char *levelKey = "Vadirivu.Sprackle.LevelStateCache.Level",
                     *placeKey = "Vadirivu.Sprackle.LevelStateCache.Board",
                     *gemsKey = "Vadirivu.Sprackle.LevelStateCache.Gems",
                     *findKey = "Vadirivu.Sprackle.LevelStateCache.Find",
                     *starsKey = "Vadirivu.Sprackle.LevelStateCache.Stars";
// The place in this list is the number that is saved, so a new order would change the meaning of
// boards already kept.
constexpr CollectableType itemTypes[] = {CollectableType::Key, CollectableType::Gem, CollectableType::Jigsaw};

static bool IsCaptured() {
  return Saver().Deserialize<LevelReport>("0").hasCapture;
}
void Capture::Forget() {
  // Only the flag is cleared. The rest stays in the save, but Find doesn't look at it without the
  // flag.
  if (IsCaptured()) Saver().Serialize(LevelReport{}, "0");
}

static LevelStateCache Read(const VodavaVozazu::Level::IProcessor& level) {
  LevelStateCache cache;
  for (auto& band : level.rubbers) {
    auto& saved = cache.rubber.states.emplace_back();
    auto locks = band->provider->LockIDs();
    saved = {band->GetID(), {}, {locks.begin(), locks.end()}, band->provider->IsLocked()};
    // Such a band is saved without pins, which ToState reads as no longer active. Its points
    // aren't saved either.
    if (band->path->GetActivePointsCount() < 2) continue;
    for (auto& point : band->path->Points()) {
      auto place = point->Position();
      bool hangs = point->Has(Flags::Stuck);
      cache.pin.states.push_back(
          {point->GetID(), hangs ? band->GetID() : 0, hangs ? point->hookID : 0, place.x, place.y, place.z});
      // A point that isn't active is still in the list of pins, but no band names it as its own.
      // That is how ToState knows that it was let go.
      if (point->IsActive()) saved.pins.push_back(point->GetID());
    }
  }
  for (auto& thing : level.collectables) {
    auto place = thing->SmartPosition();
    // A type that isn't in the list gets 3, one past the end, and ToState leaves it out.
    auto type = std::ranges::find(itemTypes, thing->Type()) - itemTypes;
    if (!thing->IsCollected())
      cache.item.states.push_back({static_cast<int>(type), place.x, place.y, place.z});
  }
  return cache;
}

// Only exceptions go into the State: a band that is active and not blocked is left out, and so is
// a point that is held and has no flags.
static State ToState(const LevelStateCache& cache) {
  State state;
  state.Reset();
  std::map<int, int> flags;  // of the points that are still held
  for (auto& band : cache.rubber.states) {
    bool isActive = band.pins.size() > 1;
    if (!isActive || band.isBlocked)
      state.Rubbers.push_back({band.id, isActive, band.isBlocked, band.blockers});
    // Even adding 0 matters, as it makes an entry that marks the point as held. Say 7 is on an
    // open band, 8 on a blocked one and 9 on none: 7 has flags 0 and is skipped, 8 is listed as
    // held and locked, 9 as not held.
    for (int point : band.pins) flags[point] |= band.isBlocked ? static_cast<int>(Flags::Locked) : 0;
    for (int point : band.blockers) flags[point] |= static_cast<int>(Flags::Stuck);
  }
  for (auto& point : cache.pin.states) {
    auto held = flags.find(point.id);
    if (held == flags.end() || held->second != 0)
      state.Points.push_back({point.id,
                              held != flags.end(),
                              held == flags.end() ? 0 : held->second,
                              {point.x, point.y, point.z}});
  }
  for (auto& item : cache.item.states)
    if (item.type >= 0 && item.type < std::ssize(itemTypes))
      state.Collectables.push_back({static_cast<int>(itemTypes[item.type]), false, {item.x, item.y, item.z}});
  return state;
}

std::optional<Capture::Board> Capture::Find(int level, const std::string& board) {
  bool isSame = IsCaptured() && Saver().Deserialize<std::string>(placeKey) == board &&
                Saver().Deserialize(levelKey, -1) == level;
  if (!isSame) return {};
  auto state = ToState(Saver().Deserialize<LevelStateCache>(""));
  // A key is the player's as he takes it: the board may have been kept just before.
  if (IsKeyTaken())
    std::erase_if(state.Collectables,
                  [](auto& thing) { return thing.Type == static_cast<int>(CollectableType::Key); });
  return Board{std::move(state), Saver().Deserialize(gemsKey, 0), Saver().Deserialize<std::string>(findKey),
               Saver().Deserialize(starsKey, 3)};
}

/// Not while a band flies that may still take something: after a kill both would be lost.
static void Keep(const VodavaVozazu::Level::IProcessor& level, int number, const std::string& board,
                 int stars) {
  using namespace VodavaVozazu::LevelExtensions;
  // The capture made before stays as it was, so the board may be a little older than the play.
  if (!AnyActivePoint(level) || !HasActiveRubbers(level) || IsFindAtStake(level)) return;
  Saver().Serialize(Read(level), "");
  Saver().Serialize(number, levelKey);
  Saver().Serialize(board, placeKey);
  Saver().Serialize(Gems().Unsaved(), gemsKey);
  Saver().Serialize(Collection::Get().Unsaved(), findKey);
  Saver().Serialize(stars, starsKey);
  // Set after the data that it stands for, so the first capture isn't announced before it is
  // complete.
  Saver().Serialize(LevelReport{true}, "0");
  Saver().Save();
}

Task<> Capture::Watch(const VodavaVozazu::Level::IProcessor& level, int number, std::string board,
                      std::function<int()> stars, CancellationToken token) {
  constexpr float period = 1;
  // The level is held by reference and has to live until the token is cancelled. The stars are
  // asked for anew each time, not once at the start.
  auto keep = [&level, number, board, stars] { Keep(level, number, board, stars()); };
  OmbKitWrapper::OnBeforeAd.Subscribe(token, keep);  // a phone may end the program during a film
  // It waits first, so the earliest regular capture comes after a second. The loop has no exit of
  // its own and relies on the token.
  for (;; keep()) co_await Delay(period, token);
}

}  // namespace Vadirivu::Older
