/*
 * Holds the rewards and the progress of the chest room, the chest sequence, the filler and the
 * fortune wheel, so that they can be saved. Small reward records are nested in the state classes,
 * which list their saved fields and reset their records in OnReset. A reset record differs from a
 * new one: skin ids and chest indices start at 0 but are reset to -1, as 0 is a real skin.
 */
#pragma once

#include "services/progress/shop_items.h"
#include "services/saving/byte_record.h"

// The saved progress of the rewards between levels. The order of the fields is that of the saved bytes.

namespace Vadirivu::Tornquil::UIRefactor {

// None stands last here, so an empty value means Gems; a reset has to set None by name.
NAMED_ENUM(RouletteRewardType, Gems, Mult, RubberSkin, None)

}  // namespace Vadirivu::Tornquil::UIRefactor

namespace Vadirivu {

using Tornquil::Shop::CollectionType;

NAMED_ENUM(RubberChestRewardType, None, Gems, RubberSkin)

struct RubberRewardState {
  CollectionType Collection{};
  int SkinID = 0;
  void Reset() { *this = {CollectionType::Red, -1}; }
  FIELDS(Collection, SkinID)
};

struct RubberChestRewardState {
  RubberChestRewardType Type{};
  int Gems = 0;
  CollectionType Collection{};
  int SkinID = 0;
  void Reset() { *this = {RubberChestRewardType::None, 0, CollectionType::Red, -1}; }

  /// Only what its type needs is saved.
  void VisitFields(Engine::FieldVisitor& visitor) {
    // The type goes first because the conditions below depend on it: on reading, it must be known
    // before they are checked. A reward of 50 gems is saved as its type and 50, without collection
    // or skin.
    visitor.Fields("Type", {Type});
    if (Type == RubberChestRewardType::RubberSkin) visitor.Fields("Collection, SkinID", {Collection, SkinID});
    if (Type == RubberChestRewardType::Gems) visitor.Fields("Gems", {Gems});
  }
};

struct RubberChestState {
  int Index = 0;
  RubberChestRewardState Reward;
  void Reset() {
    Index = -1;
    Reward.Reset();
  }
  FIELDS(Index, Reward)
};

// The values in Reset follow the declarations, where HasRubberReward stands before Rubber. FIELDS
// has these two the other way round, and swapping them there would change the saved bytes.
struct FortuneWheelRewardState {
  Tornquil::UIRefactor::RouletteRewardType Type{};
  int Gems = 0, Mult = 0;
  bool HasRubberReward = false;
  RubberRewardState Rubber;
  void Reset() {
    *this = {Tornquil::UIRefactor::RouletteRewardType::None, 0, 0, true, {}};
    // The empty braces above leave the skin id at 0, which is a real skin; this makes it -1.
    Rubber.Reset();
  }
  FIELDS(Type, Gems, Mult, Rubber, HasRubberReward)
};

class RubberChestRoomState final : public ToolKit::StateBase {
 public:
  int BestAttempts = 0;
  bool IsBestDropped = false;
  int PassedAttempts = 0, PassedStages = 0;
  RubberChestRewardState Reward;
  std::vector<RubberChestState> Chests;

  int Version() const override { return 1; }

 private:
  void OnReset() override {
    BestAttempts = PassedAttempts = PassedStages = 0;
    IsBestDropped = false;
    Reward.Reset();
    Chests.clear();
  }
  STATE_FIELDS(BestAttempts, IsBestDropped, PassedAttempts, PassedStages, Reward, Chests)
};

// The two rewards have a type each, so one can be a skin while the other is gems.
class RubberChestSequenceState final : public ToolKit::StateBase {
 public:
  int OpenedCount = 0;
  bool Rewarded = false, IsBestReward = false;
  RubberChestRewardState BestReward, ChestReward;

  int Version() const override { return 1; }

 private:
  void OnReset() override {
    OpenedCount = 0;
    Rewarded = IsBestReward = false;
    BestReward.Reset();
    ChestReward.Reset();
  }
  STATE_FIELDS(OpenedCount, Rewarded, IsBestReward, BestReward, ChestReward)
};

class RubberFillerSequenceState final : public ToolKit::StateBase {
 public:
  bool IsOpened = false;
  float Value = 0;
  RubberRewardState Reward;

  int Version() const override { return 1; }

 private:
  void OnReset() override {
    IsOpened = false;
    Value = 0;
    Reward.Reset();
  }
  STATE_FIELDS(IsOpened, Value, Reward)
};

class FortuneWheelSequenceState final : public ToolKit::StateBase {
 public:
  bool IsRolling = false, IsAlreadySpinned = false;
  int SpinNumber = 0;  // goes on after a reset
  int RewardIndex = 0;
  FortuneWheelRewardState Reward;

  int Version() const override { return 1; }

 private:
  void OnReset() override {
    IsRolling = IsAlreadySpinned = false;
    RewardIndex = 0;
    Reward.Reset();
  }
  STATE_FIELDS(IsRolling, IsAlreadySpinned, SpinNumber, RewardIndex, Reward)
};

}  // namespace Vadirivu
