/*
 * Answers questions about the board by walking the level's lists anew at each call. Two things
 * about a band matter most: how many points of its path are active, and whether the path has
 * points at all. A band with points, but fewer than two active ones, has let go and yet isn't
 * gone. Questions about a sub-level look up its part in `GameData::CompositeLevelParts` and then
 * pick objects by ID, so that list has to belong to the level asked about.
 */
#include "puzzle/level/level_queries.h"

#include <algorithm>

#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu::LevelExtensions {

using Rubber::Point::Flags;

namespace {

int CountPins(const Ref<Rubber::IProcessor>& rubber) {
  return rubber->path->GetActivePointsCount();
}
// With fewer than two pins, a band stays in play for as long as its pusher is playing.
bool IsInPlay(const Ref<Rubber::IProcessor>& rubber) {
  return CountPins(rubber) > 1 || rubber->animator->pusher->IsPlaying();
}
bool IsEmpty(const Ref<Rubber::IProcessor>& rubber) {
  return rubber->path->Points().empty();
}

// An index past the end gives null, which callers answer with 0, false or an empty list. The index
// has to be 0 or more. The pointer holds only until the list changes.
const LevelPartData* FindPart(int subLevel) {
  auto& parts = GameData::CompositeLevelParts;
  return subLevel < std::ssize(parts) ? &parts[subLevel].LevelPart : nullptr;
}
// The condition refers to `ids` without a copy, so the list must outlive it.
auto IsIn(const std::vector<std::int32_t>& ids) {
  return [&ids](auto& object) { return std::ranges::find(ids, object->GetID()) != ids.end(); };
}

// Goes by the order of the bands, then by that of the points on each path; the first match wins.
template <class Condition>
Rubber::Point::IProcessor& FindPointIf(const ILevel& level, Condition condition) {
  for (auto& rubber : level.rubbers)
    for (auto& point : rubber->path->Points())
      if (condition(*point)) return *point;
  return None<Rubber::Point::IProcessor>();
}

}  // namespace

// The count of pins is itself the condition: 0 is false, any other number true. A band with a
// single pin left counts here, but not in `HasActiveRubbers`.
int GetActiveRubbersCount(const ILevel& level) {
  return static_cast<int>(std::ranges::count_if(level.rubbers, CountPins));
}
// Counts bands without an active point, even if their path still has points: with 5 bands, 2 of
// them on pins, it is 3. `AnyEmptyRubber` asks for an empty path instead.
int EmptyRubbersCount(const ILevel& level) {
  return static_cast<int>(level.rubbers.size()) - GetActiveRubbersCount(level);
}
int GetActiveRubbersCountInSubLevel(const ILevel& level, int subLevel) {
  auto* part = FindPart(subLevel);
  if (!part) return 0;
  auto isInPart = IsIn(part->RubberIDs);
  return static_cast<int>(std::ranges::count_if(
      level.rubbers, [&](auto& rubber) { return isInPart(rubber) && CountPins(rubber) > 0; }));
}

bool HasActiveRubbers(const ILevel& level) {
  return std::ranges::any_of(level.rubbers, [](auto& rubber) { return CountPins(rubber) > 1; });
}
bool HasActiveAnimatedRubbers(const ILevel& level) {
  return std::ranges::any_of(level.rubbers, IsInPlay);
}
// A single active point is too few to hold a band, so it counts as let go. An empty path means
// that no band is left to fly.
bool IsFlying(const Rubber::IProcessor& rubber) {
  return rubber.path->GetActivePointsCount() < 2 && !rubber.path->Points().empty() &&
         !rubber.provider->IsCollected();
}
bool IsAnyOnItsWay(const ILevel& level) {
  return std::ranges::any_of(level.rubbers, [](auto& rubber) {
    return IsFlying(*rubber) || std::ranges::any_of(rubber->path->Points(), [](auto& point) {
             return point->IsActive() && point->Has(Flags::Animated);
           });
  });
}
bool HasActiveRubbersInSubLevel(const ILevel& level, int subLevel) {
  auto* part = FindPart(subLevel);
  if (!part) return false;
  auto isInPart = IsIn(part->RubberIDs);
  return std::ranges::any_of(level.rubbers,
                             [&](auto& rubber) { return isInPart(rubber) && IsInPlay(rubber); });
}

// An empty band needs its own check, as `any_of` over no points is false.
bool AnyActivePoint(const ILevel& level) {
  auto hasMoved = [](auto& point) {
    return !point->IsActive() || point->Has(Flags::Animated) || point->Has(Flags::Stuck);
  };
  return std::ranges::any_of(level.rubbers, [&](auto& rubber) {
    return IsEmpty(rubber) || std::ranges::any_of(rubber->path->Points(), hasMoved);
  });
}
bool AnyFail(const ILevel& level) {
  return std::ranges::any_of(
      level.rubbers, [](auto& rubber) { return rubber->provider->IsLocked() && CountPins(rubber) > 0; });
}
bool AnyEmptyRubber(const ILevel& level) {
  return std::ranges::any_of(level.rubbers, IsEmpty);
}
// Also true for a level without bands.
bool AllRubbersCollected(const ILevel& level) {
  return std::ranges::all_of(level.rubbers,
                             [](auto& rubber) { return IsEmpty(rubber) || rubber->provider->IsCollected(); });
}
bool HasMovingHittableTargets(const ILevel& level) {
  return std::ranges::any_of(level.hittableTargets, [](auto& target) { return target->path->IsActive(); });
}
bool HasStandingTargets(const ILevel& level) {
  return std::ranges::any_of(level.hittableTargets, [](auto& target) { return target->view->IsActive(); });
}
bool IsFindAtStake(const ILevel& level) {
  return (HasStandingTargets(level) ||
          std::ranges::any_of(level.collectables, [](auto& find) { return !find->IsCollected(); })) &&
         std::ranges::any_of(level.rubbers, [](auto& band) { return IsFlying(*band); });
}
bool HasLockedZips(const ILevel& level) {
  return !level.zipItem->IsUnlocked();
}
// A band with one pin left doesn't stand in the way, as `HasActiveRubbers` asks for two.
// Collectables aren't considered.
bool IsSolved(const ILevel& level) {
  return !HasActiveRubbers(level) && !HasStandingTargets(level) && !HasLockedZips(level);
}

Rubber::Point::IProcessor& FindFailPoint(const ILevel& level) {
  return FindPointIf(level, [](auto& point) { return point.Has(Flags::Stuck); });
}
Rubber::Point::IProcessor& FindPoint(const ILevel& level, int id) {
  return FindPointIf(level, [=](auto& point) { return point.GetID() == id; });
}
Pin::IProcessor& FindPin(const ILevel& level, const Rubber::Point::IProcessor& point) {
  for (auto& pin : level.pins)
    for (auto& connector : pin->Connectors())
      if (connector->point == point) return *pin;
  return None<Pin::IProcessor>();
}
Rubber::IProcessor& FindRubber(const ILevel& level, const Rubber::Point::IProcessor& point) {
  for (auto& rubber : level.rubbers)
    for (auto& own : rubber->path->Points())
      if (own == point) return *rubber;
  return None<Rubber::IProcessor>();
}
Rubber::IProcessor& FindRubber(const ILevel& level, int id) {
  for (auto& rubber : level.rubbers)
    if (rubber->GetID() == id) return *rubber;
  return None<Rubber::IProcessor>();
}

std::vector<Vector3> GetObjectsPointsInSubLevel(const ILevel& level, int subLevel) {
  std::vector<Vector3> places;
  auto* part = FindPart(subLevel);
  if (!part) return places;

  auto isPinInPart = IsIn(part->PinsIDs);
  for (auto& pin : level.pins) {
    if (!isPinInPart(pin)) continue;
    // A pin with 2 drag points and 3 path points gives 6 places.
    places.push_back(pin->root->Position());
    for (auto way : {pin->dragPath->Points(), pin->pathMover->Path()})
      places.insert(places.end(), way.begin(), way.end());
  }
  if (places.empty()) return places;

  auto addAll = [&](auto& objects, auto isWanted) {
    for (auto& object : objects) {
      if (!isWanted(object)) continue;
      // Two opposite corners are enough to outline a box.
      auto bounds = object->Bounds();
      places.push_back(bounds.Min());
      places.push_back(bounds.Max());
    }
  };
  // Colour zones and black holes stand in one list, but their IDs come in two. Without the type, a
  // black hole with ID 3 would also match a 3 among the colour zones.
  auto addZones = [&](ZoneType type, auto& ids) {
    addAll(level.zones,
           [&, isInPart = IsIn(ids)](auto& zone) { return zone->Type() == type && isInPart(zone); });
  };
  addZones(ZoneType::Color, part->ColorZonesIDs);
  addZones(ZoneType::BlackHole, part->BlackHolesIDs);
  addAll(level.gates, IsIn(part->GatesIDs));
  addAll(level.hittableTargets, IsIn(part->HittableTargetsIDs));
  return places;
}

}  // namespace Vadirivu::VodavaVozazu::LevelExtensions
