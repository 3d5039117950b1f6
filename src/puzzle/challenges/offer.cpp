/*
 * Shows the offer of the challenge in `ChallengeID` and turns one click into a saved answer.
 * OnBeforeLoop puts up either the film button or the free one, AsyncLoop waits for the click and
 * writes the progress, OnAfterLoop clears what was added to the screen.
 */
#include "puzzle/challenges/challenges.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/screen_loop.h"

namespace Vadirivu::VodavaVozazu::Challenges {

/// A challenge costs a film. The first one may be free when the game offers it.
class Offer final : public ScreenLoopProcessorBase<IOffer, ChallengeOffer> {
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    OmbKitWrapper::TrackEvent(shownEvent);
    int id = Puzzle().info->ChallengeID;
    auto& screen = Screen();
    auto until = ScreenToken();
    auto& film = *screen.StartAdsBtn;
    screen.ChallengePreview->Setup(id).SetupReward(Reward);
    ShowUntil(screen, until);
    ShowUntil(*screen.Rays, until);
    screen.Rays->EnableAttention(-1);
    ShowUntil(*screen.ChallengePreview, until);
    if (IsFree(id)) {
      ShowUntil(*screen.StartBtn, until);
    } else {
      film.Offer(placement, until);
      ShowUntil(film, until);
    }
    // The skip button is held back only while there is a way to accept. Neither free nor a film
    // ready: the delay is 0.
    bool canStart = IsFree(id) || film.IsAdsReady();
    DelayedShowInLoop(*screen.SkipBtn, canStart ? *Config().ChallengeScreenMaybeLaterDelay : 0, until);
  }

  static bool IsFree(int id) {
    using namespace Tornquil::RemoteConfig;
    // The preset passes ToOffer to Begin; a challenge in another state, such as Begin's default
    // Offered, costs a film even with id 0.
    return id == 0 && RemoteConfig::GetConfig<ChallengesConfig>().FirstChallengeIsFree() &&
           StateOf(id) == ChallengeState::ToOffer;
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    auto& info = *Puzzle().info;
    auto& screen = Screen();
    // The result is the position in this list: 0 film, 1 free start, 2 skip. Reordering the
    // buttons breaks the checks below.
    int clicked = co_await UIHelper::AsyncWaitForClick(ScreenToken(), *screen.StartAdsBtn, *screen.StartBtn,
                                                       *screen.SkipBtn);
    OmbKitWrapper::TrackEvent(clicked == 2 ? skipEvent : playEvent);
    // The film runs only after click 0, and one that yields false counts as a refusal, which
    // closes the challenge like a skip.
    bool isAccepted = clicked == 1 || (clicked == 0 && co_await screen.StartAdsBtn->AsyncWatch(t));
    isAccepted ? info.ChallengeNumber.Set(1) : info.ChallengeID.Set(-1);
    info.Save();
    co_return isAccepted ? LoopResult::Success : LoopResult::Failed;
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    Screen().Rays->DisableAttention();
    HideInLoop(*Screen().SkipBtn);
  }

  ToolKit::RewardedKey placement;
  ToolKit::EventKey shownEvent, playEvent, skipEvent;
  FIELDS(placement, shownEvent, playEvent, skipEvent)
};
static const NamedComponent<Offer> offer("Challenges.Offer");

}  // namespace Vadirivu::VodavaVozazu::Challenges
