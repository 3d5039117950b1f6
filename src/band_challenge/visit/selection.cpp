#include "band_challenge/visit/request.h"
#include "band_challenge/visit/visit.h"
#include "puzzle/level/game.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"

// No thing is on the stage: the player scrolls through all of them and takes one.

namespace Vadirivu::RubberChallenge::Visit {

using ToolKit::EventKey;

Task<> VisitBase::SelectItem(CancellationToken token) {
  auto& selector = *Stage().itemSelector;
  if (selector.Items().empty())
    for (int i = 0; i < static_cast<int>(Progress().items.size()); ++i)
      selector.AddItem(Challenge().CreateItem(i));
  selector.Activate();
  selector.home = static_cast<float>(
      std::clamp(Progress().CrushedItemsCount, 0, static_cast<int>(selector.Items().size()) - 1));
  selector.SetPositionImmediatly(selector.home);
  Stage().stack->HideImmediately();
  auto look = Stage().Look(Gameplay::View::Item, token);
  TrackStep("RubberChallengeScrollLoaded", 1);
  OmbKitWrapper::TrackEvent(EventKey{ID("RubberChallengeScrollLoaded")});
  co_await std::move(look);
  ShowTitle(token).Forget();

  CancellationSource scroll(token);
  scroll.Token().OnCancel([stage = Ref(Stage()), selector = Ref(selector)] {
    stage->Input().SetUse(InputManager::Use::Nothing);
    selector->Deactivate();
  });
  Stage().Input().SetUse(InputManager::Use::Scroll);
  phase = "scroll";
  HintWhenIdle(4, 5, scroll.Token()).Forget();
  co_await Scroll(scroll.Token());

  Progress().StartItem(selector.CurrentItemID());
  Saver().Serialize(0, SaverKeys::RubberChallengeRewardedOfferCount);
  Saver().Serialize(0, SaverKeys::RubberChallengeGemsOfferCount);
  Progress().Save();
}

Task<> VisitBase::Scroll(CancellationToken token) {
  auto& shown = *Challenge().scrollScreen;
  auto& selector = *Stage().itemSelector;
  shown.AdsBtn->Offer(ToolKit::RewardedKey{ID("Rubbers")}, token);
  ShowInLoop(shown);
  ShowInLoop(*shown.Arrows);
  shown.Needs->SetupShowMax(false).SetupMax(-1).SetupStartImmediately(Progress().NextCapacity());
  ShowInLoop(*shown.Needs);
  shown.Arrows->SetupIdleAnim();
  token.OnCancel([&shown] {
    shown.Arrows->StopIdleAnim();
    HideAll(shown, *shown.Needs, *shown.Pays, *shown.Arrows, *shown.ItemComplete, *shown.InactiveBtn,
            *shown.GetBtn, *shown.AdsBtn);
  });
  RefreshScrollButtons(token).Forget();

  auto track = [&selector](const char* event) {
    TrackStep("RubberChallengeGetItem", 1);
    OmbKitWrapper::TrackEvent(EventKey{ID(event)}, selector.CurrentItemID());
  };
  for (;;) {
    switch (co_await UIHelper::AsyncWaitForClick(token, *shown.GetBtn, *shown.AdsBtn, *shown.InactiveBtn,
                                                 shown.Arrows->Left(), shown.Arrows->Right())) {
      case 0:
        track("RubberChallengeBuy");
        Sound::PlaySound(SoundType::RedadeGetClick);
        co_return;
      case 1: {
        track("RubberChallengeReplay");
        bool isEarned = co_await shown.AdsBtn->AsyncWatch(token);
        Sound::PlaySound(SoundType::RedadeGetClick);
        if (isEarned) co_return;
        break;
      }
      case 2:
        Sound::PlaySound(SoundType::RedadeGetClick);
        selector.SetPosition(static_cast<float>(Progress().CrushedItemsCount));
        break;
      case 3:
        Sound::PlaySound(SoundType::ClickPrevItemRubberChallenge);
        selector.PreviousItem();
        break;
      default:
        Sound::PlaySound(SoundType::ClickNextItemRubberChallenge);
        selector.NextItem();
    }
  }
}

/// The next new thing is free. Those that have burst cost a film, unless there are no others.
Task<> VisitBase::RefreshScrollButtons(CancellationToken token) {
  auto& shown = *Challenge().scrollScreen;
  auto& selector = *Stage().itemSelector;
  for (;;) {
    int current = selector.CurrentItemID(), crushed = Progress().CrushedItemsCount;
    bool allFree = crushed >= static_cast<int>(selector.Items().size()) - 1;
    bool isReplay = current < crushed && !allFree;
    SetShowInLoop(*shown.InactiveBtn, current > crushed);
    SetShowInLoop(*shown.GetBtn, current == crushed || (allFree && current < crushed));
    SetShowInLoop(*shown.AdsBtn, isReplay);
    SetShowInLoop(*shown.ItemComplete, isReplay);
    int hammers = HammersFor(current);
    SetShowInLoop(*shown.Pays, hammers > 0);
    shown.Pays->SetupPrefix("+", false).SetupShowMax(false).SetupMax(-1).SetupStartImmediately(hammers);
    co_await WaitUntil([&] { return selector.CurrentItemID() != current; }, token);
  }
}

}  // namespace Vadirivu::RubberChallenge::Visit
