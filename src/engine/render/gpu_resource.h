#pragma once

#include <memory>

namespace Engine {

/// What the graphics card keeps for a mesh, a texture or a shader. It is made when the thing is first drawn,
/// so that a program without a window never needs one.
struct GpuResource {
  virtual ~GpuResource() = default;
};
using GpuCopy = std::unique_ptr<GpuResource>;

}  // namespace Engine
