#pragma once

#include <optional>

#include "services/progress/level_flags.h"

namespace Vadirivu::RubberChallenge::Visit {

/// A script has asked for the visit that follows a level with these flags: the next pass of the main loop
/// plays it.
inline std::optional<Sprackle::LevelFlags> requested;

/// What the player does there: none, scroll, stretch, board or offer.
inline const char* phase = "none";

}  // namespace Vadirivu::RubberChallenge::Visit
