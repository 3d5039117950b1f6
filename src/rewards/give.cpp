/*
 * Books the gems or unlocks the skin of one reward, by its type; zero gems book nothing.
 */
#include "rewards/give.h"

#include "services/progress/purse.h"
#include "services/progress/wardrobe.h"
#include "services/variants/ab_splitter.h"

namespace Vadirivu::Sprocklet {

void Give(const RubberChestRewardState& reward, const std::string& source) {
  using enum RubberChestRewardType;
  if (reward.Type == Gems && reward.Gems > 0) Purse::Book(Currency::Gems, reward.Gems, source);
  if (reward.Type != RubberSkin) return;
  // The cast makes both sides void, as the conditional operator needs here.
  GetABVariant("shop_version") == 2 ? Wardrobe::UnlockAll(reward.SkinID)
                                    : void(Wardrobe::Unlock(reward.Collection, reward.SkinID));
}

}  // namespace Vadirivu::Sprocklet
