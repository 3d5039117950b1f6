/*
 * Moves the hands that teach a gesture and keeps them over their targets. Each gesture is a
 * sequence in an owned tween: ClickHand and ZoomHand start theirs before they are shown and kill
 * it after they are hidden, while SwipeHand is started and stopped by calls. Places come as
 * functions that give viewport points; they are asked again in each frame and multiplied by the
 * canvas size. PointAt and Swipe last until their token is cancelled, and MakeWay fades the whole
 * window without stopping any of the tweens.
 */
#include "ui/widgets/tutorial_hands.h"

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/settings_buttons.h"

namespace Vadirivu {

using Engine::Ease, Engine::Sequence, ToolKit::AnchoredMoveTo;

static const NamedComponent<ClickHand> clickHand("ClickHand");
static const NamedComponent<SwipeHand> swipeHand("SwipeHand");
static const NamedComponent<ZoomHand> zoomHand("ZoomHand");
static const NamedComponent<TutorialHands> tutorialHands("TutorialHands");

static void Put(Engine::Rectangle& moved, const Engine::Rectangle& place) {
  moved.SetAnchoredPosition(place.AnchoredPosition());
}

void ClickHand::SetPosition(const Vector2& anchoredPosition) {
  root->SetAnchoredPosition(anchoredPosition);
}

void ClickHand::OnBeforeShow() {
  View::OnBeforeShow();
  Put(*hand, *startPoint);
  // Half a second to the target and half a second back, so one tap takes a second; -1 repeats it
  // until OnAfterHide kills it.
  _tap = Sequence::New()
             .Append(AnchoredMoveTo(*hand, targetPoint->AnchoredPosition(), 0.5f).SetEase(Ease::InOutSine))
             .Append(AnchoredMoveTo(*hand, startPoint->AnchoredPosition(), 0.5f).SetEase(Ease::InOutSine))
             .SetLoops(-1);
}
void ClickHand::OnAfterHide() {
  View::OnAfterHide();
  _tap.Kill();
}

static Engine::Tween FadeTo(Engine::Component& shown, float alpha, float seconds) {
  return TweenTo(shown.Object().Get<Engine::CanvasGroup>(), &Engine::CanvasGroup::alpha, alpha, seconds);
}

void SwipeHand::Start(PlaceOnScreen from, PlaceOnScreen to, int loops) {
  // A fade left over from StopAnimate would go on pulling alpha to 0, and at its end put the hand
  // back in the middle of the new swipe.
  _fade.Kill();
  Object().SetActive(true);
  Object().Get<Engine::CanvasGroup>().alpha = 0;
  Put(*hand, *startPoint);
  _way = 0;
  // Owns both places, as it outlives this call. Halfway from (0.2, 0.5) to (0.6, 0.5) it gets
  // (0.4, 0.5), which on a canvas of 1000 by 2000 is (400, 1000).
  auto follow = [this, from = std::move(from), to = std::move(to)] {
    auto size = Engine::Canvas::Of(Object()).Rect().Size();
    Object().Get<Engine::Rectangle>().SetAnchoredPosition(glm::mix(from(), to(), _way) * size);
  };
  follow();
  if (round) round->SetLocalScale(0);
  auto swipe = Sequence::New()
                   .Append(FadeTo(*this, 1, 0.5f))
                   .Append(AnchoredMoveTo(*hand, targetPoint->AnchoredPosition(), 0.2f));
  if (round) swipe.Join(Engine::ScaleTo(*round, 1, 0.2f));
  // Only the share of the way is tweened, not the position: follow mixes the ends anew on each
  // update, so the swipe stays right while they move.
  swipe.Append(Engine::TweenFrom(0, 1, 1, [this](float way) { _way = way; }).SetEase(Ease::OutQuad))
      .Append(AnchoredMoveTo(*hand, startPoint->AnchoredPosition(), 0.2f).SetEase(Ease::Linear))
      .Join(FadeTo(*this, 0, 0.5f));
  if (round) swipe.Join(Engine::ScaleTo(*round, 0, 0.2f));
  _swipe = swipe.SetLoops(loops).OnUpdate(follow);
}

Task<> SwipeHand::Animate(PlaceOnScreen from, PlaceOnScreen to, CancellationToken token) {
  // A single loop, since the wait below would not end by itself with the -1 of AnimateOnAndOn.
  Start(std::move(from), std::move(to), 1);
  co_await _swipe.WaitForEnd(token);
}

void SwipeHand::StopAnimate() {
  // The swipe goes first, because it also drives alpha. The ring and the hand are put back only
  // when the fade has ended and nobody sees them jump.
  _swipe.Kill();
  _fade = FadeTo(*this, 0, 0.3f).OnComplete([this] {
    if (round) round->SetLocalScale(0);
    Put(*hand, *startPoint);
  });
}

void ZoomHand::StartAnimate() {
  Put(*hand, *startPoint);
  Put(*hand2, *startPoint2);
  auto apart = mainTarget->AnchoredPosition(), apart2 = mainTarget2->AnchoredPosition();
  // The midpoint of both targets: (-100, 0) and (100, 40) give (0, 20). The arrow stays there and
  // only stretches, while the two parts leave it and return.
  auto together = 0.5f * (apart + apart2);
  for (auto& part : {arrow, main, main2}) part->SetAnchoredPosition(together);
  auto& arrowSize = arrow->Object().transform;
  const Vector3 shut(0.5f, 1, 1), open(2, 1, 1);
  arrowSize.SetLocalScale(shut);

  auto press = [](Engine::Rectangle& hand, Engine::Rectangle& to, Ease ease) {
    return AnchoredMoveTo(hand, to.AnchoredPosition(), 0.6f).SetEase(ease);
  };
  // One round takes 2.3 seconds: 0.6 to press, 0.6 to go apart, 0.5 to come together and 0.6 to
  // lift.
  _pinch = Sequence::New()
               .Append(press(*hand, *targetPoint, Ease::OutCubic))
               .Join(press(*hand2, *targetPoint2, Ease::OutCubic))
               .Append(Engine::ScaleTo(arrowSize, open, 0.6f).SetEase(Ease::OutCubic))
               .Join(AnchoredMoveTo(*main, apart, 0.6f).SetEase(Ease::OutCubic))
               .Join(AnchoredMoveTo(*main2, apart2, 0.6f).SetEase(Ease::OutCubic))
               .Append(Engine::ScaleTo(arrowSize, shut, 0.5f))
               .Join(AnchoredMoveTo(*main, together, 0.5f))
               .Join(AnchoredMoveTo(*main2, together, 0.5f))
               .Append(press(*hand, *startPoint, Ease::OutQuint))
               .Join(press(*hand2, *startPoint2, Ease::OutQuint))
               .SetLoops(-1);
}

void ZoomHand::OnBeforeShow() {
  View::OnBeforeShow();
  StartAnimate();
}
void ZoomHand::OnAfterHide() {
  View::OnAfterHide();
  StopAnimate();
}

void TutorialHands::OnInit() {
  Engine::EachFrame(Phase::PostLateUpdate, Token(), [this] { MakeWay(); });
  darkZone->Init();
  lineDarkZone->Init();
  // Start switches it on again when a swipe begins.
  swipeHand->Object().SetActive(false);
}

View& TutorialHands::Zoom() {
  if (Engine::Input::Get().hasFingers) return *zoomHand;
  return *zoomWheel;
}

Vector2 TutorialHands::OnScreen(const Vector3& point) {
  // Pixels become shares of the screen, 540 of 1080 being 0.5; PointAt and SwipeHand turn them
  // back into canvas units.
  return UIMain::Get().Canvas().ToScreen(point) / Engine::Screen::Get().Size();
}

void TutorialHands::PointAt(ClickHand& hand, PlaceOnScreen place, const CancellationToken& until) {
  ShowImmediatelySafe();
  ShowUntil(hand, until);
  auto follow = [this, hand = Ref(hand), place = std::move(place)] {
    hand->SetPosition(place() * CanvasResolution());
  };
  // Placed once by hand, so that it isn't seen at its old place before the first PostLateUpdate.
  follow();
  Engine::EachFrame(Phase::PostLateUpdate, until, follow);
}

void TutorialHands::Swipe(PlaceOnScreen from, PlaceOnScreen to, const CancellationToken& until, bool isLit) {
  // Only a cancel ends what is started below, so a token that is already cancelled starts nothing.
  if (until.IsCancelled()) return;
  ShowImmediatelySafe();
  if (isLit) {
    // Takes copies of both places, because the originals are moved into the swipe hand further
    // down.
    auto light = [this, from, to] { lineDarkZone->SetLightLine(from(), to()); };
    light();
    lineDarkZone->Show();
    Engine::EachFrame(Phase::PostLateUpdate, until, light);
    until.OnCancel([zone = lineDarkZone] { zone->Hide(); });
  }
  swipeHand->AnimateOnAndOn(std::move(from), std::move(to));
  until.OnCancel([hand = swipeHand] { hand->StopAnimate(); });
}

bool TutorialHands::IsTeaching() const {
  auto isVisible = [](auto& hand) { return hand->IsVisible(); };
  return std::ranges::any_of(std::array{obliqueHand, tinyHand, tinyHandLeft, verticalHand}, isVisible) ||
         isVisible(zoomHand) || isVisible(zoomWheel) || swipeHand->IsSwiping();
}

/// What they teach can't be done below another screen, nor beside the open settings, and they would darken those.
void TutorialHands::MakeWay() {
  auto& group = Object().Get<Engine::CanvasGroup>();
  // The share of a 0.2 second fade that this frame covers: 0.02 seconds change alpha by 0.1. The
  // clamp lets it rest at 0 or 1.
  float step = Engine::FrameLoop::Get().Delta() / 0.2f;
  group.alpha =
      std::clamp(group.alpha + (InputBlock::IsAny() || SettingsPanel::IsAnyOpen() ? -step : step), 0.f, 1.f);
}

}  // namespace Vadirivu
