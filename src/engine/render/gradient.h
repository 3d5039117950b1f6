#pragma once

#include "engine/core/vector.h"

namespace Engine {

/// Colours and alphas along 0 to 1, each with keys of their own: `{ "colors": [{ "time": 0.5, "color":
/// "#ffcc00" }], "alphas": [[0.7, 1], [1, 0]] }`. Without keys it is white and opaque.
struct Gradient {
  struct Key {
    float time = 0;
    Color color;
    FIELDS(time, color)
  };
  std::vector<Key> colors;
  std::vector<Vector2> alphas;  // time, alpha

  Gradient() = default;
  Gradient(const Color& from, const Color& to);
  Color At(float t) const;
  FIELDS(colors, alphas)
};

}  // namespace Engine
