/*
 * Joins the two points around a time by a cubic whose slope at each is that between its
 * neighbours. The points must be sorted by time.
 */
#include "engine/core/curve.h"

#include <algorithm>

namespace Engine {

float Curve::At(float time) const {
  if (points.empty()) return 0;
  // The first point later than `time`, so `length` below is above 0.
  auto next = std::ranges::upper_bound(points, time, {}, &Vector2::x);
  if (next == points.begin()) return points.front().y;
  if (next == points.end()) return points.back().y;

  auto slope = [&](auto point) {
    auto before = point == points.begin() ? point : point - 1;
    auto after = point + 1 == points.end() ? point : point + 1;
    return after->x > before->x ? (after->y - before->y) / (after->x - before->x) : 0.f;
  };
  auto last = next - 1;
  float length = next->x - last->x, t = (time - last->x) / length, t2 = t * t, t3 = t2 * t;
  return last->y * (2 * t3 - 3 * t2 + 1) + next->y * (3 * t2 - 2 * t3) +
         length * (slope(last) * (t3 - 2 * t2 + t) + slope(next) * (t3 - t2));
}

}  // namespace Engine
