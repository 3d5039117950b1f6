#pragma once

#include "engine/core/vector.h"

namespace Engine {

/// A line drawn by hand: a value over time. Data lists its points, `[[0, 0], [0.3, 1.2], [1, 1]]`, and the
/// curve runs smoothly through them; before the first and behind the last it stays level.
struct Curve {
  std::vector<Vector2> points;

  /// 0 without points.
  float At(float time) const;
  bool IsEmpty() const { return points.empty(); }
};
inline void Visit(FieldVisitor& visitor, Curve& curve) {
  Visit(visitor, curve.points);
}

}  // namespace Engine
