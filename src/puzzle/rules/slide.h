#pragma once

#include <algorithm>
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

/// Puts the points of a band into the order in which it runs round them. That walks round their middle, from
/// each to the nearest in the winding sense. It gives up, and leaves them as they are, where some lie in one
/// line with the middle.
template <class Point, class PlaceOf>
void Wind(std::vector<Point>& points, PlaceOf placeOf) {
  constexpr float tolerance = 0.02f;  // that far from exactly in line, the sense is chance
  Vector3 center{0};
  for (auto& point : points) center += placeOf(point) / static_cast<float>(points.size());
  auto sorted = points;
  for (auto next = sorted.begin() + 1; next != sorted.end(); ++next) {
    Vector3 from = placeOf(next[-1]) - center;
    auto best = sorted.end();
    float bestAngle = 180 - tolerance;
    for (auto candidate = next; candidate != sorted.end(); ++candidate) {
      float angle = WindingAngle(from, placeOf(*candidate) - center);
      if (angle > tolerance && angle < bestAngle) best = candidate, bestAngle = angle;
    }
    if (best == sorted.end()) return;
    std::rotate(next, best, best + 1);
  }
  points = sorted;
}

}  // namespace Vadirivu::VodavaVozazu::Rules
