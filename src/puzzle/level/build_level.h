#pragma once

#include "puzzle/level/level.h"
#include "puzzle/level/state.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

/// Puts the objects of a record on an empty board, and brings them to where the saved state has them.
void BuildLevel(const LevelData& record, const State& state, Level::IProcessor& level);
/// The state of the board, to be restored later.
State CaptureLevel(const Level::IProcessor& level);

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
