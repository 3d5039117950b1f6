/*
 * Lets the player choose the next thing from a row that scrolls. SelectItem builds the part of the
 * row around the next new thing, brings the camera there and starts the tasks that run beside the
 * choice. A Selection then matches the buttons to the thing in the middle in each frame, while its
 * Take waits for a tap and answers with the thing those buttons belonged to. The tasks and the
 * buttons hang on cancellation sources, so they go when the choice is over. At the end the chosen
 * thing is started and saved.
 */
#include "band_challenge/visit/selection.h"

#include "band_challenge/stage/input.h"
#include "band_challenge/visit/request.h"
#include "band_challenge/visit/visit.h"
#include "puzzle/level/game.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"

// No thing is on the stage: the player scrolls through all of them and takes one.

namespace Vadirivu::RubberChallenge::Visit {

using ToolKit::EventKey;

/// Some in each frame, as all of them take longer than one.
Task<> VisitBase::FillRow(std::size_t count, CancellationToken token) {
  // The row's own size is the number of the next thing to make, and it is read anew after each
  // wait. So a later call goes on where an earlier one stopped.
  auto& selector = *Stage().itemSelector;
  while (selector.Items().size() < std::min(count, Progress().items.size())) {
    selector.AddItem(Challenge().CreateItem(static_cast<int>(selector.Items().size())));
    if (selector.Items().size() % 2 == 0) co_await NextFrame(token);
  }
}

Task<> VisitBase::SelectItem(CancellationToken token) {
  auto& selector = *Stage().itemSelector;
  // Home is the first thing that hasn't burst yet, or the last one when all have: with ten things,
  // 3 burst gives home 3, and 12 gives 9.
  int last = static_cast<int>(Progress().items.size()) - 1,
      home = std::clamp(Progress().CrushedItemsCount, 0, last);
  // The row up to three things beyond home has to stand before it is shown; the rest is added
  // later, while he scrolls.
  co_await FillRow(static_cast<std::size_t>(home) + 4, token);
  selector.Activate();
  selector.home = static_cast<float>(home);
  selector.SetPositionImmediatly(selector.home);
  Stage().stack->HideImmediately();
  // The camera sets off here and is awaited below, so the tracking doesn't hold it up.
  auto look = Stage().Look(Gameplay::View::Item, token);
  TrackStep("RubberChallengeScrollLoaded", 1);
  OmbKitWrapper::TrackEvent(EventKey{ID("RubberChallengeScrollLoaded")});
  co_await std::move(look);
  ShowTitle(token).Forget();

  CancellationSource open(token);
  FillRow(Progress().items.size(), open.Token()).Forget();  // what is far from the middle
  HintWhenIdle(4, 5, open.Token()).Forget();
  // Fetched once, so that the price on display and the goal handed to StartItem are the same.
  auto goal = Progress().NextGoal();
  ShowPrices(AsksForGoal() ? goal.GetAllRubbersCount() : Progress().NextCapacity(), open.Token()).Forget();
  auto& shown = *Challenge().scrollScreen;
  auto track = [&](ButtonView& button, const char* event) {
    // Counts the tap itself, whether or not the film is then watched to its end.
    button.OnClickEvent.Subscribe(open.Token(), [&selector, event] {
      TrackStep("RubberChallengeGetItem", 1);
      OmbKitWrapper::TrackEvent(EventKey{ID(event)}, selector.CurrentItemID());
    });
  };
  track(*shown.GetBtn, "RubberChallengeBuy");
  track(*shown.AdsBtn, "RubberChallengeReplay");
  {
    // The next new thing is free. Those that have burst cost a film, unless there are no others.
    using Offer = Selection::Offer;
    int crushed = Progress().CrushedItemsCount;
    // With 3 burst out of ten, things 0 to 2 cost a film, 3 is free and those from 4 on aren't to
    // be had yet. Once 9 have burst, nothing is beyond reach and all are free.
    bool areAllFree = crushed >= last;
    Selection selection(
        Stage(), shown, ToolKit::RewardedKey{ID("Rubbers")},
        [=](int item) {
          return item > crushed                  ? Offer::NotYet
                 : item == crushed || areAllFree ? Offer::Free
                                                 : Offer::ForFilm;
        },
        open.Token());
    Progress().StartItem(co_await selection.Take(open.Token()), goal);
  }
  // Offers start over with each new thing, so both counts go back to zero before the save.
  Saver().Serialize(0, SaverKeys::RubberChallengeRewardedOfferCount);
  Saver().Serialize(0, SaverKeys::RubberChallengeGemsOfferCount);
  Progress().Save();
}

/// Bands that the next thing takes, and hammers that the one in the middle pays.
Task<> VisitBase::ShowPrices(int needed, CancellationToken token) {
  auto& shown = *Challenge().scrollScreen;
  auto& selector = *Stage().itemSelector;
  // The loop below has no end of its own, so the hiding hangs on the token.
  token.OnCancel([&shown] { HideAll(*shown.Needs, *shown.Pays); });
  shown.Needs->SetupShowMax(false).SetupMax(-1).SetupStartImmediately(needed);
  ShowInLoop(*shown.Needs);
  for (;;) {
    int current = selector.CurrentItemID(), hammers = HammersFor(current);
    SetShowInLoop(*shown.Pays, hammers > 0);
    shown.Pays->SetupPrefix("+", false).SetupShowMax(false).SetupMax(-1).SetupStartImmediately(hammers);
    // What the thing pays is set again only when another one comes to the middle; the needed bands
    // stay the same throughout.
    co_await WaitUntil([&] { return selector.CurrentItemID() != current; }, token);
  }
}

Selection::Selection(Gameplay& stage, RubberChallengeScroll& shown, const std::string& film,
                     std::function<Offer(int item)> offerOf, const CancellationToken& token)
    : _stage(stage), _shown(shown), _offerOf(std::move(offerOf)), _open(token) {
  // Takes its own references instead of `this`, so it doesn't depend on the members while the
  // selection is being destroyed.
  _open.Token().OnCancel([stage = _stage, shown = _shown] {
    stage->Input().SetUse(InputManager::Use::Nothing);
    stage->itemSelector->Deactivate();
    shown->Arrows->StopIdleAnim();
    HideAll(*shown, *shown->Arrows, *shown->ItemComplete, *shown->InactiveBtn, *shown->GetBtn,
            *shown->AdsBtn);
  });
  stage.Input().SetUse(InputManager::Use::Scroll);
  // Scripts go by this. The clean-up above doesn't take it back: a later phase or the end of the
  // visit replaces it.
  phase = "scroll";
  shown.AdsBtn->Offer(film, _open.Token());
  ShowAll(shown, *shown.Arrows);
  shown.Arrows->SetupIdleAnim();
  ShowButtons(_open.Token()).Forget();
}

/// The tick lies on a thing once that is in the middle.
Task<> Selection::ShowButtons(CancellationToken token) {
  auto& selector = *_stage->itemSelector;
  // Acts only on a difference, as this is asked in every frame.
  auto set = [](View& view, bool isShown) {
    if (isShown != view.IsVisible()) SetShowInLoop(view, isShown);
  };
  for (;; co_await NextFrame(token)) {
    // Kept together with the buttons that are set from it, so that Take returns the thing they
    // were meant for.
    _item = selector.CurrentItemID();
    auto offer = _offerOf(_item);
    // At position 2.98 thing 3 counts as being in the middle, at 2.9 it doesn't yet.
    bool isThere = std::abs(selector.Position() - static_cast<float>(_item)) < 0.03f;
    set(*_shown->GetBtn, offer == Offer::Free);
    set(*_shown->AdsBtn, offer == Offer::ForFilm);
    set(*_shown->InactiveBtn, offer == Offer::NotYet);
    set(*_shown->ItemComplete, offer == Offer::ForFilm && isThere);
  }
}

Task<int> Selection::Take(CancellationToken token, Ref<ButtonView> other) {
  auto& selector = *_stage->itemSelector;
  if (!_shown) co_return selector.CurrentItemID();  // nothing to press
  // The numbers compared below are places in this list: 0 get, 1 film, 2 inactive, 3 left, 4
  // right. The other button has to stay last, as 5.
  std::vector<ToolKit::IAsyncClickable*> buttons{&*_shown->GetBtn, &*_shown->AdsBtn, &*_shown->InactiveBtn,
                                                 &_shown->Arrows->Left(), &_shown->Arrows->Right()};
  if (other) buttons.push_back(&*other);
  for (;;) {
    int clicked = co_await UIHelper::AsyncWaitForClick(token, buttons);
    int item = _item;  // however the row glides on
    if (clicked == 5) co_return -1;
    // The film is started for button 1 only. If it isn't watched, none of the cases below applies
    // and the loop waits for the next tap.
    bool isPaid = clicked != 1 || co_await _shown->AdsBtn->AsyncWatch(token);
    Sound::PlaySound(clicked < 3    ? SoundType::RedadeGetClick
                     : clicked == 3 ? SoundType::ClickPrevItemRubberChallenge
                                    : SoundType::ClickNextItemRubberChallenge);
    if (clicked < 2 && isPaid) co_return item;
    if (clicked == 2) selector.SetPosition(selector.home);  // back to what he can have
    if (clicked == 3) selector.PreviousItem();
    if (clicked == 4) selector.NextItem();
  }
}

}  // namespace Vadirivu::RubberChallenge::Visit
