/*
 * Watches simulated ads through the calls of the wrapper and checks what the caller gets for it.
 * The tasks run on by themselves and leave their outcome in the fixture, while the test lets time
 * pass and taps the buttons of the ad. Two tests also follow the messages, which have a lower and
 * an upper place.
 */
#include "services/publisher/simulated_ad.h"

#include "fixture.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/buttons.h"

namespace Vadirivu::SimulatedAdTest {

struct SimulatedAdTest : UiTest {
  SimulatedAdTest() { Template<UIMain>("ui/root.json").Clone(scene->Root()).Init(); }
  Task<> Watch() { result = co_await OmbKitWrapper::AsyncShowRewarded("ad_rewarded_hint", untilEnd.Token()); }
  Task<> WatchInPassing() {
    co_await OmbKitWrapper::AsyncShowInterstitial("ad_interstitial_idler", untilEnd.Token());
    ++shown;
  }
  // Empty until a rewarded ad has ended, so no answer yet differs from a refusal.
  std::optional<bool> result;
  int shown = 0;
};

TEST_F(SimulatedAdTest, PaysWhoWatchesItToTheEnd) {
  auto& reward = At<ButtonView>("UI/SimulatedAd/AdRewardButton");
  Watch().Forget();
  Pass(1);
  EXPECT_FALSE(reward.IsVisible());
  // The button was not there after 1 s; after 3.6 s it can be tapped.
  Pass(2.6f);
  Tap(reward.Object());
  EXPECT_EQ(result, true);
}

TEST_F(SimulatedAdTest, PaysNothingWhenItIsClosedEarly) {
  Watch().Forget();
  Pass(1);
  Tap(At<ButtonView>("UI/SimulatedAd/AdCloseButton").Object());
  EXPECT_EQ(result, false);
  EXPECT_FALSE(At<ScreenView>("UI/SimulatedAd").IsVisible());

  // The player is told, and may not be told a third time at once.
  Pass(0.2f);
  auto& message = At<Engine::CanvasGroup>("UI/Messages/Lower");
  EXPECT_EQ(message.alpha, 1);
  EXPECT_TRUE(message.Object().IsActiveInTree()) << "or nobody sees it";
  EXPECT_EQ(At<Engine::CanvasGroup>("UI/Messages/Upper").alpha, 0);
  // Lower is still taken, so one of these goes to Upper, and the other finds no place.
  for (int i = 0; i < 2; ++i)
    OmbKitWrapper::ShowMessage(Tornquil::OmbKitWrapping::MessageType::RewardIsNotAvailable);
  Pass(0.2f);
  EXPECT_EQ(At<Engine::CanvasGroup>("UI/Messages/Upper").alpha, 1);
  Pass(3.2f);
  EXPECT_EQ(message.alpha, 0);
}

TEST_F(SimulatedAdTest, MessagesGiveWayToButtonsOnly) {
  static auto& data = Engine::ParseData(R"({
    "template": "ui/button.json", "components": { "Rectangle": { "anchor": "Bottom", "position": [0, 160] } }
  })",
                                        "test");
  auto& button = Template<SceneObject>(data).Clone(*scene->Root().Find("UI"));
  auto tell = [] {
    OmbKitWrapper::ShowMessage(Tornquil::OmbKitWrapping::MessageType::RewardError);
    Pass(0.2f);
  };
  tell();  // there is room below the button
  EXPECT_EQ(At<Engine::CanvasGroup>("UI/Messages/Lower").alpha, 1);
  // The first message must be gone, or the next would go to Upper because Lower is taken and not
  // because of the button.
  Pass(3.2f);
  button.Get<Engine::Rectangle>().SetAnchoredPosition({0, 100});
  tell();
  EXPECT_EQ(At<Engine::CanvasGroup>("UI/Messages/Lower").alpha, 0);
  EXPECT_EQ(At<Engine::CanvasGroup>("UI/Messages/Upper").alpha, 1);
}

TEST_F(SimulatedAdTest, WithoutARewardItIsShort) {
  auto& ad = At<ScreenView>("UI/SimulatedAd");
  WatchInPassing().Forget();
  Pass(1);
  EXPECT_TRUE(ad.IsVisible());
  EXPECT_EQ(shown, 0);
  // Closing this kind early completes the call as well. The second one below is left alone and
  // ends by itself within 3.2 s.
  Tap(At<ButtonView>("UI/SimulatedAd/AdCloseButton").Object());
  EXPECT_EQ(shown, 1);

  WatchInPassing().Forget();
  Pass(3.2f);
  EXPECT_EQ(shown, 2);
  EXPECT_FALSE(ad.IsVisible());
}

}  // namespace Vadirivu::SimulatedAdTest
