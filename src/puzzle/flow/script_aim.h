#pragma once

#include "puzzle/level/level.h"

/// How scripts throw bands at targets: like a player who looks first.
namespace Vadirivu::VodavaVozazu::Aim {

/// Letting go here leaves the band pointing at whatever target it can hit, or throws it there.
bool IsWise(const Level::IProcessor& level, const Rubber::IProcessor& band,
            const Rubber::Point::IProcessor& point);

struct Drag {
  Vector3 from, to;
};
/// Of a pin or a target on a track, when nothing points at some target yet.
std::optional<Drag> FindDrag(const Level::IProcessor& level);

}  // namespace Vadirivu::VodavaVozazu::Aim
