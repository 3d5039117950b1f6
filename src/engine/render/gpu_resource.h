#pragma once

#include <memory>

namespace Engine {

/// The data of a mesh, a texture or a shader on the graphics card. It is made when the thing is first drawn,
/// so that a program without a window never needs one.
struct GpuResource {
  virtual ~GpuResource() = default;
};
using GpuCopy = std::unique_ptr<GpuResource>;

}  // namespace Engine
