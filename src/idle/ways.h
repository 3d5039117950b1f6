#pragma once

#include "idle/data.h"

namespace Vadirivu::Idler {

/// The floor that people walk on, and the ways over it.
class Ways {
 public:
  static constexpr float radius = 0.3f;  // of whoever walks

  explicit Ways(const Plan& plan, const std::vector<Area>& bodies);
  Ways(Ways&&) noexcept;
  Ways& operator=(Ways&&) noexcept;
  ~Ways();

  /// The corners after the start, up to exactly the end. Straight there when the end can't be reached.
  std::vector<Vector2> Find(const Vector2& from, const Vector2& to) const;
  /// As far as one gets on a straight way, sliding along walls.
  Vector2 Slide(const Vector2& from, const Vector2& to) const;

 private:
  struct Mesh;
  std::unique_ptr<Mesh> _mesh;
};

}  // namespace Vadirivu::Idler
