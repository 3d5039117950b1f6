#pragma once

#include "services/progress/reward_states.h"

namespace Vadirivu::Sprocklet {

/// Gives what a chest held. It reaches the disk with the next save, together with what was written before:
/// that the chest is open. Some players get a skin in all colours.
void Give(const RubberChestRewardState& reward, const std::string& source);

}  // namespace Vadirivu::Sprocklet
