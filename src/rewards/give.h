#pragma once

#include "services/progress/reward_states.h"

namespace Vadirivu::Sprocklet {

/// Gives what a chest held. The next save keeps it, with all that was written before: that the chest is open.
/// Some players get a skin in all colours.
void Give(const RubberChestRewardState& reward, const std::string& source);

}  // namespace Vadirivu::Sprocklet
