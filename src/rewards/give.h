#pragma once

#include "services/progress/purse.h"
#include "services/progress/reward_states.h"

namespace Vadirivu::Sprocklet {

/// Gives what a chest held, and saves it together with all that was written before. Some players get a skin
/// in all colours.
///
///   Serialize(state, saver, key);                              // first: it is open
///   Give(state.Reward, "chest");
void Give(const RubberChestRewardState& reward, const std::string& source,
          std::initializer_list<Purse::Amount> also = {});

/// Here whoever calls it saves.
void GiveSkin(CollectionType collection, int skinId);

}  // namespace Vadirivu::Sprocklet
