/*
 * Runs a visit in which bands go from the stack to the thing by touch. Come fills the stack from
 * the saved count, PlayPass opens the input until the thing is ready or the stack is empty, and
 * its outcome tells which. Refresh copies both counts from the stage into the progress, while
 * AfterOffer goes the other way and fills up the stack.
 */
#include "band_challenge/stage/hint.h"
#include "band_challenge/visit/request.h"
#include "band_challenge/visit/visit.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::RubberChallenge::Visit {

/// The player stretches his bands over the thing himself.
class ByHand final : public VisitBase {
  bool IsPlayable() const override { return VisitBase::IsPlayable() && Stage().stack->CanHold(); }

  Task<> Come(CancellationToken token) override {
    auto& stack = *Stage().stack;
    stack.HideImmediately();
    stack.Activate();
    stack.SetRubberCount(Progress().StackCount);
    stack.Show();
    co_await Stage().Look(Gameplay::View::Item, token);
  }

  void Begin() override { _isTaught = false; }
  Task<Outcome> PlayPass(CancellationToken pass) override {
    phase = "stretch";
    HintWhenIdle(4, 5, pass).Forget();
    // The hand belongs to the first pass after Begin and is bound to that pass's token; the passes
    // after it go without.
    if (!std::exchange(_isTaught, true)) {
      using namespace Tornquil::RemoteConfig;
      auto& config = RemoteConfig::GetConfig<RubberChallengeConfig>();
      constexpr float patience = 10;  // seconds, with whoever has done it before: he may have forgotten how
      float delay = Progress().ItemIndex == 0 ? config.RubberChallengeTutorialDisplayDelay : patience;
      ShowHowToStretch(Stage(), Challenge().hands, *Screen().Whoop, delay, pass).Forget();
    }
    if (!Thing().IsReadyToCrush()) Stage().Input().SetUse(InputManager::Use::Stretch);
    co_await WaitUntil([] { return Stage().FreeRubbersCount() == 0 || Thing().IsReadyToCrush(); }, pass);
    // This also drops a band still being drawn, so it must come before Refresh counts.
    Stage().Input().SetUse(InputManager::Use::Nothing);
    Refresh();
    // Readiness is asked again while waiting and once more for the outcome, so a change during the
    // wait is not missed.
    co_await WaitUntil([] { return Thing().IsReadyToCrush() ? Thing().IsReached() : !Thing().IsAnimated(); },
                       pass);
    co_return Thing().IsReadyToCrush() ? Outcome::Ready : Outcome::Out;
  }

  Task<> ShowItem(CancellationToken token) override {
    Stage().stack->Poof();
    co_await VisitBase::ShowItem(token);
    if (Stage().FreeRubbersCount() == 0)
      co_await Delay(1.5f, token);  // the offer would lie over the last word
  }
  /// It makes room for the offer.
  Task<> BeforeOffer(CancellationToken) override {
    if (MovesUp()) Thing().MoveUp();
    co_return;
  }
  void AfterOffer(bool isAccepted) override {
    if (!isAccepted) return;
    if (MovesUp()) Thing().MoveDown();
    // With 8 in the progress and 0 free on the stack, 8 are added; bands already there are not
    // added twice.
    Stage().stack->AddRubber(Progress().StackCount - Stage().FreeRubbersCount());
    Stage().stack->Poof();
  }
  static bool MovesUp() {
    using namespace Tornquil::RemoteConfig;
    return RemoteConfig::GetConfig<RubberChallengeConfig>().RubberChallengeItemMoveUp == 1;
  }

  bool ShowsCarried() const override { return CountsOnlyByHand(); }

  void Refresh() override {
    int on = Thing().RubbersCount(), carried = Stage().FreeRubbersCount();
    if (!Stage().HasItem() || Progress().ItemIndex < 0 ||
        (on == Progress().ItemAbsoluteProgress && carried == Progress().StackCount))
      return;
    // Both counts go into one save, so a band that moved from the stack to the thing is neither
    // lost nor doubled.
    Progress().ItemAbsoluteProgress = on;
    Progress().StackCount.Set(carried);
    Progress().Save();
  }

  bool _isTaught = false;  // in this visit
};

static const NamedComponent<ByHand> loop("BandChallenge.VisitByHand");

}  // namespace Vadirivu::RubberChallenge::Visit
