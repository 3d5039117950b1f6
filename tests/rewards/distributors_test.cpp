/*
 * Checks which reward a chest, a fortune wheel or a skin bar hands out, depending on what the
 * wardrobe already holds. Each test builds its processors from short JSON texts, then changes the
 * wardrobe, the saver or the remote configuration and asks the same processors again. The
 * expectations of a test therefore hang on the order of its lines. SavingTest provides the scene
 * in which the processors live and a saver with nothing in it.
 */
#include "rewards/distributors.h"

#include <gmock/gmock.h>

#include "../saving.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

using Sprocklet::Distributor::RubberChestReward::FindReward,
    Sprocklet::Distributor::RubberChestReward::ReplaceOwned;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::TripleChestConfig;
using enum Tornquil::Shop::CollectionType;
using State = Tornquil::Shop::ShopItemState;

struct Distributors : SavingTest {
  // data is only the object of components; the text around it makes it a whole template. Init is
  // called here, so what comes back can be asked at once.
  template <class T>
  T& Make(const std::string& data) {
    auto& made =
        Template<T>(Engine::ParseData("{ \"components\": " + data + "}", "test")).Clone(scene->Root());
    made.Init();
    return made;
  }
  // Gems become the bare amount and a skin becomes collection:id, with the collection as its enum
  // number: Red 1 is "0:1" and Blue 1 is "3:1".
  static std::string Text(const RubberChestRewardState& reward) {
    if (reward.Type == RubberChestRewardType::Gems) return std::to_string(reward.Gems);
    return reward.Type == RubberChestRewardType::None
               ? "none"
               : fmt::format("{}:{}", int(reward.Collection), reward.SkinID);
  }
};

// Both skins have the id 1, so only the collection tells them apart.
constexpr auto skins =
    R"({ "skins": [{ "Collection": "Red", "SkinID": 1 }, { "Collection": "Blue", "SkinID": 1 }] })";

TEST_F(Distributors, ChestsHoldASkinAsLongAsThereIsOne) {
  using Sprocklet::Distributor::RubberChestReward::IProcessor;
  // The doubled braces are how fmt writes a single one; only the {} after bestSkins is filled in.
  auto& listed = Make<IProcessor>(fmt::format(
      R"({{ "ChestRewards.Listed": {{ "bestSkins": {}, "bestGems": 50, "basicRewards": [{{ "Type": "RubberSkin", "Collection": "Blue", "SkinID": 2 }}] }} }})",
      skins));
  // With no bestGems it has nothing to fall back on once the skins are gone, hence the "none"
  // below, where the remote one gives 200.
  auto& poor = Make<IProcessor>(fmt::format(R"({{ "ChestRewards.Listed": {{ "bestSkins": {} }} }})", skins));
  auto& remote =
      Make<IProcessor>(fmt::format(R"({{ "ChestRewards.Remote": {{ "bestSkins": {} }} }})", skins));
  // The reward is reset first, so that a type other than None can only come from this call; the
  // returned flag has to agree with it.
  auto best = [](IProcessor& chests) {
    RubberChestRewardState reward;
    reward.Reset();
    EXPECT_EQ(chests.FindBestReward(reward), reward.Type != RubberChestRewardType::None);
    return Text(reward);
  };
  RubberChestRewardState ordinary;
  listed.FindReward(ordinary);
  EXPECT_EQ(Text(ordinary), "3:2");
  auto all = [&] { return best(listed) + " " + best(poor) + " " + best(remote); };
  EXPECT_EQ(all(), "0:1 0:1 0:1");
  Wardrobe::MarkInFiller(Red, 1);
  EXPECT_EQ(all(), "3:1 3:1 3:1") << "the skin bar leads to the other";
  Wardrobe::Mark(Blue, 1, State::LockedByFiller);
  EXPECT_EQ(all(), "50 none 200");

  // A skin that is merely in the filler is not owned yet, so the first call replaces nothing. Once
  // Red 1 is unlocked the promise turns into gems, as Blue 1 is still locked by the filler.
  RubberChestRewardState promised{RubberChestRewardType::RubberSkin, 0, Red, 1};
  EXPECT_FALSE(ReplaceOwned(listed, promised));
  Wardrobe::Mark(Red, 1, State::Unlocked);  // he has got it elsewhere
  EXPECT_TRUE(ReplaceOwned(listed, promised));
  EXPECT_EQ(Text(promised), "50");
}

TEST_F(Distributors, OneOfThreeChestsHoldsTheBest) {
  using Sprocklet::Distributor::RubberChestReward::IProcessor;
  auto& chests = Make<IProcessor>(R"({ "ChestRewards.Remote": {} })");
  // A reference into the shared configuration: assigning to it below changes what the next
  // FindReward goes by.
  auto& order = RemoteConfig::GetConfig<TripleChestConfig>().TripleChestBestRewardSequence;
  // Opens three chests in one visit and lists what they held. The 999 is an amount that no
  // ordinary reward here has, so it shows which chest got the best one.
  auto rewards = [&](int visits, RubberChestRewardType type = RubberChestRewardType::Gems) {
    saver->Serialize(visits, SaverKeys::PuzzleChestSequenceCount);
    RubberChestSequenceState state;
    state.Reset();
    state.BestReward = {type, 999};
    std::string found;
    for (; state.OpenedCount < 3; ++state.OpenedCount) {
      EXPECT_EQ(FindReward(chests, state), state.ChestReward.Gems == 999);
      found += Text(state.ChestReward) + " ";
    }
    return found;
  };
  // Entries count chests from one and are taken by visits modulo the length: visit 4 takes entry 4
  // % 3 = 1, the first chest, and visit 5 takes entry 2, which is the 7.
  order = {2, 1, 7};
  EXPECT_EQ(rewards(0), "50 999 50 ");
  EXPECT_EQ(rewards(4), "999 50 50 ");
  EXPECT_EQ(rewards(5), "50 50 50 ") << "there is no seventh";
  EXPECT_EQ(rewards(0, RubberChestRewardType::None), "50 50 50 ") << "nothing is the best";
  order = {};
  EXPECT_EQ(rewards(0), "50 50 50 ");
}

TEST_F(Distributors, TheWheelStopsAtWhatWasChosen) {
  using VodavaVozazu::Distributor::RouletteRewardType;
  using VodavaVozazu::Distributor::FortuneWheelReward::IProcessor;
  // Two slots share the id 1, and the sequence ends with an 8 that no slot has; the spins below
  // need both cases.
  auto& wheel = Make<IProcessor>(fmt::format(R"({{ "WheelRewards": {{
    "WheelRewardsSlots": [{{ "id": 1, "gems": 10 }}, {{ "id": 2, "type": "RubberSkin" }}, {{ "id": 1, "gems": 10 }}, {{ "id": 3, "type": "Mult", "mult": 5 }}],
    "WheelRewardsSequence": [[2], [1], [8]],
    "RubberRewards": {},
    "FallbackDefaultReward": {{ "id": 3, "type": "Mult", "mult": 5 }}, "FallbackBestReward": {{ "id": 1, "gems": 10 }},
    "FallbackRubberReward": {{ "Collection": "Green", "SkinID": 4 }}
  }} }})",
                                             skins));
  FortuneWheelSequenceState state;
  // Returns the place where the wheel stops, after checking that the slot there is of the same
  // type as the reward found.
  auto spin = [&](int number) {
    state.Reset();
    state.SpinNumber = number;
    wheel.FindReward(state);
    auto slots = wheel.GetRewardSlots(state);
    EXPECT_EQ(slots.size(), 4u);
    EXPECT_EQ(slots[static_cast<std::size_t>(state.RewardIndex)].type, state.Reward.Type);
    return state.RewardIndex;
  };
  // The sequence starts over after its three entries, so spin 3 is spin 0 again: id 2, which
  // stands at index 1.
  EXPECT_EQ(spin(0), 1);
  EXPECT_EQ(spin(3), 1);
  EXPECT_EQ(spin(2), 3) << "there is no such slot";
  EXPECT_EQ(state.Reward.Mult, 5);
  std::set<int> places;
  // Spin 4 takes entry 4 % 3 = 1, the id 1. Either of its two slots may be chosen, so many spins
  // gather the places, and there must be no third.
  for (int i = 0; i < 50; ++i) places.insert(spin(4));
  EXPECT_EQ(places, (std::set{0, 2}));

  auto skin = [&] {
    return fmt::format("{}:{}", int(state.Reward.Rubber.Collection), state.Reward.Rubber.SkinID);
  };
  Wardrobe::MarkInFiller(Red, 1);
  spin(0);
  EXPECT_EQ(skin(), "3:1") << "one that was never offered comes first";
  Wardrobe::MarkInFiller(Blue, 1);
  spin(0);
  EXPECT_EQ(skin(), "0:1");
  // With both skins owned the wheel stops elsewhere. The slot of the skin shows the 10 gems of
  // FallbackBestReward, and the state holds FallbackRubberReward, Green 4.
  Wardrobe::Unlock(Red, 1), Wardrobe::Unlock(Blue, 1);
  EXPECT_NE(spin(0), 1) << "none is left";
  EXPECT_EQ(skin(), "2:4");
  EXPECT_EQ(wheel.GetRewardSlots(state)[1].gems, 10);
}

TEST_F(Distributors, TheSkinBarLeadsToAllSkins) {
  using VodavaVozazu::Distributor::RubberFillerReward::IProcessor;
  auto& bar = Make<IProcessor>(fmt::format(R"({{ "SkinBarRewards": {{ "Rewards": {} }} }})", skins));
  RubberRewardState skin;
  // Blue has not been in the filler yet and goes before Red. When Blue is owned, Red is offered
  // again rather than nothing.
  Wardrobe::MarkInFiller(Red, 1);
  EXPECT_TRUE(bar.FindReward(skin));
  EXPECT_EQ(skin.Collection, Blue);
  Wardrobe::Unlock(Blue, 1);
  EXPECT_TRUE(bar.FindReward(skin));
  EXPECT_EQ(skin.Collection, Red) << "it was declined once";
  Wardrobe::Unlock(Red, 1);
  EXPECT_FALSE(bar.FindReward(skin));
}

}  // namespace Vadirivu
