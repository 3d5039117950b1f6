/*
 * Judges releases and drags by plain geometry on the live level. A throw leaves one point of a
 * band and flies straight over another; Hits tests it against one target, and FindThrow compares
 * the pairs of a band by the number of targets hit. IsWise checks a release against that best
 * throw, while FindDrag asks CanBeHit where a moved target or pin would open a throw.
 */
#include "puzzle/flow/script_aim.h"

#include "puzzle/level/level_text.h"
#include "toolkit/geometry.h"

namespace Vadirivu::VodavaVozazu::Aim {

using Point = Rubber::Point::IProcessor;

namespace {

/// The ring flies over the pin that it leaves last.
bool Hits(const Vector3& from, const Vector3& over, const Vector3& target) {
  using namespace LevelText;
  // Needs two different places, since a way of length zero has no direction.
  auto start = ToZY(over), way = glm::normalize(start - ToZY(from)), to = ToZY(target) - start;
  // The distance past the last pin; what remains is the offset to the side. From (-1, 0) over (0,
  // 0) to a target at (3, 1) they are 3 and 1.
  float along = glm::dot(way, to);
  return along > 0 && along < throwLength &&
         glm::length(to - way * along) < 0.6f * (ringRadius + targetRadius);
}

/// Standing targets that a throw hits.
int CountHits(const Level::IProcessor& level, const Point& from, const Point& over) {
  return static_cast<int>(std::ranges::count_if(level.hittableTargets, [&](auto& target) {
    return target->view->IsActive() && Hits(from.Position(), over.Position(), target->view->Position());
  }));
}

struct Throw {
  Ref<Point> from, over;
};
/// The one that hits most, or none.
Throw FindThrow(const Level::IProcessor& level, const Rubber::IProcessor& band) {
  Throw best;
  int most = 0;
  for (auto& from : band.path->ToActivePoints())
    for (auto& over : band.path->ToActivePoints())
      if (int hits = from == over ? 0 : CountHits(level, *from, *over); hits > most) {
        most = hits;
        best = {*from, *over};
      }
  return best;
}

/// Whether some band could hit a target, if it stood here and a pin there.
bool CanBeHit(const Level::IProcessor& level, const Vector3& target, const Pin::IProcessor* moved = nullptr,
              const Vector3& movedTo = {}) {
  for (auto& band : level.rubbers) {
    std::vector<Vector3> places;
    for (auto& point : band->path->ToActivePoints()) {
      bool isMoved = moved && std::ranges::any_of(moved->Connectors(), [&](auto& connector) {
                       return connector->point == *point;
                     });
      places.push_back(isMoved ? movedTo : point->Position());
    }
    for (auto& from : places)
      for (auto& over : places)
        if (from != over && Hits(from, over, target)) return true;
  }
  return false;
}

}  // namespace

bool IsWise(const Level::IProcessor& level, const Rubber::IProcessor& band, const Point& point) {
  auto [from, over] = FindThrow(level, band);
  // No throw hits anything now, so there is none to spoil.
  if (!from) return true;
  // With more than two points, both of the throw must stay; with two, letting go of from makes the
  // throw. In a band of A, B, C that hits from A over C, only B is wise.
  return band.path->GetActivePointsCount() > 2 ? from != point && over != point : from == point;
}

std::optional<Drag> FindDrag(const Level::IProcessor& level) {
  constexpr int steps = 20;
  for (auto& target : level.hittableTargets) {
    auto place = target->view->Position();
    if (!target->view->IsActive() || CanBeHit(level, place)) continue;
    // Places near the start of the tracks come first, in steps of 0.05.
    for (int i = 0; i <= steps; ++i) {
      float part = static_cast<float>(i) / steps;
      if (target->path->IsActive())
        if (auto to = target->path->Evaluate(part); CanBeHit(level, to)) return Drag{place, to};
      for (auto& pin : level.pins) {
        auto track = pin->dragPath->Points();
        if (track.size() < 2) continue;
        if (auto to = glm::mix(track[0], track[1], part); CanBeHit(level, place, &*pin, to))
          return Drag{pin->root->Position(), to};
      }
    }
  }
  return {};
}

}  // namespace Vadirivu::VodavaVozazu::Aim
