/*
 * Runs the screen that ends a challenge: the pointer rolls until the player watches a film or
 * skips. After a film the gems are booked and the challenge is completed first, and the show of it
 * follows. After a skip nothing is booked here and the challenge stays open, so End completes it
 * when this loop returns.
 */
#include "puzzle/challenges/challenges.h"
#include "services/progress/purse.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/screen_loop.h"

namespace Vadirivu::VodavaVozazu::Challenges {

/// A pointer runs over multipliers; a film stops it and multiplies the reward.
class GiveReward final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChallengeComplete> {
  void OnInit() override {
    // Comes later than StopRoll, when the pointer rests: a multiplier of 3 turns the counter from
    // 25 to 75.
    Screen().Roulette->OnRouletteStop.Subscribe(Token(), [this](int multiplier) {
      _hasStopped = true;
      Screen().MultButton->SetupSign(OmbKitWrapper::GetLocalizedString("get_times", multiplier));
      Screen().RewardGemCounter->UpdateV(Reward * multiplier);
    });
  }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    auto& screen = Screen();
    auto until = ScreenToken();
    OmbKitWrapper::TrackEvent(shownEvent);
    Counters().GemCounter().CanPlayAttention = false;
    auto& info = *Puzzle().info;
    // Once the challenge is closed, its id is found only in the old value. Ids start at 0, the
    // number shown at 1.
    screen.SetChallenge((info.IsChallengeOpened() ? info.ChallengeID.Value() : info.ChallengeID.OldValue()) +
                        1);
    screen.RewardGemCounter->SetupStart(Reward);
    const auto& passes = *Config().RoulettePointerStopSlots;
    // The maximum keeps the range valid if the settings are reversed: From 4 and To 2 give Int(4,
    // 5).
    screen.Roulette->SetupSlotPassesBeforeStop(
        Random::Get().Int(passes.From, std::max(passes.From, passes.To) + 1));
    ShowAllUntil(until, Counters().GemCounter(), screen, *screen.Roulette, *screen.RewardGemCounter);
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    auto& screen = Screen();
    auto token = ScreenToken();
    // The component outlives one showing, so a stop from an earlier run would end the wait below
    // at once.
    _hasStopped = false;
    screen.Roulette->Roll();
    screen.RewardedButton->OnWatching.Subscribe(
        token, [&screen](bool isWatching) { screen.Roulette->SetHeld(isWatching); });
    if (!co_await OfferFilm({placement, stopEvent, skipEvent, Config().WinScreenChallengeMaybeLaterDelay},
                            *screen.RewardedButton, *screen.SkipButton, token))
      co_return LoopResult::Success;
    // The multiplier is known here, while the pointer is still on its way to it.
    int gems = Reward * screen.Roulette->StopRoll();
    // Must come before Complete, which saves the reward and the completion together.
    Purse::Book(Currency::Gems, gems, income);
    Saver().Clear<int>(SaverKeys::CollectedGems);
    Complete();
    // Held through both waits and released just before the gems fly.
    std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, gems);

    co_await WaitUntil([this] { return _hasStopped; }, t);
    screen.MultButton->Show();
    co_await UIHelper::AsyncWaitForClick(token, *screen.MultButton);
    OmbKitWrapper::TrackEvent(takeEvent);
    screen.MultButton->Hide();
    unseen.reset();
    Helpers::RewardsHelper::GemsHelper flight(*screen.GemsTransporter, "");
    flight.AsyncAnimateGemsAddition(gems, 50, 0.05f, Counters().Token()).Forget();
    co_return LoopResult::Success;
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    // OnBeforeLoop has switched it off for the time of this screen.
    Counters().GemCounter().CanPlayAttention = true;
    Screen().MultButton->Hide();
  }

  ToolKit::RewardedKey placement;
  ToolKit::EventKey shownEvent, stopEvent, takeEvent, skipEvent;
  ToolKit::SoftCurrencyKey income;
  FIELDS(placement, shownEvent, stopEvent, takeEvent, skipEvent, income)

  bool _hasStopped = false;  // the pointer
};
static const NamedComponent<GiveReward> giveReward("Challenges.Reward");

}  // namespace Vadirivu::VodavaVozazu::Challenges
