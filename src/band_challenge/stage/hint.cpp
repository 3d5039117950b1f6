/*
 * Keeps an idle clock beside an endless loop: busy input sets the clock back and hides the hand at
 * once, and the loop brings the hand out when the clock has run past the delay. Cancelling the
 * token hides both the hand and the view shown with it.
 */
#include "band_challenge/stage/hint.h"

#include "engine/input/input.h"
#include "stage/camera/camera.h"

namespace Vadirivu::RubberChallenge {

Task<> ShowHowToStretch(Ref<Gameplay> stage, Ref<TutorialHands> hands, Ref<View> with, float delay,
                        CancellationToken token) {
  double idleSince = Engine::FrameLoop::Get().Now();
  CancellationSource watched(token);
  Engine::EachFrame(Phase::Update, watched.Token(), [&] {
    if (!Engine::Input::Get().IsAnyBusy()) return;
    idleSince = Engine::FrameLoop::Get().Now();
    with->Hide();
    hands->swipeHand->StopAnimate();
  });
  token.OnCancel([with, hands] {
    with->Hide();
    hands->swipeHand->StopAnimate();
    hands->Hide();
  });
  auto seen = [](const Transform& thing) {
    return Vector2(MainCamera().WorldToViewportPoint(thing.Position()));
  };
  auto from = [=] { return seen(stage->stack->Root()); };
  auto to = [=] { return seen(stage->GetItem().Root()); };
  for (;;) {
    // With a delay of 10, input last busy at second 42 brings the hand just after 52.
    co_await WaitUntil([&] { return Engine::FrameLoop::Get().Now() > idleSince + delay; }, token);
    hands->Show();
    with->Show();
    co_await hands->swipeHand->Animate(from, to, token);
  }
}

}  // namespace Vadirivu::RubberChallenge
