/*
 * Checks how the rank grows while bands fly and how a new rank is paid. Set writes the rank and
 * its progress straight into the saver, a loop beside the level works from them, and Number and
 * Progress read back what it has saved.
 */
#include "../puzzle/hud/above_a_level.h"
#include "services/progress/purse.h"
#include "ui/screens/reward_screens.h"

namespace Vadirivu::VodavaVozazu::Test {

struct Rank : AboveALevel {
  Rank() : AboveALevel("rewards/rewards.json") {}
  void Set(int number, float progress) const {
    saver->Serialize(number, SaverKeys::PlayerRank);
    saver->Serialize(progress, SaverKeys::PlayerRankProgress);
  }
  int Number() const { return saver->Deserialize<int>(SaverKeys::PlayerRank); }
  float Progress() const { return saver->Deserialize<float>(SaverKeys::PlayerRankProgress); }
};

TEST_F(Rank, GrowsWithEachBandThatFlies) {
  Play("crossed");
  struct Case {
    int rank;
    const char* name;
    float step;
  };
  // The higher ranks here grow in smaller steps. Pink crowns are numbered from rank 10 on, so rank
  // 12 is 12 - 9 = 3.
  for (auto& [rank, name, step] : {Case{0, "Bronze star", 1 / 15.f}, Case{9, "Blue crown", 1 / 79.f},
                                   Case{10, "Pink crown 1", 1 / 79.f}, Case{12, "Pink crown 3", 1 / 79.f}}) {
    Set(rank, 0.25f);
    Beside("CountForRank").AsyncRun().Forget();
    EXPECT_EQ(Hud().RankProgress->Object().Find("LevelText")->Get<Engine::Label>().text, name);
    EXPECT_EQ(Hud().RankProgress->Fill(), 0.25f);
    // Reports a flying band without a move on the board; the loop has to be running by then to
    // hear it.
    level->rubbers[0]->animator->pusher->Played.Raise(Vector3(0));
    EXPECT_FLOAT_EQ(Progress(), 0.25f + step);
    Beside("CountForRank").Fail();
    Wait(0.3f);
    EXPECT_FALSE(Hud().RankProgress->IsVisible());
  }
}

TEST_F(Rank, IsPaidAtOnceHoweverTheCelebrationEnds) {
  auto& screen = ui->GetWindow<RankUpScreen>();
  auto rise = [&] { return Beside("RankUp").AsyncRun(); };
  Purse::Set(Currency::Gems, 100);
  auto shown = [] { return Purse::Shown(Currency::Gems); };
  Set(3, 0.99f);
  EXPECT_TRUE(rise().IsDone()) << "not yet";
  // A rank rises only at a full 1; with 0.99 the loop was done at once.
  Set(3, 1);
  auto run = rise();
  EXPECT_EQ(Number(), 4);
  EXPECT_EQ(Purse::Get(Currency::Gems), 110);
  EXPECT_EQ(shown(), 100) << "he sees them when they land";
  Wait(1);
  screen.ClaimButton->OnClickEvent.Raise();
  // The loop is broken off right after the claim, in the middle of the celebration. It still has
  // to finish, hide its screen and counter, and bring the shown sum up to 110.
  Beside("RankUp").Fail();
  Wait(1);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(screen.IsVisible());
  EXPECT_FALSE(Counters().GemCounter().IsVisible());
  EXPECT_EQ(shown(), 110);
  EXPECT_TRUE(rise().IsDone()) << "once";
}

}  // namespace Vadirivu::VodavaVozazu::Test
