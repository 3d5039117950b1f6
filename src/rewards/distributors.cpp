/*
 * Chooses prizes for chests, the fortune wheel and the skin bar. Each processor fills the state it
 * is handed and books nothing. They share SkinList, an ordered list searched for a skin that is
 * still locked, and differ in what they do when it has none: gems from data, gems from the remote
 * config, a fallback slot on the wheel, or false from the skin bar. When the best prize of a chest
 * sequence comes is decided outside the chest processors, in the free FindReward.
 */
#include "rewards/distributors.h"

#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::TripleChestConfig;

namespace {

struct SkinRef {
  CollectionType Collection{};
  int SkinID = 0;
  FIELDS(Collection, SkinID)

  void ToState(RubberRewardState& state) const {
    state.Collection = Collection;
    state.SkinID = SkinID;
  }
};

/// What can be won, in this order: `assets/rewards/skins.json`.
struct SkinList {
  std::vector<SkinRef> skins;
  FIELDS(skins)

  const SkinRef* FindFresh() const { return Wardrobe::FindLocked(skins); }
  /// A skin that the skin bar has offered before comes only when there is no other.
  const SkinRef* FindFreshFirst() const {
    auto* fresh = FindFresh();
    return fresh ? fresh : Wardrobe::FindLocked(skins, true);
  }
};

// Gems keeps its old value here, as Collection and SkinID do in SetGems, so whoever reads the
// state must go by Type first.
void SetSkin(RubberChestRewardState& state, const SkinRef& skin) {
  state.Type = RubberChestRewardType::RubberSkin;
  state.Collection = skin.Collection;
  state.SkinID = skin.SkinID;
}
void SetGems(RubberChestRewardState& state, int gems) {
  state.Type = RubberChestRewardType::Gems;
  state.Gems = gems;
}

}  // namespace

namespace Sprocklet::Distributor::RubberChestReward {

// True says that the old prize was dropped, not that another was found: best is emptied first, and
// FindBestReward may leave it so.
bool ReplaceOwned(IProcessor& distributor, RubberChestRewardState& best) {
  if (best.Type != RubberChestRewardType::RubberSkin || Wardrobe::CanWin(best.Collection, best.SkinID))
    return false;
  best.Reset();
  distributor.FindBestReward(best);
  return true;
}

bool FindReward(IProcessor& distributor, RubberChestSequenceState& state) {
  auto& bestChests = *RemoteConfig::GetConfig<TripleChestConfig>().TripleChestBestRewardSequence;
  auto count =
      static_cast<std::size_t>(std::max(Saver().Deserialize(SaverKeys::PuzzleChestSequenceCount, 0), 0));
  // The saved count picks the entry, and the list repeats. With the sequence 2, 3, 1 and a count
  // of 4, 4 % 3 = 1 gives 3, so the best comes when two chests are open already. Without a best
  // prize the chest gets an ordinary one and false is returned.
  if (!bestChests.empty() && bestChests[count % bestChests.size()] == state.OpenedCount + 1 &&
      state.BestReward.Type != RubberChestRewardType::None) {
    state.ChestReward = state.BestReward;
    return true;
  }
  distributor.FindReward(state.ChestReward);
  return false;
}

/// All from data.
namespace Sequence {

class Processor final : public ModuleProcessorBase<IProcessor> {
  // A skin goes before gems. With no skin and bestGems at 0 the state stays untouched, and false
  // tells the caller that there is no prize.
  bool FindBestReward(RubberChestRewardState& state) override {
    auto* skin = bestSkins->FindFresh();
    if (skin) SetSkin(state, *skin);
    if (!skin && bestGems > 0) SetGems(state, bestGems);
    return skin || bestGems > 0;
  }
  void FindReward(RubberChestRewardState& state) override {
    if (!basicRewards.empty()) state = Random::Get().Pick(basicRewards);
  }

  Asset<SkinList> bestSkins;
  int bestGems = 0;  // when no skin is left; 0 is no prize
  std::vector<RubberChestRewardState> basicRewards;
  FIELDS(bestSkins, bestGems, basicRewards)
};

static const NamedComponent<Processor> distributor("ChestRewards.Listed");

}  // namespace Sequence

/// The publisher decides how many gems there are.
namespace SequenceRemote {

class Processor final : public ModuleProcessorBase<IProcessor> {
  // Unlike the listed one this never returns false, since gems from the remote config replace a
  // skin that can't be found.
  bool FindBestReward(RubberChestRewardState& state) override {
    auto* skin = bestSkins->FindFresh();
    skin ? SetSkin(state, *skin) : SetGems(state, Config().TripleChestGemsSuperPrize);
    return true;
  }
  void FindReward(RubberChestRewardState& state) override { SetGems(state, Config().TripleChestGemsPrize); }

  static TripleChestConfig& Config() { return RemoteConfig::GetConfig<TripleChestConfig>(); }

  Asset<SkinList> bestSkins;
  FIELDS(bestSkins)
};

static const NamedComponent<Processor> distributor("ChestRewards.Remote");

}  // namespace SequenceRemote

}  // namespace Sprocklet::Distributor::RubberChestReward

namespace VodavaVozazu::Distributor {

namespace FortuneWheelReward::Sequence {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void FindReward(FortuneWheelSequenceState& state) override {
    // The skin is stored whatever the spin gives, because GetRewardSlots takes the icon from the
    // state.
    auto* skin = RubberRewards->FindFreshFirst();
    bool hasSkin = skin != nullptr;
    (skin ? *skin : FallbackRubberReward).ToState(state.Reward.Rubber);

    auto* reward = &PickReward(state.SpinNumber);
    // The wheel stops where a slot has the id of the reward. FallbackBestReward must therefore
    // carry the id of the skin slot that it replaces in GetRewardSlots, or the wheel would stop
    // elsewhere.
    if (!hasSkin && reward->type == RouletteRewardType::RubberSkin) reward = &FallbackBestReward;
    std::vector<int> places;
    for (int place = 0; auto& slot : WheelRewardsSlots) {
      if (slot.id == reward->id) places.push_back(place);
      ++place;
    }
    // With slot ids 5, 7, 5 and a reward of id 5, places holds 0 and 2, and one of them is drawn.
    // For an id that no slot has, the index is 0.
    state.RewardIndex = places.empty() ? 0 : Random::Get().Pick(places);
    state.Reward.HasRubberReward = hasSkin;
    state.Reward.Type = reward->type;
    state.Reward.Gems = reward->gems;
    state.Reward.Mult = reward->mult;
  }

  std::vector<FortuneWheelSlotInfo> GetRewardSlots(const FortuneWheelSequenceState& state) override {
    auto& skin = state.Reward.Rubber;
    // Works on a copy, so putting in the fallback and the icons leaves the configured slots, which
    // FindReward searches, unchanged.
    auto slots = WheelRewardsSlots;
    for (auto& slot : slots) {
      if (slot.type == RouletteRewardType::RubberSkin && !state.Reward.HasRubberReward)
        slot = FallbackBestReward;
      slot.skin = Tornquil::Shop::SkinCollections::Of(skin.Collection).Find(skin.SkinID).icon;
    }
    return slots;
  }

  /// A random one of those that this spin may give.
  const FortuneWheelSlotInfo& PickReward(int spin) const {
    if (WheelRewardsSequence.empty()) return FallbackDefaultReward;
    // Spins past the end begin the list again: with 5 entries, spin 7 takes entry 2. An empty
    // list, an empty entry and an id without a slot all end at FallbackDefaultReward.
    auto& ids = WheelRewardsSequence[static_cast<std::size_t>(spin) % WheelRewardsSequence.size()];
    if (ids.empty()) return FallbackDefaultReward;
    auto slot = std::ranges::find(WheelRewardsSlots, Random::Get().Pick(ids), &FortuneWheelSlotInfo::id);
    return slot == WheelRewardsSlots.end() ? FallbackDefaultReward : *slot;
  }

  std::vector<FortuneWheelSlotInfo> WheelRewardsSlots;  // as they stand on the wheel; several may have one id
  std::vector<std::vector<int>> WheelRewardsSequence;   // ids, for one spin after the other
  Asset<SkinList> RubberRewards;
  FortuneWheelSlotInfo FallbackDefaultReward;  // when there is no such slot
  FortuneWheelSlotInfo FallbackBestReward;     // when no skin is left
  SkinRef FallbackRubberReward;                // that is shown then
  FIELDS(WheelRewardsSlots, WheelRewardsSequence, RubberRewards, FallbackDefaultReward, FallbackBestReward,
         FallbackRubberReward)
};

static const NamedComponent<Processor> distributor("WheelRewards");

}  // namespace FortuneWheelReward::Sequence

namespace RubberFillerReward::Sequence {

class Processor final : public ModuleProcessorBase<IProcessor> {
  bool FindReward(RubberRewardState& state) override {
    auto* skin = Rewards->FindFreshFirst();
    if (skin) skin->ToState(state);
    return skin != nullptr;
  }
  Asset<SkinList> Rewards;
  FIELDS(Rewards)
};

static const NamedComponent<Processor> distributor("SkinBarRewards");

}  // namespace RubberFillerReward::Sequence

}  // namespace VodavaVozazu::Distributor

}  // namespace Vadirivu
