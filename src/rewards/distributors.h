#pragma once

#include "services/progress/reward_states.h"
#include "services/variants/choice.h"
#include "ui/widgets/fortune_wheel.h"

// These decide what the player wins.

namespace Vadirivu::Sprocklet::Distributor::RubberChestReward {

/// Fills chests:
///
///   "rewards": { "ChestRewards.Remote": { "bestSkins": "rewards/skins.json" } }
class IProcessor : public IModuleProcessor<> {
 public:
  /// Without a prize it returns false and changes nothing.
  virtual bool FindBestReward(RubberChestRewardState&) { return false; }
  virtual void FindReward(RubberChestRewardState&) {}
};

/// Where the best one is a skin that the player has got elsewhere since, there is another. True then.
bool ReplaceOwned(IProcessor& distributor, RubberChestRewardState& best);
/// The next of three chests. True when it holds the best there is; which one that is, changes from time to
/// time.
bool FindReward(IProcessor& distributor, RubberChestSequenceState& state);

}  // namespace Vadirivu::Sprocklet::Distributor::RubberChestReward

namespace Vadirivu::VodavaVozazu::Distributor {

using Tornquil::UIRefactor::RouletteRewardType;

namespace FortuneWheelReward {

/// Where the wheel stops is known before it turns.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual void FindReward(FortuneWheelSequenceState&) {}
  /// What the wheel shows.
  virtual std::vector<FortuneWheelSlotInfo> GetRewardSlots(const FortuneWheelSequenceState&) { return {}; }
};

}  // namespace FortuneWheelReward

namespace RubberFillerReward {

/// Which skin the bar after a level leads to next. When none is left, it returns false and changes nothing.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool FindReward(RubberRewardState&) { return false; }
};

}  // namespace RubberFillerReward

}  // namespace Vadirivu::VodavaVozazu::Distributor
