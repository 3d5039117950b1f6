#pragma once

#include "services/progress/reward_states.h"
#include "services/variants/choice.h"
#include "ui/widgets/fortune_wheel.h"

// Who decides what the player wins.

namespace Vadirivu::Sprocklet::Distributor::RubberChestReward {

/// Fills chests:
///
///   "rewards": { "ChestRewards.Remote": { "bestSkins": "rewards/skins.json" } }
class IProcessor : public IModuleProcessor<> {
 public:
  /// False, and nothing changes, when there is no prize.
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

/// To which skin the bar behind a level leads next. False, and nothing changes, when none is left.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool FindReward(RubberRewardState&) { return false; }
};

}  // namespace RubberFillerReward

}  // namespace Vadirivu::VodavaVozazu::Distributor
