/*
 * Plays ads and tracking events through the static OmbKitWrapper against a fake publisher that
 * keeps the close callback, so that a test decides when an ad ends. The fixture writes the
 * wrapper's signals and the outcome of each awaited ad into one string, which makes their order
 * comparable. After closing or cancelling, the tests run a frame before they look at what the
 * waiting code did. The last tests read the stored tracking switch and the keys and texts used
 * when nothing matches.
 */
#include "services/publisher/omb_kit_wrapper.h"

#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu {

namespace {

// Both availability questions share hasAd, and isShown is what showInterstitial returns. Track
// appends to sent, joining its arguments with bars: Track("event", {"x"}) would add "[event|x]".
struct Publisher final : OmbKit {
  bool hasAd = true, isShown = true;
  std::function<void(bool)> close;
  std::string sent;

  bool isRewardedAvailable(const std::string&) override { return hasAd; }
  void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { close = onClosed; }
  bool isInterstitialAvailable(const std::string&) override { return hasAd; }
  bool showInterstitial(const std::string&, std::function<void()> onClosed) override {
    // An interstitial reports no success, so the flag is dropped here and tests can end both kinds
    // of ad through close(bool).
    close = [onClosed](bool) { onClosed(); };
    return isShown;
  }
  std::string getLocalizedString(const std::string& key) override { return key == "hello" ? "Hallo" : key; }
  void Track(const std::string& what, const std::vector<std::string>& values) override {
    sent += "[" + what;
    for (auto& value : values) sent += "|" + value;
    sent += "]";
  }
};

struct OmbKitWrapperTest : testing::Test {
  OmbKitWrapperTest() {
    OmbKit::Use(&publisher);
    Engine::Preferences::Get().Open("");
    auto token = until.Token();
    // The signals are static while these lambdas hold this, so the subscriptions hang on the token
    // of until. That member is declared last and therefore destroyed first, before events.
    OmbKitWrapper::OnBeforeAd.Subscribe(token, [this] { events += "before "; });
    OmbKitWrapper::OnAfterAd.Subscribe(token, [this] { events += "after "; });
    OmbKitWrapper::RewardAdsShown.Subscribe(token, [this] { events += "reward "; });
    OmbKitWrapper::MessageRequested.Subscribe(token, [this](auto& text, auto&) { events += text + " "; });
  }
  ~OmbKitWrapperTest() override {
    OmbKit::Use(nullptr);
    // The switch is static as well: left off by one test, it would silence the tracking of those
    // that follow.
    OmbKitWrapper::SetActiveTracking(true);
  }
  // Adds its word only once the ad has been settled. After a cancellation neither word arrives, as
  // the interruption test expects.
  Task<> Watch(CancellationToken token = {}) {
    events += co_await OmbKitWrapper::AsyncShowRewarded("hint", token) ? "paid " : "unpaid ";
  }
  static void NextFrame() { Engine::FrameLoop::Get().RunFrame(); }

  Publisher publisher;
  std::string events;
  CancellationSource until;
};

}  // namespace

TEST_F(OmbKitWrapperTest, ARewardedAdPaysOnlyWhenItWasWatched) {
  for (auto [isSuccess, expected] :
       {std::pair(true, "before after reward paid "), {false, "before after error_no_rewarded unpaid "}}) {
    events.clear();
    Watch().Forget();
    NextFrame();
    EXPECT_EQ(events, "before ");
    publisher.close(isSuccess);
    NextFrame();
    EXPECT_EQ(events, expected);
  }
  events.clear();
  // Without an ad there is no "before" and no "after", and the refusal is complete without running
  // a frame.
  publisher.hasAd = false;
  Watch().Forget();
  EXPECT_EQ(events, "error_no_ads unpaid ");
}

TEST_F(OmbKitWrapperTest, WhatTheAdInterruptedAlwaysGoesOn) {
  CancellationSource player;
  Watch(player.Token()).Forget();
  // Cancelling the waiter must still raise "after", or whatever paused on "before" would stay
  // paused.
  player.Cancel();
  NextFrame();
  EXPECT_EQ(events, "before after ");
  publisher.close(true);  // afterwards: nobody waits
  NextFrame();
  EXPECT_EQ(events, "before after ");

  publisher.isShown = false;
  // A publisher who refuses to show will not call back, so the task has to be done at once and
  // "after" raised without a close.
  EXPECT_TRUE(OmbKitWrapper::AsyncShowInterstitial("level").IsDone());
  EXPECT_EQ(events, "before after before after ");
  publisher.isShown = true;
  auto ad = OmbKitWrapper::AsyncShowInterstitial("level");
  publisher.close(true);
  NextFrame();
  EXPECT_TRUE(ad.IsDone());
  EXPECT_EQ(events, "before after before after before after ");
}

TEST_F(OmbKitWrapperTest, LevelsOfChallengesAreCountedBehindTheMainOnes) {
  for (auto [level, challenge] : {std::pair(300, -1), {301, -1}, {1, 0}, {3, 2}})
    OmbKitWrapper::TrackStartLevel(level, challenge);
  // Level 3 of challenge 2 becomes 300 + 2 * 10 + 3 = 323. Four calls are expected to leave three
  // entries, with 301 appearing once.
  EXPECT_EQ(publisher.sent, "[level started|300][level started|301][level started|323]");
  publisher.sent.clear();
  OmbKitWrapper::TrackRestartLevel(450);
  OmbKitWrapper::TrackChallengeActions(1, 2, 3, 2, 1, "66");
  // The six numbers travel inside a single text value, so its blanks and commas are part of what
  // is compared.
  EXPECT_EQ(publisher.sent,
            "[event|level_restarted|450][event|successful_actions_on_challenge|challengeId : "
            "1,challengeNumber : 2, "
            "totalActionsCount : 3, successfulActionsCount : 2, failedActionsCount : 1, percentage : 66]");
  publisher.sent.clear();
  OmbKitWrapper::SetActiveTracking(false);
  OmbKitWrapper::TrackCompleteLevel(1, -1, 5);
  OmbKitWrapper::TrackEvent("quiet");
  EXPECT_EQ(publisher.sent, "");
}

TEST_F(OmbKitWrapperTest, TheTrackingSwitchIsStored) {
  OmbKitWrapper::Init();
  EXPECT_EQ(Engine::Preferences::Get().Int("System.BooleanTRACKING_STATE_KEY"), 1);
  // Written past the wrapper, so the second Init has to read the entry again instead of repeating
  // its default of 1.
  Engine::Preferences::Get().Set("System.BooleanTRACKING_STATE_KEY", 0);
  OmbKitWrapper::Init();
  EXPECT_FALSE(OmbKitWrapper::TrackingIsActive);
}

TEST_F(OmbKitWrapperTest, KeysAndTextsFallBack) {
  ToolKit::OmbKitSettings settings;
  EXPECT_EQ(settings.GetEventKey(ID("Won")), "event_unknown");
  settings.eventKeys.assign({{ID("Lost"), "lose"}, {ID("Won"), "win"}});
  EXPECT_EQ(settings.GetEventKey(ID("Won")), "event_win");
  // The id 7 is not in the list, so the first entry, "lose", stands in; "event_unknown" is left
  // for an empty list.
  EXPECT_EQ(settings.GetEventKey(7), "event_lose");
  EXPECT_EQ(settings.GetLevelKey(0), "Level 0");
  EXPECT_EQ(std::string(ToolKit::RewardedKey{ID("Hint")}), "ad_rewarded_hint");

  EXPECT_EQ(OmbKitWrapper::GetLocalizedString("hello"), "Hallo");
  EXPECT_EQ(OmbKitWrapper::GetLocalizedString("nobody knows"), "nobody knows");
}

}  // namespace Vadirivu
