#pragma once

#include <span>

#include "engine/render/mesh.h"

namespace Engine {

class Camera;

struct RibbonStep {
  Vector3 position;
  float width;
  Color color;
};

/// A flat band through points, turned to the viewer. uv.x runs along it: once, or once every `textureLength`.
void BuildRibbon(std::span<const RibbonStep> steps, bool isClosed, float textureLength, const Camera& camera,
                 Mesh& mesh);

}  // namespace Engine
