#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <vector>

#include "engine/core/vector.h"

namespace Vadirivu::VodavaVozazu::Rules {

using Engine::Vector3;

struct SlideSpeed {
  float startSpeed = 5, maxSpeed = 16;  // units a second
  float acceleration = 40;
};

/// A line that lies in the way, and the place in which a point would hang on it.
struct Obstacle {
  Vector3 place;
  bool isBusy = false;  // its band is just sliding: nothing can hang on it
};

enum class SlideStep { OnTheWay, Arrived, Caught };

/// One frame of a released point, which slides toward its end faster and faster.
SlideStep Slide(Vector3& place, float& speed, const Vector3& end, const std::optional<Obstacle>& ahead,
                float seconds, const SlideSpeed& limits);

/// Degrees from one direction to another in the sense in which bands are wound.
float WindingAngle(const Vector3& from, const Vector3& to);

/// Puts the points of a band into the order in which it runs round them, the released ones last. That walks
/// round the middle of the others, from each to the nearest in the winding sense. It gives up, and leaves them
/// as they are, where some lie in one line with the middle.
template <class Point, class IsActive, class PlaceOf>
void Wind(std::vector<Point>& points, IsActive isActive, PlaceOf placeOf) {
  constexpr float tolerance = 0.02f;  // that far from exactly in line, the sense is chance
  if (std::ranges::count_if(points, isActive) < 3) return;
  std::vector<Point> active, released;
  std::ranges::partition_copy(points, std::back_inserter(active), std::back_inserter(released), isActive);
  std::ranges::copy(released, std::ranges::copy(active, points.begin()).out);
  Vector3 center{0};
  for (auto& point : active) center += std::invoke(placeOf, point) / static_cast<float>(active.size());
  for (auto next = active.begin() + 1; next != active.end(); ++next) {
    Vector3 from = std::invoke(placeOf, next[-1]) - center;
    auto best = active.end();
    float bestAngle = 180 - tolerance;
    for (auto candidate = next; candidate != active.end(); ++candidate) {
      float angle = WindingAngle(from, std::invoke(placeOf, *candidate) - center);
      if (angle > tolerance && angle < bestAngle) best = candidate, bestAngle = angle;
    }
    if (best == active.end()) return;
    std::rotate(next, best, best + 1);
  }
  std::ranges::copy(active, points.begin());
}

}  // namespace Vadirivu::VodavaVozazu::Rules
