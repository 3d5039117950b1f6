#pragma once

#include "puzzle/level/level.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

/// Places where a pick-up may lie: beyond a pin of a band, in line with it, as the ring will fly. In random
/// order, the best last.
std::vector<Vector3> FindFreePlaces(const Level::IProcessor& level);
/// No pin and no other band would touch a pick-up there.
bool IsFree(const Level::IProcessor& level, const Vector3& place, int ownBand);

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
