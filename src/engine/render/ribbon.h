#pragma once

#include <span>

#include "engine/render/mesh.h"

namespace Engine {

struct RibbonStep {
  Vector3 position;
  float width;
  Color color;
};

/// A flat band through points, turned to the viewer: that is his place, or with w = 0 the way to him. uv.x
/// runs along it.
void BuildRibbon(std::span<const RibbonStep> steps, const Vector4& viewer, Mesh& mesh);

}  // namespace Engine
