/*
 * Plays the quests of a day through board, purse and quest screen, with a clock and a time zone
 * set by hand. Tests count progress or collect a level's bands, claim the rewards, and move the
 * clock to bring on the next day; the Wait after each move lets the board notice it. What still
 * holds after Relaunch has come from saved data. Version 2 changes the quests with the day,
 * version 1 replaces one as soon as it is claimed.
 */
#include <ctime>

#include "../rewards/fixture.h"
#include "quests/screen.h"
#include "services/progress/wardrobe.h"
#include "services/progress/won_level.h"
#include "shell/played_level.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Quests {

using VodavaVozazu::Test::Screens;
using enum Progress;

struct QuestsTest : Screens {
  QuestsTest()
      : Screens(
            R"({ "template": "ui/hud/game-hud.json" }, { "template": "quests/screen.json" }, { "template": "rewards/chest-reward.json" },)",
            R"({ "template": "quests/quests.json" })") {
    // This zone has summer time from the last Sunday in March to the last in October, which the
    // test of midnight relies on. tzset makes the C library take over the new zone.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    DateTime::Clock = [this] { return now; };
    Begin(2);
  }
  // Clock, zone and version are global and would reach into the next tests; the clock's lambda
  // also points to this fixture.
  ~QuestsTest() override {
    DateTime::Clock = nullptr;
    unsetenv("TZ");
    tzset();
    Version() = 0;
  }
  static RemoteInt& Version() {
    return Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::LevelConfig>()
        .QuestScreenVersion;
  }
  void Begin(int version) {
    Version() = version;
    SharedData::IsFirstRun = isFirstRun;
    info->LastUnlockedLevelNumber.Set(1);
    mode->Init();
    Wait(0.1f);
  }
  /// The program ends, and starts again.
  void Relaunch() {
    int version = Version();
    isFirstRun = false;
    Kill();
    Begin(version);
  }

  static Board& Today() { return Board::Get(); }
  static const Quest& At(std::size_t slot) { return *Today().Slots().at(slot); }
  static std::vector<int> Ids() {
    std::vector<int> ids;
    for (auto* quest : Today().Slots()) ids.push_back(quest->data.id);
    return ids;
  }
  static void FinishAll() {
    Today().Count(QuestKind::Levels, 4);
    // Gems are counted by what enters the purse, so they go there and not to Count.
    Purse::Add(Currency::Gems, 100);
    for (auto color : Tornquil::Shop::allCollections) Today().Count(QuestKind::Bands, 10, color);
    Today().Count(QuestKind::Ads, 1);
    Wait(0.1f);
  }
  bool HasDot() const { return ui->GetWindow<Sprocklet::UI::GameHUD>().questButtonRedDot->IsVisible(); }

  bool isFirstRun = true;
  double now = 1719828000;  // 1 July 2024, 12:00
};

TEST_F(QuestsTest, OfADayArePaidOnceAndLeadToAChest) {
  EXPECT_FALSE(HasDot());
  FinishAll();
  EXPECT_TRUE(HasDot());
  Loop("Quests").AsyncRun().Forget();
  Wait(0.5f);
  auto rows = ui->GetWindow<QuestScreen>().Rows();
  for (std::size_t i = 0; i < 4; ++i) {
    EXPECT_EQ(At(i).Progress(), Completed) << i;
    // The second tap must pay nothing: the four rewards make 70 together, and would make 140 if
    // both taps paid.
    for (int tap = 0; tap < 2; ++tap) rows[i]->claimButton->OnClickEvent.Raise();
  }
  EXPECT_EQ(Purse::Get(Currency::Gems), 100 + 70);
  Relaunch();
  EXPECT_EQ(Purse::Get(Currency::Gems), 100 + 70);
  EXPECT_EQ(Today().ClaimedCount(), 4);
  EXPECT_TRUE(HasDot()) << "the chest waits";

  int skins = 0;
  CancellationSource untilEnd;
  Wardrobe::SkinUnlocked.Subscribe(untilEnd.Token(), [&](auto, int) { ++skins; });
  Loop("Quests").AsyncRun().Forget();
  Wait(0.5f);
  Click("QuestBoard/Panel/Body/Day/GetChest");
  EXPECT_EQ(skins, 1) << "before the chest opens";
  // Ends the program while the chest is still opening. The skin was handed out at the click and
  // must not come again.
  Relaunch();
  EXPECT_EQ(Today().ChestState(), Board::Chest::Taken);
  EXPECT_EQ(Today().TakeChest().gems, 0);
  EXPECT_EQ(skins, 1);
  EXPECT_FALSE(HasDot());
}

TEST_F(QuestsTest, ChangeAtMidnightOfThePlayersClock) {
  auto first = Ids();
  FinishAll();
  EXPECT_NEAR(Today().UntilTomorrow().count(), 12 * 3600, 1);
  now += 12 * 3600 - 2;
  Wait(0.1f);
  EXPECT_EQ(Ids(), first);
  Loop("Quests").AsyncRun().Forget();
  now += 3;
  Wait(0.1f);
  EXPECT_EQ(Ids(), first) << "he looks at them";
  Loop("Quests").Fail();
  Wait(0.1f);
  EXPECT_EQ(Ids(), (std::vector{2, 12, 22, 32}));
  for (auto* quest : Today().Slots()) EXPECT_EQ(quest->Count(), 0);

  EXPECT_FALSE(saver->Has<std::string>("11quest_stateMain")) << "nothing is left of it";

  // Back to 1 July, 00:00:01: an earlier date leaves the quests as they are.
  now -= 24 * 3600;  // who has been further east is a day ahead
  Wait(0.1f);
  EXPECT_EQ(Ids(), (std::vector{2, 12, 22, 32}));
  now = 1743289200 + 1800;  // 30 March 2025, 00:30: summer time begins in this night
  Wait(0.1f);
  EXPECT_EQ(Ids(), (std::vector{3, 13, 23, 33})) << "one step, however long he was away";
  // This day has only 23 hours; half an hour of it is over, so 22.5 are left.
  EXPECT_NEAR(Today().UntilTomorrow().count(), 22.5 * 3600, 1);
  now += 22.5 * 3600 - 2;
  Wait(0.1f);
  EXPECT_EQ(Ids()[1], 13);
  int next = Today().Slots()[1]->data.next;
  now += 3;
  Wait(0.1f);
  EXPECT_EQ(Ids()[1], next);

  now += 10 * 3600;
  // 10:00 in summer time on 31 March is 08:00 UTC, and so 03:00 of the same day in this zone.
  setenv("TZ", "EST5", 1);  // he travels, but it is the same day there
  tzset();
  Relaunch();
  EXPECT_EQ(Ids()[1], next);
}

/// If the player begins a level anew, he has to let its bands fly again.
TEST_F(QuestsTest, ARestartedLevelNeitherCountsNorPaysTwice) {
  auto begin = [this] {
    Loop("CountBandsForQuests").Fail();
    Wait(0.1f);
    loader->UnloadImmediately();
    Load("crossed");
    Loop("CountBandsForQuests").AsyncRun().Forget();
  };
  auto collect = [this](int band) {
    level->rubbers[static_cast<std::size_t>(band)]->provider->Collect({}, 1);
  };
  // Goes day by day, as a jump over six days would move the quests on by only one step.
  for (int day = 1; day < 7; ++day) {  // to one with red and blue bands
    now += 24 * 3600;
    Wait(0.1f);
  }
  Today().Count(QuestKind::Bands, 8, CollectionType::Red);
  auto& red = At(3);
  for (int attempt = 0; attempt < 3; ++attempt) {
    begin();
    // Beginning anew takes back the red band of the attempt before: 9 falls to 8, and collecting
    // brings it to 9 again.
    EXPECT_EQ(red.Count(), 8);
    for (int band = 0; band < std::ssize(level->rubbers); ++band) collect(band);
    EXPECT_EQ(red.Count(), 9);
  }
  Today().Count(QuestKind::Bands, 1, CollectionType::Red);
  EXPECT_EQ(Today().Claim(3), 15);
  begin();
  // Beginning anew takes bands back from an open quest, but one that was paid stays collected and
  // brings nothing more.
  EXPECT_EQ(red.Progress(), Collected);
  EXPECT_EQ(Today().Claim(3), 0);

  struct Won final : Sprocklet::PlayedLevel {
    Won() { SetCurrent(); }
    bool IsSolved() const override { return true; }
  };
  Today().Count(QuestKind::Bands, 4, CollectionType::Blue);
  {
    // Makes the level count as solved until the end of this block, so the Wait has to be inside
    // it. The name hides the fixture's own level, hence this->level below.
    Won level;
    for (int band = 0; band < std::ssize(this->level->rubbers); ++band) collect(band);
    Wait(0.1f);
  }
  begin();
  EXPECT_EQ(At(2).Count(), 4 + 1) << "what a won level has brought, stays";

  for (int run = 0; run < 2; ++run) {  // a kill in the middle of its rewards
    Loop("CountLevelForQuests").AsyncRun().Forget();
    Wait(0.1f);
  }
  EXPECT_EQ(At(0).Count(), 1);
}

TEST_F(QuestsTest, FollowEachOtherInTheOtherVersion) {
  Relaunch();
  Kill();
  Begin(1);
  EXPECT_EQ(Ids(), (std::vector{1, 10, 21, 30}));
  Board::Get().Count(QuestKind::Bands, 3, CollectionType::Red);
  EXPECT_EQ(Board::Get().Claim(1), 15);
  EXPECT_EQ(At(1).data.id, 14) << "others ask for gems and yellow bands already";
  Purse::Add(Currency::Gems, 100);
  Wait(0.1f);
  Loop("Quests").AsyncRun().Forget();
  Wait(0.5f);
  ui->GetWindow<QuestScreen>().Rows()[2]->claimButton->OnClickEvent.Raise();
  // 15 for the bands, 100 added by hand and 20 for the quest about gems.
  EXPECT_EQ(Purse::Get(Currency::Gems), 135);
  EXPECT_EQ(At(2).data.id, 22);
  Wait(2);
  EXPECT_EQ(At(2).Count(), 0) << "what the last one paid doesn't count";
  now += 30 * 3600;
  Relaunch();
  // 30 hours later it is another day, yet version 1 keeps its quests.
  EXPECT_EQ(Ids(), (std::vector{1, 14, 22, 30}));
}

}  // namespace Vadirivu::Quests
