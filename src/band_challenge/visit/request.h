#pragma once

#include <string>

namespace Vadirivu::RubberChallenge::Visit {

/// A visit that somebody has asked for, whatever level it is: the next pass of the main loop plays it.
inline std::string requested;

/// What the player does there: none, scroll, stretch, board or offer.
inline const char* phase = "none";

}  // namespace Vadirivu::RubberChallenge::Visit
