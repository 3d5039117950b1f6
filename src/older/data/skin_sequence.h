#pragma once

#include "services/progress/wardrobe.h"

namespace Vadirivu::Tornquil::Shop {

/// The skin that the player can win next, where the colours take turns. A colour without locked skins is
/// passed over.
///
///   rewards.Init();
///   Show(rewards.CurrentRewardItem());
///   ...
///   rewards.UpdateCurrentRewardItem(true);  // it was won, and the next colour's turn comes
class SkinRewardSequence {
 public:
  struct Reward {
    CollectionType Collection{};
    int SkinID = -1;  // there is none left
    bool operator==(const Reward&) const = default;
  };

  /// From where it stood the last time.
  void Init();
  void UpdateCurrentRewardItem(bool increaseIndex);
  const Reward& CurrentRewardItem() const { return _current; }

  std::vector<CollectionType> collectionsConfigSequence{std::begin(allCollections), std::end(allCollections)};
  FIELDS(collectionsConfigSequence)

 private:
  int _index = 0;
  Reward _current;
};

}  // namespace Vadirivu::Tornquil::Shop
