#include "puzzle/challenges/challenges.h"
#include "services/progress/purse.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/screen_loop.h"

namespace Vadirivu::VodavaVozazu::Challenges {

/// A pointer runs over multipliers; a film stops it, and the player gets so many times the reward.
class GiveReward final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChallengeComplete> {
  void OnInit() override {
    Screen().Roulette->OnRouletteStop.Subscribe(Token(), [this](int multiplier) {
      _gems = Reward * multiplier;
      Screen().MultButton->SetupSign(OmbKitWrapper::GetLocalizedString("get_times", multiplier));
      Screen().RewardGemCounter->UpdateV(_gems);
    });
  }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    auto& screen = Screen();
    auto until = ScreenToken();
    OmbKitWrapper::TrackEvent(shownEvent);
    Counters().GemCounter().CanPlayAttention = false;
    auto& info = *Puzzle().info;
    screen.SetChallenge((info.IsChallengeOpened() ? info.ChallengeID.Value() : info.ChallengeID.OldValue()) +
                        1);
    screen.RewardGemCounter->SetupStart(Reward);
    const auto& passes = *Config().RoulettePointerStopSlots;
    screen.Roulette->SetupSlotPassesBeforeStop(Random::Get().Int(passes.From, passes.To));
    screen.RewardedButton->SetupAdsType(AdsType::Rewarded).SetupAdsKey(placement);
    for (View* view : std::initializer_list<View*>{&Counters().GemCounter(), &screen, &*screen.Roulette,
                                                   &*screen.RewardedButton, &*screen.RewardGemCounter})
      ShowUntil(*view, until);
    screen.RewardedButton->StartBlinkIfAdsReady().StartCheckAds();
    _skip.Restart();
    DelayedShowInLoop(*screen.SkipButton, Config().WinScreenChallengeMaybeLaterDelay, _skip.Token());
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    auto& screen = Screen();
    auto token = ScreenToken();
    _gems = 0;
    for (bool isEarned = false; !isEarned;) {
      screen.Roulette->Roll();
      if (co_await UIHelper::AsyncWaitForClick(token, *screen.RewardedButton, *screen.SkipButton) == 1) {
        OmbKitWrapper::TrackEvent(skipEvent);
        co_return LoopResult::Success;
      }
      OmbKitWrapper::TrackEvent(stopEvent);
      isEarned = co_await OmbKitWrapper::AsyncShowRewarded(placement, t);
    }
    _skip.Cancel();
    screen.Roulette->StopRoll();
    screen.RewardedButton->Hide();
    screen.SkipButton->Hide();
    co_await WaitUntil([this] { return _gems > 0; }, t);
    screen.MultButton->Show();
    co_await screen.MultButton->AsyncWaitForClick(token);
    OmbKitWrapper::TrackEvent(takeEvent);
    screen.MultButton->Hide();

    Purse::Book(Currency::Gems, _gems, income);
    Saver().Clear<int>(SaverKeys::CollectedGems);
    Complete();
    Helpers::RewardsHelper::GemsHelper flight(*screen.GemsTransporter, "");
    co_await flight.AsyncAnimateGemsAddition(_gems, 50, 0.05f, token);
    co_return LoopResult::Success;
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    _skip.Cancel();
    Counters().GemCounter().CanPlayAttention = true;
    Screen().RewardedButton->StopCheckAds().StopBlinkIfAdsReady().StopBlink();
    Screen().MultButton->Hide();
    Screen().SkipButton->Hide();
  }

  ToolKit::RewardedKey placement;
  ToolKit::EventKey shownEvent, stopEvent, takeEvent, skipEvent;
  ToolKit::SoftCurrencyKey income;
  FIELDS(placement, shownEvent, stopEvent, takeEvent, skipEvent, income)

  int _gems = 0;  // once the pointer rests
  CancellationSource _skip{Token()};
};
static const NamedComponent<GiveReward> giveReward("Challenges.Reward");

}  // namespace Vadirivu::VodavaVozazu::Challenges
