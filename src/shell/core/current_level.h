#pragma once

#include <optional>

#include "puzzle/level/game.h"
#include "services/level_flags.h"

namespace Vadirivu::Sprocklet {

/// Nothing when there is no such level.
std::optional<Sprackle::LevelFlags> CurrentLevelFlags(const VodavaVozazu::Game::IProcessor& puzzle);

}  // namespace Vadirivu::Sprocklet
