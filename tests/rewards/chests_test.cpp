/*
 * Opens chests by taps, in the chest room and in the sequence of three, and checks that they pay
 * once and promise only what can still be won. The loops come from the mode described in the
 * constructor. Kill ends the program, and the Load after it goes on with what was saved, so
 * rewards can be followed across a restart.
 */
#include "fixture.h"

namespace Vadirivu::VodavaVozazu::Test {

struct Chests : Screens {
  Chests()
      : Screens(R"({ "template": "rewards/chest-room.json" }, { "template": "rewards/triple-chest.json" },)",
                R"({
          "components": { "Mode": { "loops": {
            "ChestRoom": { "Rewards.ChestRoom": { "rewards": { "ChestRewards.Listed": {} } } },
            "TripleChest": { "Rewards.TripleChest": { "settings": { "chestMoveSpeed": 40 }, "rewards": { "ChestRewards.Remote": {} } } }
          } } }
        })") {}
};

TEST_F(Chests, WithoutABestRewardAllAreAlike) {
  EXPECT_TRUE(Loop("ChestRoom").AsyncRun().IsDone()) << "he has no keys";
  Purse::Set(Currency::Keys, 3);
  auto run = Loop("ChestRoom").AsyncRun();
  Wait(1);
  int before = 0;
  // The exchange returns the gems of the time before and keeps the present ones, so each chest has
  // to add something to what the last one left.
  auto open = [&](int chest) {
    Click("ChestsRoom/RewardsView/RewardViews/Chest" + std::to_string(chest));
    EXPECT_GT(Purse::Get(Currency::Gems), std::exchange(before, Purse::Get(Currency::Gems))) << chest;
  };
  for (int chest = 1; chest <= 9; ++chest) {
    open(chest);
    // Three keys open three chests, so the button has to bring new ones after the third and the
    // sixth; after the ninth none is left.
    if (chest == 3 || chest == 6) Click("ChestsRoom/GetKeysButton");
  }
  Wait(1);
  Click("ChestsRoom/CompleteButton");
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(Purse::Get(Currency::Keys), 0);
  EXPECT_TRUE(Loop("ChestRoom").AsyncRun().IsDone()) << "the room is gone";
}

TEST_F(Chests, ThreeChestsPayOnceHoweverTheyEnd) {
  Load(23);
  auto run = Loop("TripleChest").AsyncRun();
  Wait(1.5f);
  Click("ChestSequence/RewardButton");
  Wait(0.5f);
  Kill();

  Load(23);
  run = Loop("TripleChest").AsyncRun();
  // The chest was opened before the program ended, so its reward is offered without another tap on
  // RewardButton. Nothing has been paid for it yet.
  Wait(4);
  EXPECT_EQ(Purse::Get(Currency::Gems), 0);
  Click("ChestSequence/GetButton");
  int gems = Purse::Get(Currency::Gems);
  EXPECT_GT(gems, 0);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 0) << "they fly";
  Kill();

  Load(23);
  run = Loop("TripleChest").AsyncRun();
  Wait(4);
  // The reward was booked before the second end, so this run must not add it again.
  EXPECT_EQ(Purse::Get(Currency::Gems), gems);
  Click("ChestSequence/LaterButton");
  EXPECT_TRUE(run.IsDone());
  info->LastUnlockedLevelNumber.Set(30);
  EXPECT_TRUE(Loop("TripleChest").AsyncRun().IsDone()) << "only after a new level";
}

TEST_F(Chests, NothingBetterIsPromisedOnceTheBestIsFound) {
  using namespace Tornquil::RemoteConfig;
  // Puts the best reward into the first chest: before it is opened 200 is promised as a chance,
  // afterwards 50 without one.
  RemoteConfig::GetConfig<TripleChestConfig>().TripleChestBestRewardSequence = {1};
  auto promise = [this] {
    auto& best = *ui->Object().Find("ChestSequence/BestReward");
    return best.Find("Gems/GemsCount")->Get<Engine::Label>().text +
           (best.Find("Chance")->IsActive() ? " perhaps" : "");
  };
  Load(23);
  auto run = Loop("TripleChest").AsyncRun();
  Wait(1.5f);
  EXPECT_EQ(promise(), "200 perhaps");
  Click("ChestSequence/RewardButton");
  Wait(4);
  Click("ChestSequence/GetButton");
  EXPECT_EQ(Purse::Get(Currency::Gems), 200);
  Wait(2);
  EXPECT_EQ(promise(), "50");
  Kill();

  Load(23);
  run = Loop("TripleChest").AsyncRun();
  Wait(1.5f);
  EXPECT_EQ(promise(), "50") << "also after a restart";
}

}  // namespace Vadirivu::VodavaVozazu::Test
