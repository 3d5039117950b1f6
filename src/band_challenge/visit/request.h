#pragma once

#include <optional>

#include "services/progress/level_flags.h"

namespace Vadirivu::RubberChallenge::Visit {

/// Somebody has asked for a visit as it comes after a level with these flags, whatever level it is: the next
/// pass of the main loop plays it.
inline std::optional<Sprackle::LevelFlags> requested;

/// What the player does there: none, scroll, stretch, board or offer.
inline const char* phase = "none";

}  // namespace Vadirivu::RubberChallenge::Visit
