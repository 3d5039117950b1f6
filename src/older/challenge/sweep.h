#pragma once

#include "band_challenge/stage/input.h"

namespace Vadirivu::Older {

/// The finger that draws takes along all bands that it sweeps over.
std::unique_ptr<RubberChallenge::InputManager> MakeSweep(RubberChallenge::Gameplay& stage);

}  // namespace Vadirivu::Older
