#include "rewards/give.h"

#include "services/progress/wardrobe.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/variants/ab_splitter.h"

namespace Vadirivu::Sprocklet {

void GiveSkin(CollectionType collection, int skinId) {
  GetABVariant("shop_version") == 2 ? Wardrobe::UnlockAll(skinId)
                                    : void(Wardrobe::Unlock(collection, skinId));
}

void Give(const RubberChestRewardState& reward, const std::string& source,
          std::initializer_list<Purse::Amount> also) {
  if (reward.Type == RubberChestRewardType::RubberSkin) GiveSkin(reward.Collection, reward.SkinID);
  int gems = reward.Type == RubberChestRewardType::Gems ? reward.Gems : 0;
  std::vector<Purse::Amount> all(also);
  all.push_back({Currency::Gems, gems});
  Purse::Add(all);
  if (gems > 0 && !source.empty()) OmbKitWrapper::TrackSoftIncome(gems, Purse::Get(Currency::Gems), source);
}

}  // namespace Vadirivu::Sprocklet
