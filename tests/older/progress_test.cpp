/*
 * Checks the rules by which the older game keeps and spends progress: gems and keys, chests,
 * themes, rows of challenge levels, skins on offer and the things that burst once enough bands are
 * stretched. Much of this state lives in global stores, so tests call Load or build a second
 * object to see what outlasts a restart, and wipe the preferences before repeating a scenario for
 * another group. A round of ChallengeProgress usually runs from BeginLevel through Carry and
 * Stretch, or TakeOffer, to Burst.
 */
#include "older/challenge/progress.h"

#include "../saving.h"
#include "engine/platform/preferences.h"
#include "framework/processor_di.h"
#include "older/data/counters.h"
#include "older/data/items.h"
#include "older/data/levels.h"
#include "older/data/rows.h"
#include "older/data/skin_sequence.h"
#include "older/data/spawns.h"
#include "older/data/themes.h"
#include "older/fade.h"
#include "older/screens/chests.h"
#include "services/progress/purse.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Older {

struct OlderTest : SavingTest {
  // The test framework builds a new fixture for each test, so Init runs before every body; a test
  // that needs a certain group calls SetConfig afterwards.
  OlderTest() { TestsConfig::Init(); }
};

/// Else it could never be won here, where nothing is hit.
TEST_F(OlderTest, NothingOnABoardWaitsForATarget) {
  auto board = ToRecord({"hit2"});
  EXPECT_FALSE(board.HasHittableTargets());
  for (auto& band : board.Rubbers) EXPECT_TRUE(band.HittableTargets.empty());
  for (auto& pin : board.Pins) EXPECT_EQ(pin.PinLockTargetSkin, -1);
}

TEST_F(OlderTest, TodaysShopTakesTheOlderGems) {
  Purse::Set(Currency::Gems, 500);
  Gems().Set(320);
  {
    // While this object lives, Purse reads and writes gems through the two functions. The 320
    // older gems therefore decide: 400 is refused, though Purse's own 500 would cover it, and 300
    // leaves 20.
    Purse::Instead older(
        Currency::Gems, [] { return Gems().Get(); }, [](int count) { Gems().Set(count), Gems().Write(); });
    EXPECT_FALSE(Purse::Pay(Currency::Gems, 400));
    EXPECT_TRUE(Purse::Pay(Currency::Gems, 300));
    EXPECT_EQ(Purse::Get(Currency::Gems), 20);
  }
  // With the scope closed, Purse is back at its own count, which the payment never touched. The
  // older count comes back from Load only because the setter also called Write.
  EXPECT_EQ(Purse::Get(Currency::Gems), 500);
  Gems().Load();
  EXPECT_EQ(Gems().Get(), 20);
}

TEST_F(OlderTest, OnlyTheLastScreenStaysOverTheChangeOfLevels) {
  auto& fade = scene->Root().AddChild("Fade").Add<Fade>();
  std::vector<ScreenView*> screens;
  for (auto* name : {"Finish", "Won"}) {
    screens.push_back(&scene->Root().AddChild(name).Add<ScreenView>());
    screens.back()->Init();
    screens.back()->ShowImmediately();
    fade.Keep(*screens.back());
  }
  // Keep holds one screen at a time: taking the second hides the first. The second then stays
  // until Open lets it go.
  EXPECT_FALSE(screens[0]->IsVisible());
  EXPECT_TRUE(screens[1]->IsVisible());
  fade.Open();
  EXPECT_FALSE(screens[1]->IsVisible());
}

TEST_F(OlderTest, ChestsWhoseSkinIsGoneAreClosedAgain) {
  // Counting goes through Load, since that is where a chest with a missing skin is closed; the
  // saved state itself says Unlocked in both cases.
  auto countOpen = [] { return std::ranges::count_if(ChestRoom::Load(9), &ChestRoomSaveDataItem::IsOpen); };
  auto save = [](int skin) {
    ChestRoom::Chests chests(9);
    auto name = SaverKeys::GetShopItemStateKey(Tornquil::Shop::CollectionType::Yellow, skin);
    // Both kinds of content carry the name of a skin, so the gem chest must close along with the
    // other one when skin 999 can't be found.
    chests[2] = {ChestRoomItemState::Unlocked, ChestRoomItemType::Gem, 25, name};
    chests[4] = {ChestRoomItemState::Unlocked, ChestRoomItemType::Varn, 0, name};
    ChestRoom::Write(chests);
  };
  save(2);
  EXPECT_EQ(countOpen(), 2);
  save(999);
  EXPECT_EQ(countOpen(), 0);
  // A second Load has to agree with the first, so a closed chest doesn't open again at the next
  // start.
  EXPECT_EQ(countOpen(), 0);
}

/// As the first releases have saved it.
struct FirstChest {
  // The names of the fields and the type name given to SAVED_AS make up the stored form, so they
  // must stay as they are, even where today's chest differs.
  bool isOpened = true;
  int type = 0, gemValue = 35, collection = 0, skin = -1;
  FIELDS(isOpened, type, gemValue, collection, skin)
};
SAVED_AS(FirstChest, "Vadirivu.UI.ChestRoom.ChestRoomSaveDataItem")

TEST_F(OlderTest, AChestThatAnEarlierReleaseHasOpenedStaysOpen) {
  Saver().Serialize(FirstChest(), "ChestRoomItems_3");
  // The first pass reads the old form and writes the chests back; the second reads what the first
  // wrote. Both the conversion and its result are tested this way.
  for (int start = 0; start < 2; ++start) {
    auto chests = ChestRoom::Load(9);
    EXPECT_TRUE(chests[3].IsOpen());
    EXPECT_EQ(chests[3].gemValue, 35);
    ChestRoom::Write(chests);
  }
}

TEST_F(OlderTest, ThemesCloseGapsAndBeginAnew) {
  Themes themes;
  themes.themes = {{"Beach"}, {"Sweets"}, {"Office"}};
  // Each range is a theme's index, then its first and last level counted from zero. Levels 10 to
  // 14 are in no range and fall to Sweets, which grows from 5 levels to 10. The range 3 to 5 lies
  // inside the first one and changes nothing.
  themes.ranges = {{0, 0, 9}, {1, 15, 19}, {0, 3, 5}, {2, 20, 29}};
  themes.Init();
  struct Case {
    int level;
    const char* name;
    int index, count;
    const char* next;
  };
  for (auto& [level, name, index, count, next] :
       {Case{1, "Beach", 0, 10, "Sweets"}, Case{10, "Beach", 9, 10, "Sweets"},
        Case{11, "Sweets", 0, 10, "Office"}, Case{30, "Office", 9, 10, "Beach"},
        Case{32, "Beach", 0, 10, "Sweets"}}) {
    EXPECT_EQ(themes.Get(level).name, name) << level;
    EXPECT_EQ(themes.IndexInTheme(level), index) << level;
    EXPECT_EQ(themes.CountInTheme(level), count) << level;
    EXPECT_EQ(themes.Next(level).name, next) << level;
  }
  // IsFirst takes a number one lower than the calls above: 10 and 31 here are levels 11 and 32 of
  // the table, both at index 0.
  EXPECT_TRUE(themes.IsFirst(10));
  EXPECT_FALSE(themes.IsFirst(11));
  EXPECT_TRUE(themes.IsFirst(31)) << "again";
  EXPECT_EQ(Themes().CountInTheme(5), 0) << "without ranges";
}

TEST_F(OlderTest, ListsBeginAnewAndEmptyOnesGiveNothing) {
  // Wrap gives a place in a list that repeats: 7 in a list of 3 is place 1. An empty list or a
  // negative number gives -1, which callers must not use as an index.
  EXPECT_EQ(Wrap(7, 3), 1);
  EXPECT_EQ(Wrap(7, 0), -1);
  EXPECT_EQ(Wrap(-1, 3), -1);
  // The third argument is where later rounds begin. With 5 places and a start at 2, only places 2,
  // 3 and 4 repeat: 5 gives 2, 7 gives 4 and 8 gives 2 again.
  for (auto [number, place] : {std::pair{4, 4}, {5, 2}, {7, 4}, {8, 2}}) EXPECT_EQ(Wrap(number, 5, 2), place);
  EXPECT_EQ(Spawns().GemsAt(5).count, 0);
  EXPECT_EQ(Spawns().ItemChance(5), 0);
  std::vector<int> bands{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
  // Both ends count, from zero: places 2 to 4 hold 3 + 4 + 5 = 12. Places past the end wrap as in
  // Wrap, so with a start at 5, places 10 and 11 hold 6 and 7. Places below zero add nothing.
  EXPECT_EQ(SumOfLevels(bands, 2, 4), 12);
  EXPECT_EQ(SumOfLevels(bands, 8, 11), 9 + 10 + 1 + 2);
  EXPECT_EQ(SumOfLevels(bands, 8, 11, 5), 9 + 10 + 6 + 7);
  EXPECT_EQ(SumOfLevels(bands, -3, 0), 1);
  EXPECT_EQ(SumOfLevels({}, 2, 4), 0);
}

TEST_F(OlderTest, ARowGoesOnWhereItWasLeftAndNeverPastItsEnd) {
  LevelList levels;
  levels.challenges = {{"Long", 9, 50, {}, {{"a"}, {"b"}, {"c"}}}, {"Short", 9, 100, {}, {{"d"}}}};
  Rows rows(levels);
  // Both rows open at level 9, so 8 gives nothing and 9 gives the first in the list alone.
  EXPECT_EQ(rows.TryUnlock(8), nullptr);
  auto* row = rows.TryUnlock(9);
  ASSERT_EQ(row, &rows.all[0]) << "only one at a time";
  EXPECT_TRUE(row->Start());
  EXPECT_TRUE(row->GoOn());
  EXPECT_TRUE(row->GoOn());
  // Two steps lead from a through b to c. The third is refused and leaves the row on c, as the
  // fresh Rows in the next check confirms from the store.
  EXPECT_FALSE(row->GoOn());
  EXPECT_EQ(Rows(levels).Current()->Level().board, "c") << "after a kill";
  row->Stop();
  EXPECT_EQ(rows.Current(), nullptr);

  // All rows share the number of the level.
  Engine::Preferences::Get().Set("CHALLENGE_IS_LOCKED_Short", 1);
  // The keys are set by hand in place of TryUnlock and Start. Current finds Short although rows
  // was built earlier, so it looks at the store when called. Short has a single board, so the
  // place that Long reached must not lead past it.
  Engine::Preferences::Get().Set("CHALLENGE_IS_STARTED_Short", 1);
  EXPECT_EQ(rows.Current()->Level().board, "d");
  rows.Current()->Complete();
  EXPECT_TRUE(rows.all[1].IsComplete());
  EXPECT_EQ(rows.Current(), nullptr);
}

TEST_F(OlderTest, NobodyHoldsMoreThanThreeKeysOrPaysWhatHeLacks) {
  Keys().Load();
  // Add stops at the limit of three and drops the rest instead of refusing the whole gift.
  Keys().Add(5);
  EXPECT_EQ(Keys().Get(), 3);
  Gems().Set(49);
  {
    Purse::Instead older(Currency::Gems, [] { return Gems().Get(); }, [](int count) { Gems().Set(count); });
    // A refused payment must leave the count alone: 49 stays 49, and one gem more makes exactly 50
    // payable, down to 0.
    EXPECT_FALSE(Purse::Pay(Currency::Gems, 50));
    EXPECT_EQ(Gems().Get(), 49);
    Gems().Add(1);
    EXPECT_TRUE(Purse::Pay(Currency::Gems, 50));
    EXPECT_EQ(Gems().Get(), 0);
  }
  // Neither this Set nor the setter above calls Write, so Load returns to the stored count and the
  // 7 is gone.
  Gems().Set(7);
  Gems().Load();
  EXPECT_EQ(Gems().Get(), 0) << "what wasn't saved is lost";
}

/// Plays on until so many things have burst, and takes every offer.
static int PlayUntilBurst(ChallengeProgress& progress, const std::vector<int>& bands, int& level,
                          int bursts) {
  // The result is the longest run of levels without a burst, the burst's own level included. The
  // bound of 500 ends the loop if nothing ever fills up; the caller then sees too few crashes.
  int longest = 0, waited = 0;
  for (int burst = 0; burst < bursts && level < 500; ++level) {
    progress.BeginLevel(level);
    progress.Carry(bands[static_cast<std::size_t>(level) % bands.size()]);
    if (progress.IsOpen()) progress.Choose(progress.Item());
    progress.BeginVisit(level, false);
    progress.Stretch(progress.Need() - progress.OnItem());
    longest = std::max(longest, ++waited);
    if (!progress.IsFull()) continue;
    progress.Burst();
    // The second call comes with nothing left to burst and must not count, which the caller checks
    // by the number of crashes.
    progress.Burst();
    ++burst, waited = 0;
  }
  return longest;
}

TEST_F(OlderTest, ThingsBurstAgainAndAgainInEveryGroup) {
  std::vector<int> bands{2, 2, 3, 4, 5, 5, 6, 7, 8, 5, 14, 9};
  for (auto group : {TestType::A, TestType::C}) {
    // Progress is kept in the preferences, so without this group C would go on from where group A
    // ended.
    Engine::Preferences::Get().DeleteAll();
    TestsConfig::SetConfig(group);
    ChallengeProgress progress(std::vector<Thing>(6), bands);
    int level = 0;
    // There are six things, so 14 bursts go through the row twice and two things into a third
    // round.
    int longest = PlayUntilBurst(progress, bands, level, 14);
    EXPECT_EQ(progress.Crashes(), 14) << "each counts once, and after the last thing the row begins anew";
    EXPECT_LE(longest, group == TestType::A ? 6 : 40);
  }
}

TEST_F(OlderTest, WhatIsLeftOverStaysWithGroupCOnThePlainStageAlone) {
  TestsConfig::SetConfig(TestType::C);
  for (bool isPlain : {true, false}) {
    Engine::Preferences::Get().DeleteAll();
    std::vector<Thing> things(6);
    things[0].span = 2;
    ChallengeProgress progress(things, {4, 4, 4, 4});
    progress.BeginLevel(0, isPlain);
    progress.Carry(5);
    progress.BeginLevel(1, isPlain);
    // Levels 0 and 1 have 4 bands each, which makes 8. On the plain stage the 5 carried out of
    // level 0 are asked for on top, 13 in all, and they survive the burst below; elsewhere they
    // are lost.
    EXPECT_EQ(progress.Need(), isPlain ? 8 + 5 : 8) << "the thing's own two levels";
    progress.Burst();
    EXPECT_EQ(progress.Carried(), isPlain ? 5 : 0);
    progress.BeginLevel(2, isPlain);
    EXPECT_EQ(progress.Need(), isPlain ? 12 + 5 + 10 : 12);
  }
}

TEST_F(OlderTest, WhatIsOfferedIsEnoughToBurstIt) {
  for (auto group : {TestType::A, TestType::D}) {
    Engine::Preferences::Get().DeleteAll();
    TestsConfig::SetConfig(group);
    ChallengeProgress progress(std::vector<Thing>(6), {25, 4});
    // The list begins with 25 bands and only 4 are carried and stretched, so a single accepted
    // offer has to make up the whole rest in both groups.
    progress.BeginLevel(0);
    progress.BeginLevel(2);
    progress.Carry(4);
    progress.Stretch(4);
    progress.TakeOffer();
    EXPECT_TRUE(progress.CanBurst());
  }
}

TEST_F(OlderTest, OffersGrowAndAreNeverEmpty) {
  ChallengeProgress progress(std::vector<Thing>(6), {2, 30});
  progress.BeginLevel(0);
  progress.Carry(1);
  progress.BeginVisit(1, false);
  EXPECT_EQ(progress.OfferedBands(), 1) << "what is missing";
  // Now 6 bands are carried where 2 are needed. Nothing is missing, yet the offer doesn't fall to
  // 0.
  progress.Carry(5);
  EXPECT_EQ(progress.OfferedBands(), 1) << "there is always one";
  // The group is asked for at each call, so the same object changes its offers at once. Bands go
  // from 10 to 15 when an offer is taken and back to 10 with a burst; gems rise from 30 to 40 with
  // CountReward.
  TestsConfig::SetConfig(TestType::D);
  EXPECT_EQ(progress.OfferedBands(), 10);
  progress.TakeOffer();
  EXPECT_EQ(progress.OfferedBands(), 15);
  EXPECT_EQ(progress.OfferedGems(), 30);
  progress.CountReward();
  EXPECT_EQ(progress.OfferedGems(), 40);
  progress.Burst();
  EXPECT_EQ(progress.OfferedBands(), 10);
}

TEST_F(OlderTest, WhatIsBoughtIsTheNextToBurst) {
  std::vector<Thing> things{{"Melon"}, {"Balloon", {}, 2}, {"Egg"}};
  ChallengeProgress progress(things, {1, 2, 4, 8, 16, 32});
  progress.BeginLevel(0);
  progress.Burst();
  // Counting starts at the level after the burst, place 1 of the list. Two levels give 2 + 4 = 6;
  // the egg, with no span of its own, gets three, 2 + 4 + 8 = 14, even though its object begins at
  // level 2.
  progress.BeginLevel(1);
  EXPECT_EQ(progress.Item(), 1);
  EXPECT_EQ(progress.Need(), 2 + 4) << "the balloon's own two levels";
  progress.Buy(2);
  // A new object has only the store to go by, so this shows that Buy has saved the choice and that
  // nothing is left to choose.
  ChallengeProgress next(things, {1, 2, 4, 8, 16, 32});
  next.BeginLevel(2);
  EXPECT_EQ(next.Item(), 2);
  EXPECT_FALSE(next.IsOpen());
  EXPECT_EQ(next.Need(), 2 + 4 + 8) << "as many as anything else after one burst";
  EXPECT_EQ(Engine::Preferences::Get().Text("CHALLENGE_ITEM_NAME"), "Egg");
}

TEST_F(OlderTest, ThingsOnSaleComeRoundAgain) {
  ItemPool pool{"COMMON_ITEMS_TAKEN", {4, 2, 7}};
  for (int thing : {4, 2, 7, 4}) {
    // First is asked of a copy, which still knows the place, because the count is kept under the
    // pool's key and not in the object. After three things the fourth Take begins anew, so the
    // stored count is 1.
    EXPECT_EQ(ItemPool(pool).First(), thing);
    EXPECT_EQ(pool.Take(), thing);
  }
  EXPECT_EQ(Engine::Preferences::Get().Int("COMMON_ITEMS_TAKEN"), 1);
  EXPECT_EQ(ItemPool().Take(), -1);
}

TEST_F(OlderTest, ColoursTakeTurnsUntilNothingIsLeft) {
  using enum Tornquil::Shop::CollectionType;
  using Rewards = Tornquil::Shop::SkinRewardSequence;
  using Reward = Rewards::Reward;
  auto ownAll = [](Wardrobe::CollectionType color) {
    for (auto& skin : Tornquil::Shop::SkinCollections::Of(color).skins) Wardrobe::Unlock(color, skin.id);
  };
  Rewards rewards;
  rewards.collectionsConfigSequence = {Green, Red, Blue};
  rewards.Init();
  EXPECT_EQ(rewards.CurrentRewardItem(), (Reward{Green, 1}));
  Wardrobe::Unlock(Green, 1);
  // With false the colour stays while it has skins left; with true the turn passes on. Red is
  // fully owned by then, so the turn after Green goes to Blue.
  rewards.UpdateCurrentRewardItem(false);
  EXPECT_EQ(rewards.CurrentRewardItem(), (Reward{Green, 2}));
  ownAll(Red);
  rewards.UpdateCurrentRewardItem(true);
  EXPECT_EQ(rewards.CurrentRewardItem(), (Reward{Blue, 1}));

  Rewards later;  // with a shorter list
  later.collectionsConfigSequence = {Blue};
  later.Init();
  EXPECT_EQ(later.CurrentRewardItem(), (Reward{Blue, 1}));
  ownAll(Blue);
  // Blue has just run out, so even false can't stay there and the search comes round to Green,
  // where skin 2 is still free.
  rewards.UpdateCurrentRewardItem(false);
  EXPECT_EQ(rewards.CurrentRewardItem(), (Reward{Green, 2})) << "the first one still has some";
  ownAll(Green);
  // Three turns, one for each colour in the list, must not bring back an owned skin. Init must not
  // either.
  for (int i = 0; i < 3; ++i) rewards.UpdateCurrentRewardItem(true);
  EXPECT_EQ(rewards.CurrentRewardItem(), Reward());
  rewards.Init();
  EXPECT_EQ(rewards.CurrentRewardItem(), Reward());
}

}  // namespace Vadirivu::Older
