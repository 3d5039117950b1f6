#include "puzzle/level/collectable_placer.h"

#include <array>

#include "engine/physics/physics.h"
#include "puzzle/band/lines.h"
#include "puzzle/level/foresight.h"
#include "puzzle/level/level_queries.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

constexpr float spawnOffset = 1.1f, fartherOffset = 1.5f;  // from the pin
constexpr float freeSpaceRadius = 0.55f;                   // round it

/// Beside pins that let go together or are locked, a pick-up would mislead the player.
static bool IsPlainPin(const Pin::IProcessor& pin) {
  return pin.GroupID() == -1 && (pin.Connectors().empty() || !pin.Connectors()[0]->IsHardLocked());
}

template <class T>
static bool IsOneOf(const Level::Objects<T>& things, const SceneObject& part) {
  return std::ranges::count(things, Ref(part.Nearest<T>())) > 0;
}

/// Of what stands on this board: physics may still know things of the one before.
bool IsFree(const Level::IProcessor& level, const Vector3& place, int ownBand) {
  for (auto* line : Rubber::Physics::Lines())
    if (line->GetID() != ownBand &&
        Distance(*line, Rubber::Physics::OnBoard(place)) < freeSpaceRadius + line->radius)
      return false;
  return std::ranges::none_of(Engine::Physics::OverlapSphere(place, freeSpaceRadius), [&](auto* collider) {
    auto& part = collider->Object();
    return IsOneOf(level.pins, part) || IsOneOf(level.zones, part) || IsOneOf(level.gates, part) ||
           IsOneOf(level.hittableTargets, part) || IsOneOf(level.collectables, part);
  });
}

/// By a band that runs above it, be it that of its own pin.
static bool IsCovered(const Vector3& place) {
  constexpr float lean = 0.4f;  // the camera stands below the board, so what lies higher seems farther up
  constexpr float halfWidths = 0.68f;  // of a pick-up and a band
  return std::ranges::any_of(Rubber::Physics::Lines(), [&](auto* line) {
    return Distance(*line, Rubber::Physics::OnBoard(place) - Vector2(0, lean * line->height)) < halfWidths;
  });
}

static bool IsNew(const std::vector<Vector3>& places, const Vector3& place) {
  return std::ranges::none_of(places,
                              [&](auto& other) { return glm::distance(other, place) < freeSpaceRadius; });
}

/// Of a ring that leaves the pin in that direction.
static bool HitsTarget(const Level::IProcessor& level, const Vector3& pin, const Vector3& way) {
  using Rules::OnBoard;
  return std::ranges::any_of(level.hittableTargets, [&](auto& target) {
    return WayTo(OnBoard(target->view->Position()), OnBoard(pin - way), OnBoard(pin)).has_value();
  });
}

/// In the order of its pins, and no further `beyond` the outermost ones.
static std::vector<Vector3> FindPlaces(const Level::IProcessor& level, const Rubber::IProcessor& band,
                                       float beyond, bool isBeforeTarget) {
  float right = std::numeric_limits<float>::max(), left = std::numeric_limits<float>::lowest();
  for (auto& each : level.rubbers)
    for (auto* point : each->path->ToActivePoints()) {
      right = std::min(right, point->Position().z);
      left = std::max(left, point->Position().z);
    }

  std::vector<Vector3> places;
  auto isRoom = [&](const Vector3& place) {
    return IsNew(places, place) && place.z > right - beyond && place.z < left + beyond &&
           IsFree(level, place, band.GetID());
  };
  auto add = [&](const Rubber::Point::IProcessor& end, const Vector3& way) {
    if (isBeforeTarget ? !HitsTarget(level, end.Position(), way)
                       : !IsPlainPin(LevelExtensions::FindPin(level, end)))
      return;
    auto at = [&](float offset) {
      auto place = end.Position() + way * offset;
      return Vector3(0, place.y, place.z);
    };
    auto place = at(spawnOffset), farther = at(fartherOffset);
    if (IsCovered(place) && !IsCovered(farther) && isRoom(farther)) place = farther;
    if (isRoom(place)) places.push_back(place);
  };
  for (auto& [from, to] : band.path->ToLines()) {
    auto way = Engine::Normalized(from->Position() - to->Position());
    add(*from, way);
    add(*to, -way);
  }
  return places;
}

/// Where a pin, a target or a hole comes along, or can be dragged: it would cover a pick-up.
static bool IsOnWay(const Level::IProcessor& level, const Vector3& place) {
  using Rules::OnBoard;
  auto isNear = [&](std::span<const Vector3> way) {
    for (std::size_t i = 1; i < way.size(); ++i)
      if (Rules::Distance({OnBoard(way[i - 1]), OnBoard(way[i])}, OnBoard(place)) < freeSpaceRadius)
        return true;
    return false;
  };
  return std::ranges::any_of(
             level.pins,
             [&](auto& pin) { return isNear(pin->dragPath->Points()) || isNear(pin->pathMover->Path()); }) ||
         std::ranges::any_of(
             level.hittableTargets,
             [&](auto& target) {
               return target->path->IsActive() &&
                      isNear(std::array{target->path->Evaluate(0), target->path->Evaluate(1)});
             }) ||
         std::ranges::any_of(level.zones, [&](auto& zone) {
           auto swept = zone->Bounds();
           swept.extents += freeSpaceRadius;
           return swept.Contains(place);
         });
}

/// Whoever fetches a pick-up there with this band loses the band.
static bool LeadsIntoHole(const Level::IProcessor& level, const Rubber::IProcessor& band,
                          const Vector3& place) {
  auto points = band.path->ToActivePoints();
  auto pin = std::ranges::min(points, {}, [&](auto* point) {
               return glm::distance(point->Position(), place);
             })->Position();
  Vector3 way(0, place.y - pin.y, place.z - pin.z);
  return std::ranges::any_of(level.zones, [&](auto& zone) {
    auto bounds = zone->Bounds();
    bounds.extents.x = 1;
    float distance = 0;
    return zone->Type() == ZoneType::BlackHole &&
           Engine::Ray{place, Engine::Normalized(way)}.Meets(bounds, distance) &&
           distance < Rules::throwLength - spawnOffset;
  });
}

std::vector<Vector3> FindFreePlaces(const Level::IProcessor& level) {
  std::vector<Vector3> places, costly;
  // The map has promised something. On a narrow board it lies a little beside the outermost pins; where each band is needed for a
  // target, before that: to fetch it elsewhere would lose the level.
  for (auto [beyond, isBeforeTarget] : {std::pair(0.f, false), {0.4f, false}, {0.4f, true}}) {
    if (!places.empty()) break;
    for (auto& band : level.rubbers) {
      if (band->targetsThatRubberCanHit.empty() == isBeforeTarget) continue;
      for (auto& place : FindPlaces(level, *band, beyond, isBeforeTarget))
        if (IsNew(places, place)) {
          places.push_back(place);
          if (LeadsIntoHole(level, *band, place)) costly.push_back(place);
        }
    }
  }
  Random::Get().Shuffle(places);
  auto good = std::ranges::partition(
      places, [&](auto& place) { return IsOnWay(level, place) || !IsNew(costly, place); });
  std::ranges::partition(good, IsCovered);
  return places;
}

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
