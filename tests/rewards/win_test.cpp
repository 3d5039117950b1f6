/*
 * Plays the loops that follow a won level: screens that pay gems or offer a film, the bar that
 * leads to a skin, and the offers of skins. WinLevel books the level's gems; then a test starts a
 * loop by its id, waits for the screen, clicks a button and compares the purse with the sum shown
 * to the player. A Kill in between shows that payments and offers outlast a restart. The sums of a
 * bill and the way of a bar are also checked as plain calculations, with no screen.
 */
#include "rewards/win/win.h"

#include "fixture.h"
#include "services/progress/wardrobe.h"
#include "services/progress/won_level.h"
#include "services/saving/saver_keys.h"
#include "toolkit/date_time.h"

namespace Vadirivu::VodavaVozazu::Test {

using Sprocklet::UI::LevelComplete;
using Tornquil::Shop::CollectionType;

// A loop given as a string is the child of that name, while SkinOpened and RareSkin are written
// out in place.
struct Win : Screens {
  Win()
      : Screens(
            R"({ "template": "rewards/win/level-complete.json" }, { "template": "rewards/win/skin-opened.json" },)",
            R"({
          "components": { "Mode": { "loops": {
            "SkinBar": "SkinBar", "Wheel": "Wheel", "Offer": "Offer",
            "Times": "Times", "Roulette": "Roulette", "HammersOffer": "HammersOffer",
            "SkinOpened": { "Win.SkinOpened": {} },
            "RareSkin": { "Win.RareSkin": { "AB": { "value": -1 }, "period": 10, "skins": [4, 5] } }
          } } },
          "children": [
            { "template": "rewards/win/skin-bar.json", "name": "SkinBar" }, { "template": "rewards/win/wheel.json", "name": "Wheel" },
            { "template": "rewards/win/offer.json", "name": "Offer" }, { "template": "rewards/win/times.json", "name": "Times" },
            { "template": "rewards/win/roulette.json", "name": "Roulette" },
            { "template": "rewards/win/hammers-offer.json", "name": "HammersOffer" }
          ]
        })") {}

  static auto& Levels() {
    using namespace Tornquil::RemoteConfig;
    return RemoteConfig::GetConfig<LevelConfig>();
  }
  /// As the last band lets go.
  void WinLevel(int level) {
    // Pay is not told the level, so both numbers are set before it.
    info->LastUnlockedLevelNumber.Set(level);
    info->CurrentLevelNumber.Set(level);
    WonLevel::Pay(Levels().GemsPerLevel, "", true);
  }
  /// How many levels have one place.
  static void SharePlaces(std::vector<int> levels) {
    using namespace Tornquil::RemoteConfig;
    RemoteConfig::GetConfig<LevelSettingsConfig>().SettingsIntervals = std::move(levels);
  }
  static int Gems() { return Purse::Get(Currency::Gems); }
  static int Shown() { return Purse::Shown(Currency::Gems); }
  static constexpr const char *film = "LevelComplete/RewardedButton", *skip = "LevelComplete/SkipButton",
                              *get = "LevelComplete/GetButton";
};

TEST_F(Win, PaysOnceHoweverItEnds) {
  // The level goes up for each win, because a loop ends at once for a level it has already dealt
  // with. gems follows what the purse must hold; skins counts unlocked skins, as a film may bring
  // one in place of gems.
  int level = 2, gems = 0, skins = 0;
  CancellationSource until;
  Wardrobe::SkinUnlocked.Subscribe(until.Token(), [&](auto, int) { ++skins; });
  for (auto* kind : {"SkinBar", "Wheel", "Offer", "Times", "Roulette", "HammersOffer"}) {
    SCOPED_TRACE(kind);
    // Declined.
    WinLevel(++level);
    EXPECT_EQ(Gems(), gems += 10);
    auto run = Loop(kind).AsyncRun();
    Wait(4);
    EXPECT_EQ(Shown(), gems - 10) << "they wait to fly";
    Click(skip);
    Wait(2.5f);
    EXPECT_TRUE(run.IsDone());
    EXPECT_EQ(Shown(), gems);
    EXPECT_TRUE(Loop(kind).AsyncRun().IsDone()) << "the same level again";

    // Killed before the choice, then taken.
    WinLevel(++level);
    run = Loop(kind).AsyncRun();
    Wait(2);
    Kill();
    WinLevel(level);
    // The level was won twice, before and after the restart, but has paid its ten gems once.
    EXPECT_EQ(Gems(), gems += 10);
    run = Loop(kind).AsyncRun();
    Wait(4);
    Click(film);
    // The film only makes the wheel turn; the prize is paid with the get button. The restart falls
    // between the two, and the prize must still be there to take.
    if (std::string(kind) == "Wheel") {
      Wait(1);
      Kill();
      WinLevel(level);
      run = Loop(kind).AsyncRun();
      Wait(2);
      EXPECT_EQ(Gems(), gems) << "it is his when he takes it";
      Click(get);
    }
    EXPECT_GT(Gems() + skins, gems);
    gems = Gems();
    // After the choice, one more restart and win must add nothing, and the loop has nothing left
    // to show.
    Kill();
    WinLevel(level);
    EXPECT_EQ(Gems(), gems);
    EXPECT_TRUE(Loop(kind).AsyncRun().IsDone());
    EXPECT_EQ(Shown(), gems);
  }
}

/// Ten gems for each of its times, also where a level has booked more.
TEST_F(Win, TheRoulettePaysWhatItStopsAt) {
  int gems = 0;
  // Even levels book 20 gems and open the roulette's own screen, odd ones book 10 and open the
  // bar. The sum is counted from before the win: with 20 booked and a stop at 3 the purse grows by
  // 30 in all, not by 50.
  for (int level = 2; level < 10; ++level) {
    bool isOwn = level % 2 == 0;
    Levels().GemsPerLevel = isOwn ? 20 : 10;
    WinLevel(level);
    // Stays 1 if no stop is raised, and ten gems are expected then.
    int stopped = 1;
    CancellationSource until;
    UIMain::Get().GetWindow<LevelComplete>().Roulette->OnRouletteStop.Subscribe(
        until.Token(), [&](int times) { stopped = times; });
    auto run = Loop(isOwn ? "Roulette" : "SkinBar").AsyncRun();
    // The wait grows from 3.6 seconds at level 2 to 5.7 at level 9, so the clicks catch the
    // roulette at different moments.
    Wait(3 + 0.3f * level);
    Click(level < 8 ? film : skip);
    // Read before the long wait: the purse has to be right with the click, the shown sum only
    // after the flight.
    int paid = Gems() - gems;
    Wait(7);
    EXPECT_TRUE(run.IsDone());
    EXPECT_EQ(paid, stopped * 10) << level;
    EXPECT_EQ(Shown(), gems += paid);
  }
  // The configuration is shared and outlives this test.
  Levels().GemsPerLevel = 10;
}

/// A level has paid ten gems before: either they are still to be seen, or the player has them for good.
TEST_F(Win, SomeScreensPayOnTopOfTheLevel) {
  auto& type = Levels().EndLevelGemsCollectionType;
  struct Case {
    const char *kind, *button;
    int type, gems;
  };
  // Taken before each win, so the level's own ten are part of every expected sum.
  int level = 2, before = 0;
  // With type 0 the hammers' offer pays on top of the level: 10 + 10 = 20 declined and 10 + 30 =
  // 40 with a film. With type 1 the level's ten are part of what the screen shows, which leaves 10
  // and 30.
  for (auto& [kind, button, seen, gems] :
       {Case{"Offer", skip, 1, 10}, Case{"Offer", film, 1, 30}, Case{"Offer", skip, 0, 10},
        Case{"Offer", film, 0, 30}, Case{"HammersOffer", skip, 1, 10}, Case{"HammersOffer", film, 1, 30},
        Case{"HammersOffer", skip, 0, 20}, Case{"HammersOffer", film, 0, 40},
        Case{"Roulette", skip, 0, 10}}) {
    type = seen;
    WinLevel(++level);
    auto run = Loop(kind).AsyncRun();
    Wait(4);
    Click(button);
    Wait(3);
    EXPECT_TRUE(run.IsDone());
    EXPECT_EQ(Gems() - before, gems) << kind << ", " << button << ", " << seen;
    before = Gems();
  }
}

/// Of a level that has paid 20 gems; a film makes three times as many of what the screen shows.
TEST(Bill, LeavesWhatTheLevelHasNotPaid) {
  struct Kind {
    const char* name;
    bool isBesideLevel, isOwnSum;
    int shown, seenDeclined, seenBoosted, unseenDeclined, unseenBoosted;
  };
  // What the level has booked is taken off the shown sum: 20 * 3 - 20 = 40. Beside a level that
  // was already seen nothing is taken off, which gives 60, but a declined sum of its own gives 0
  // there. The rest may be negative: 10 - 20 = -10 brings the 20 booked gems down to the ten on
  // the screen.
  for (auto& kind : {Kind{"the level's", false, false, 20, 0, 40, 0, 40},
                     Kind{"beside the level", true, false, 20, 20, 60, 0, 40},
                     Kind{"ten of its own", true, true, 10, 0, 30, -10, 10}}) {
    auto rest = [&](bool isLevelSeen, bool isBoosted) {
      return ::Vadirivu::Win::Rest(
          {kind.shown * (isBoosted ? 3 : 1), 20, isLevelSeen, kind.isBesideLevel, kind.isOwnSum, isBoosted});
    };
    EXPECT_EQ(rest(true, false), kind.seenDeclined) << kind.name;
    EXPECT_EQ(rest(true, true), kind.seenBoosted) << kind.name;
    EXPECT_EQ(rest(false, false), kind.unseenDeclined) << kind.name;
    EXPECT_EQ(rest(false, true), kind.unseenBoosted) << kind.name;
  }
  // Plain subtraction would give 0 - 20 = -20, and the skin would cost the player the gems of the
  // level.
  EXPECT_EQ(::Vadirivu::Win::Rest({.shown = 0, .booked = 20, .isBoosted = true}), 0)
      << "a skin in their place";
}

TEST_F(Win, BarsLeadFromLevelToLevel) {
  using ::Vadirivu::Win::Bar::FindWay, ::Vadirivu::Win::Bar::Way;
  SharePlaces({10, 20});
  auto way = [](float from, float to, float of) { return Way{from / of, to / of}; };
  // Step i of a place leads from i - 1 to i + 1, and never starts below 0. The first place counts
  // level 0 as well, so its ten levels make 11 steps. Level 15 is step 15 - 11 = 4 of the second
  // place and leads from 3/20 to 5/20.
  EXPECT_EQ(FindWay(0), way(0, 1, 11));
  EXPECT_EQ(FindWay(1), way(0, 2, 11));
  EXPECT_EQ(FindWay(5), way(4, 6, 11));
  EXPECT_EQ(FindWay(10), way(9, 11, 11));
  EXPECT_EQ(FindWay(11), way(0, 1, 20));
  EXPECT_EQ(FindWay(15), way(3, 5, 20));
}

TEST_F(Win, AFullBarOffersItsSkinOnce) {
  auto play = [&](int level) {
    WinLevel(level);
    auto run = Loop("SkinBar").AsyncRun();
    Wait(4);
    Click(skip);
    Wait(2.5f);
    EXPECT_TRUE(run.IsDone());
  };
  // The bar is full at level 9, at 9 + 7 = 16 and, as the last number goes on, at 16 + 7 = 23.
  SharePlaces({9, 7});
  play(8);
  EXPECT_TRUE(Loop("SkinOpened").AsyncRun().IsDone()) << "not yet";
  play(9);
  auto run = Loop("SkinOpened").AsyncRun();
  Wait(2);
  films.areThereAny = false;  // the connection breaks
  Click("CompleteSkinOpen/LoseItButton");
  EXPECT_TRUE(run.IsDone());
  EXPECT_TRUE(Loop("SkinOpened").AsyncRun().IsDone()) << "it waits for a film";
  play(10);
  // The skin from level 9 is still open at level 10. It is offered as soon as there are films
  // again, and once more after a restart in the middle of the offer.
  films.areThereAny = true;
  run = Loop("SkinOpened").AsyncRun();
  Wait(2);
  Kill();
  run = Loop("SkinOpened").AsyncRun();
  Wait(2);
  Click("CompleteSkinOpen/GetItButton");
  EXPECT_TRUE(run.IsDone());
  EXPECT_TRUE(Wardrobe::Has(CollectionType::Yellow, 1));
  EXPECT_TRUE(Loop("SkinOpened").AsyncRun().IsDone());

  // The next one is bought before it is lost.
  play(16);
  run = Loop("SkinOpened").AsyncRun();
  Wait(2);
  // Green 2 is the skin on the open screen. Declining it now must not take away what the player
  // has got meanwhile.
  Wardrobe::Unlock(CollectionType::Green, 2);
  Click("CompleteSkinOpen/LoseItButton");
  EXPECT_TRUE(run.IsDone());
  EXPECT_TRUE(Wardrobe::Has(CollectionType::Green, 2));
  play(17);
  // The win after a full bar starts the next skin, and that is Blue 3, not Red 4.
  EXPECT_FALSE(Wardrobe::WasInFiller(CollectionType::Red, 4));
  EXPECT_TRUE(Wardrobe::WasInFiller(CollectionType::Blue, 3));

  // And one before it is offered.
  play(23);
  Wardrobe::Unlock(CollectionType::Blue, 3);
  EXPECT_TRUE(Loop("SkinOpened").AsyncRun().IsDone()) << "he has it";
}

TEST_F(Win, ARareSkinIsOfferedAgainAndNeverTakenAway) {
  // Answers one offer and checks that the loop does not make another one right away.
  auto offer = [&](const char* button) {
    auto run = Loop("RareSkin").AsyncRun();
    Wait(2);
    Click(button);
    EXPECT_TRUE(run.IsDone());
    EXPECT_TRUE(Loop("RareSkin").AsyncRun().IsDone());
  };
  // The period is 10, so level 9 brings no offer and level 10 does.
  WinLevel(9);
  EXPECT_TRUE(Loop("RareSkin").AsyncRun().IsDone());
  // Blue 4 is owned beforehand, so Red 4 is the one on offer, and declining it must leave Blue 4
  // alone.
  Wardrobe::Unlock(CollectionType::Blue, 4);
  WinLevel(10);
  offer("CompleteSkinOpen/LoseItButton");
  EXPECT_EQ(Wardrobe::Get(CollectionType::Red, 4), Tornquil::Shop::ShopItemState::ReadyToUnlock);
  EXPECT_TRUE(Wardrobe::Has(CollectionType::Blue, 4));
  // After this the loop may offer again, although no other level has been won.
  WonLevel::End();
  offer("CompleteSkinOpen/GetItButton");
  EXPECT_TRUE(Wardrobe::Has(CollectionType::Red, 4));
}

TEST_F(Win, ManyRefusalsBringABetterOfferForAWhile) {
  double now = 1e9;
  DateTime::Clock = [&] { return now; };
  auto play = [&](int level, const char* button) {
    WinLevel(level);
    // Read after the level has paid: a refusal then gives 0, and a film that makes 50 out of 10
    // gives 40.
    int before = Gems();
    auto run = Loop("Offer").AsyncRun();
    Wait(4);
    Click(button);
    Wait(6);
    EXPECT_TRUE(run.IsDone());
    return Gems() - before;
  };
  for (int level = 1; level <= 3; ++level) EXPECT_EQ(play(level, skip), 0);
  EXPECT_EQ(play(4, film), 40) << "50 in place of 10";
  // Refusals bring the better offer again, but by level 9 the clock has passed its end, and the
  // film makes only 30 out of 10.
  for (int level = 5; level <= 8; ++level) play(level, skip);
  now += 4000;
  EXPECT_EQ(play(9, film), 20) << "30 in place of 10";

  for (int level = 10; level <= 12; ++level) play(level, skip);
  CancellationSource until;
  // The clock jumps after the click and before the payment, so the sum must already be settled
  // when the film starts.
  OmbKitWrapper::OnBeforeAd.Subscribe(until.Token(), [&] { now += 4000; });
  EXPECT_EQ(play(13, film), 40) << "as the button said, though its time has ended behind the film";
  // The clock refers to the local now and must not be kept beyond this test.
  DateTime::Clock = {};
}

TEST_F(Win, HammersComeWithTheNextWin) {
  // Hammers left over from earlier are paid by the loop of the next win. After the restart neither
  // the same win nor its loop may pay these 12 again.
  saver->Serialize(12, SaverKeys::IdlerRewardScreenHammers);
  WinLevel(15);
  auto run = Loop("Offer").AsyncRun();
  Wait(4);
  Click(skip);
  EXPECT_EQ(Purse::Get(Currency::Hammers), 12);
  Kill();
  WinLevel(15);
  EXPECT_TRUE(Loop("Offer").AsyncRun().IsDone());
  EXPECT_EQ(Purse::Get(Currency::Hammers), 12);
}

}  // namespace Vadirivu::VodavaVozazu::Test
