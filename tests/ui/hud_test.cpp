/*
 * Checks the elements around the board on a clone of the whole HUD: level counters, keys, menu
 * buttons, bars and the button for rewarded ads. Most tests fetch one part by its path, initialise
 * it, set a state and read back which children are active and what their labels say. Settings that
 * live outside the scene, such as the language or the publisher in use, are put back by the test
 * that changes them.
 */
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "fixture.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "services/sound/haptics.h"
#include "ui/hud/indicators.h"
#include "ui/hud/level_counters.h"
#include "ui/hud/menu_buttons.h"
#include "ui/hud/progress.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/settings_buttons.h"

namespace Vadirivu::HudTest {

/// The elements of the screen above the board, as it is drawn.
struct Hud : UiTest {
  SceneObject& hud = Clone(R"({ "template": "ui/hud/game-hud.json" })");
  template <class T>
  T& Part(const std::string& path) {
    // The parts lie below the node "Safe", so callers leave that piece of the path out.
    auto* object = hud.Find("Safe/" + path);
    EXPECT_TRUE(object) << path;
    return object->Get<T>();
  }
  static std::string TextOf(SceneObject& object, const char* path) {
    return object.Find(path)->Get<Engine::Label>().text;
  }
  // Lists the active ones in the order asked for, each followed by a space. Comparing the whole
  // string also proves that the others are off.
  static std::string ActiveOf(const std::vector<std::string>& names, SceneObject& object) {
    std::string active;
    for (auto& name : names)
      if (object.Find(name)->IsActive()) active += name + " ";
    return active;
  }
};

TEST_F(Hud, TheLevelsNumberSpeaksThePlayersLanguage) {
  OmbKit::Get().setLanguage(OmbKitLanguage::French);
  auto& level = Part<LevelCounterV1>("LevelCounter");
  level.Init();
  // The prefix is a key that gets translated, "LEVEL" to "NIVEAU", and the maximum of -1 lets 12
  // stand.
  level.SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("LEVEL").SetupValue(12);
  EXPECT_EQ(TextOf(level.Object(), "Counter/Text"), "NIVEAU 12");
  // The language outlives this test, and others expect English words.
  OmbKit::Get().setLanguage(OmbKitLanguage::English);
}

TEST_F(Hud, BoxesCountLevelsAndPartsOfThem) {
  auto& parts = Part<ComplexLevelCounter>("ComplexSubLevelsCounter");
  auto& levels = Part<LevelCounterV2>("LevelBoxes");
  // Writes each visible box as its number, with "+" before a complete one and "!" before the
  // active one. Children that are no boxes are skipped.
  auto seen = [](SceneObject& counter) {
    std::string text;
    for (auto& child : counter.Children())
      if (auto* box = child->TryGet<LevelBox>(); box && child->IsActive())
        text += (box->State() == BoxStateType::Complete ? "+"
                 : box->State() == BoxStateType::Active ? "!"
                                                        : "") +
                TextOf(*child, "Inactive/Text") + " ";
    return text;
  };
  levels.Init();
  levels.ShowImmediately();
  // Boxes come in pages of five: 5 is the last on the page from 1 to 5, while 6 turns to the page
  // from 6 to 10.
  for (auto& [level, expected] : std::map<int, std::string>{
           {1, "!1 2 3 4 5 "}, {5, "+1 +2 +3 +4 !5 "}, {6, "!6 7 8 9 10 "}, {7, "+6 !7 8 9 10 "}}) {
    levels.SetupValue(level);
    EXPECT_EQ(seen(levels.Object()), expected);
  }
  parts.Init();
  parts.ShowImmediately();
  parts.SetupMax(3);
  // Here the value counts finished parts, so 1 marks the second box as active; the level boxes
  // above take the number of the current level.
  parts.SetupValue(1);
  EXPECT_EQ(seen(parts.Object()), "+1 !2 3 ");
}

TEST_F(Hud, KeysComeAndGoFromTheFirst) {
  auto& keys = Part<Keys>("Keys");
  keys.Init();
  keys.ShowImmediately();
  // Waits for running fades first, then writes "k" for a key that is more than half opaque and "."
  // for the rest.
  auto seen = [&] {
    Pass(0.6f);
    std::string text;
    for (auto* key : keys.Object().All<ChestKey>()) text += key->Image().color.a > 0.5f ? "k" : ".";
    return text;
  };
  keys.SetupStart(1);
  EXPECT_EQ(seen(), "k..");
  keys.ShowLast(0.3f);
  EXPECT_EQ(seen(), "kk.");
  keys.HideLast();
  EXPECT_EQ(seen(), "k..");
  // The second call comes before the first key has faded in, so it must already count that key as
  // shown and go on to the third.
  keys.ShowLast(0.3f);
  keys.ShowLast(0.3f);
  EXPECT_EQ(seen(), "kkk");
  EXPECT_EQ(keys.ShowLast(1).Duration(), 0) << "he has all";
  // One more than there are keys; the extra call must change nothing.
  for (int i = 0; i < 4; ++i) keys.HideLast();
  EXPECT_EQ(seen(), "...");
}

TEST_F(Hud, ButtonsOfTheMenuTellWhyTheyAreShut) {
  auto& gift = Part<GiftButtonView>("Left/GiftButton");
  gift.Init();
  gift.ShowImmediately();
  const std::vector<std::string> looks{"InactiveLevel", "InactiveTime", "Active", "Lock", "Dot"};
  gift.SetupState(GiftButtonState::InactiveLevel);
  gift.SetLevel(12);
  Pass(0.3f);
  EXPECT_EQ(ActiveOf(looks, gift.Object()), "InactiveLevel Lock ");
  EXPECT_EQ(TextOf(gift.Object(), "InactiveLevel/Level"), "Level 12");
  EXPECT_FALSE(gift.IsInteractable());
  // The time is written even while the look that holds the timer is hidden.
  gift.SetTime(TimeSpan(3907));
  EXPECT_EQ(TextOf(gift.Object(), "InactiveTime/Timer"), "01:05:07");
  gift.SetupState(GiftButtonState::Active);
  EXPECT_EQ(ActiveOf(looks, gift.Object()), "Active Dot ");
  EXPECT_TRUE(gift.IsInteractable());

  auto& periods = Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::ChallengesConfig>()
                      .ChallengesUnlockPeriods;
  // The button names level 9, the lower of the two, although it does not come first.
  periods = std::vector<RemoteConfigExtensions::DisplayPeriod>{{.FromLevel = 20}, {.FromLevel = 9}};
  auto& challenge = Part<ExtendedButtonView>("Left/ChallengeButton");
  challenge.Init();
  challenge.SetInteractable(false);
  EXPECT_EQ(ActiveOf({"Active", "Inactive", "Lock"}, challenge.Object()), "Inactive Lock ");
  EXPECT_EQ(TextOf(challenge.Object(), "Inactive/Text"), "Level 9");
  challenge.SetInteractable(true);
  EXPECT_EQ(ActiveOf({"Active", "Inactive", "Lock"}, challenge.Object()), "Active ");
  // The list is held outside this test, so it is emptied again.
  periods = std::vector<RemoteConfigExtensions::DisplayPeriod>{};

  auto& race = Part<RaceButtonView>("Right/FivePlayersRaceEventButton");
  race.Init();
  race.ActivateTimer();
  race.SetRemainingTime(TimeSpan(2 * 3600 + 300));
  EXPECT_EQ(TextOf(race.Object(), "TimerText"), "2h 5m");
  EXPECT_EQ(ToRaceTime(TimeSpan(3598), true), "59m 58s");
  // With both flags false an hour is written in minutes and not as hours.
  EXPECT_EQ(ToRaceTime(std::chrono::hours(1), false, false), "60m");
  race.ActivateJoinText();
  EXPECT_EQ(ActiveOf({"TimerText", "JoinText", "FinishedText", "Dot"}, race.Object()), "JoinText Dot ");
}

TEST_F(Hud, BarsShowHowFarOneIs) {
  auto& bar = Part<GameSettingsBar>("GameSettings");
  bar.Init();
  bar.ShowImmediately();
  using enum LevelIconType;
  // Five levels leave the sixth stick hidden, and None leaves the second stick without an icon.
  // Progress 2 gives the first two sticks one picture and the third another.
  bar.SetupLevelsCount(5).SetupLevelIcons({Gem, None, Long}).SetupLevelProgress(2);
  EXPECT_EQ(ActiveOf({"Sticks/Stick1", "Sticks/Stick5", "Sticks/Stick6"}, bar.Object()),
            "Sticks/Stick1 Sticks/Stick5 ");
  EXPECT_EQ(ActiveOf({"Sticks/Stick1/Icon", "Sticks/Stick2/Icon", "Sticks/Stick3/Icon"}, bar.Object()),
            "Sticks/Stick1/Icon Sticks/Stick3/Icon ");
  EXPECT_EQ(bar.Rect->Width(), 112 + 5 * 44);
  auto picture = [&](const char* stick) { return bar.Object().Find(stick)->Get<Engine::Image>().sprite; };
  EXPECT_EQ(picture("Sticks/Stick1/Picture"), picture("Sticks/Stick2/Picture"));
  EXPECT_NE(picture("Sticks/Stick2/Picture"), picture("Sticks/Stick3/Picture"));

  auto& rank = Part<RankProgressBar>("RankProgress");
  rank.Init();
  rank.ShowImmediately();
  rank.SetProgressImmediate(0.2f);
  rank.SetProgress(0.6f);
  Pass(0.5f);
  auto halfway = rank.Fill();
  EXPECT_GT(halfway, 0.25f);
  rank.SetProgress(1);
  Pass(0.25f);
  // Exact equality is meant: the new call stops the old movement at once, and the bar rests for
  // the delay before it goes on to 1.
  EXPECT_EQ(rank.Fill(), halfway) << "it goes on from there, after its delay";
  Pass(0.6f);
  EXPECT_EQ(rank.Fill(), 1);
}

// A publisher whose ads the test switches on and off by hand, for the placement "hint" alone. It
// keeps the first value of each tracked event, so Track needs at least one.
struct Publisher final : OmbKit {
  bool hasAd = false;
  std::string sent;
  bool isRewardedAvailable(const std::string& placement) override { return hasAd && placement == "hint"; }
  void Track(const std::string& what, const std::vector<std::string>& values) override {
    sent += what + " " + values[0];
  }
};

TEST_F(Hud, AFilmIsWaitedFor) {
  Publisher publisher;
  // Hands over the address of a local object, so Use(nullptr) has to run before this test returns.
  OmbKit::Use(&publisher);
  auto& hint = Part<HintButton>("HintButton");
  auto& button = hint.AdsButton();
  hint.Init();
  hint.ShowImmediately();
  std::string told;
  button.OnAdsLoaded.Subscribe(untilEnd.Token(), [&] { told += "+"; });
  button.OnAdsUnloaded.Subscribe(untilEnd.Token(), [&] { told += "-"; });
  // Starting twice is deliberate: each start reports the present state, which makes the first two
  // "-" in the list below. The "+" and the last "-" are the changes that follow.
  button.SetupAdsKey("hint").StartCheckAds().StartCheckAds();
  hint.SetHintsCountImmediately(0);
  EXPECT_EQ(publisher.sent, "rewarded offer hint");
  Pass(1);
  EXPECT_EQ(ActiveOf({"Loading", "Normal"}, button.Object()), "Loading ");
  publisher.hasAd = true;
  Pass(0.3f);
  EXPECT_EQ(ActiveOf({"Loading", "Normal"}, button.Object()), "Normal ");
  publisher.hasAd = false;
  Pass(0.3f);
  button.StopCheckAds();
  // The check has been stopped, so this ad must not add another "+".
  publisher.hasAd = true;
  Pass(0.3f);
  EXPECT_EQ(told, "--+-") << "once for each start and change";

  int clicks = 0;
  button.OnClickEvent.Subscribe(untilEnd.Token(), [&] { ++clicks; });
  // Hiding and showing again restarts the time in which taps are ignored; it still runs after 0.4
  // seconds and is over by the tap that follows the loop.
  for (float seconds : {0.2f, 0.4f}) {
    button.HideImmediately();
    button.Show();
    Pass(seconds);
    Tap(button.Object());
    EXPECT_EQ(clicks, 0) << "a second tap on what was there before";
  }
  Pass(1.6f);
  Tap(button.Object());
  EXPECT_EQ(clicks, 1);
  // With hints in stock the ads button gives way to the badge with their number.
  hint.SetHintsCountImmediately(3);
  EXPECT_FALSE(button.IsVisible());
  EXPECT_EQ(TextOf(hint.Object(), "CountButton/Badge/Number"), "3");
  OmbKit::Use(nullptr);
}

TEST_F(UiTest, ASwitchKeepsItsStateForTheNextStart) {
  Engine::Preferences::Get().Open("");
  auto make = [&]() -> VibratoSettingsButton& {
    auto& button =
        Clone<VibratoSettingsButton>(R"({ "components": { "Rectangle": {}, "Image": { "takesTouches": true },
      "VibratoSettingsButton": { "settingIcon": ".", "onSprite": "ui/icons/vibration.svg", "offSprite": "ui/icons/off.svg" } } })");
    button.Init();
    return button;
  };
  auto& first = make();
  EXPECT_TRUE(first.IsActiveOption()) << "on by itself";
  Tap(first.Object());
  EXPECT_FALSE(Haptics::isOn);
  // Nothing of the first button remains, so the second must find its state where it was kept
  // outside.
  first.Object().Destroy();
  auto& second = make();
  EXPECT_FALSE(second.IsActiveOption());
  // Besides testing the way back, this leaves the shared Haptics::isOn switched on.
  Tap(second.Object());
  EXPECT_TRUE(Haptics::isOn);
}

}  // namespace Vadirivu::HudTest
