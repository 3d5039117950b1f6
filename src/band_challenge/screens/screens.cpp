/*
 * Runs the moving parts of the challenge's screens: the words and the band counter over the thing,
 * the goals by colour, the offer with its thrown band, and the nudging arrows. PlaceRubberCounter
 * sets which pair of points the counter moves between, so it comes before the moves up and down.
 * The arrows and the thrown band first end their last run, because relative steps cut short would
 * leave things displaced.
 */
#include "band_challenge/screens/screens.h"

#include "engine/core/at_end.h"

namespace Vadirivu::RubberChallenge {

using Engine::Ease, Engine::Sequence;

void RubberChallengeMain::OnInit() {
  // All flies on over whatever comes next. The older game has no such counters.
  if (Ref hud = Counters()) HammersTransporter->Object().SetParent(hud->Object());
}

void RubberChallengeMain::PopupExplodeItText() {
  auto& text = *explodeItText;
  auto& place = text.Object().transform;
  place.SetLocalScale(0);
  place.SetLocalEuler({0, 0, -60});
  auto pop = Sequence::New();
  pop.Append(Engine::ScaleTo(place, 1.1f, 0.3f).SetEase(Ease::InOutSine))
      .Join(Engine::LocalRotateTo(place, Vector3(0, 0, 15), 0.3f).SetEase(Ease::InOutSine));
  pop.Append(Engine::ScaleTo(place, 1, 0.2f).SetEase(Ease::OutBack))
      .Join(Engine::LocalRotateTo(place, Vector3(0, 0, 0), 0.2f).SetEase(Ease::OutBack));
  // It shrinks, as all words do: the layers of its letters would shine through each other if it faded.
  pop.AppendInterval(0.5f).Append(Engine::ScaleTo(place, 0, 0.25f).SetEase(Ease::InBack));
  pop.SetTarget(text);
  // The word is on screen for 0.3 + 0.2 + 0.5 + 0.25 = 1.25 seconds, so praise waits a quarter of
  // a second longer.
  _praiseAgainAt = Engine::FrameLoop::Get().UnscaledNow() + 1.5;  // not over it
}

// The pause begins only when praise is really shown: a lost roll leaves the next call free to try
// at once. With a chance of 0.3, about three calls in ten get through once the pause is over.
void RubberChallengeMain::Praise(float chance, float cooldown) {
  double now = Engine::FrameLoop::Get().UnscaledNow();
  if (now < _praiseAgainAt || Random::Get().Float() > chance) return;
  _praiseAgainAt = now + cooldown;
  Announcers->ShowInSpawnPoint();
}

Task<> RubberChallengeMain::CountRubbers(Ref<Item> thing, CancellationToken token) {
  auto counter = RubberCounter;
  // Hides both on whichever way out, a cancelled wait included; it holds copies of the references
  // and needs nothing from the screen.
  Engine::AtEnd hide([counter, praise = Announcers] { HideAll(*counter, *praise); });
  counter->SetupMin(0).SetupMax(thing->RubbersNeed()).SetupStartImmediately(thing->RubbersCount());
  ShowInLoop(*counter);
  while (thing && !thing->IsReadyToCrush()) {
    co_await NextFrame(token, Phase::PostLateUpdate);
    // Surplus bands are cut off: 13 of 12 still reads 12.
    int count = std::min(thing->RubbersCount(), thing->RubbersNeed());
    if (count != counter->Value()) counter->SetupStart(count);
  }
  // The full count stays readable for a moment before the guard hides it.
  co_await Delay(0.6f, token);
}

void RubberChallengeMain::MoveRubberCounter(Engine::Rectangle& to) {
  auto& counter = *RubberCounter->Rect;
  // Only the height is taken, as a difference of local positions, since the two rectangles may be
  // anchored differently. From a local y of 100 to one of 300, the anchored y grows by 200 and x
  // stays. Both must be measured in the same parent space.
  float way = to.Object().transform.LocalPosition().y - counter.Object().transform.LocalPosition().y;
  _move = Engine::TweenTo([&counter] { return counter.AnchoredPosition(); },
                          [&counter](Vector2 place) { counter.SetAnchoredPosition(place); },
                          counter.AnchoredPosition() + Vector2(0, way), 0.45f)
              .SetEase(Ease::OutQuart);
}
void RubberChallengeMain::MoveRubberCounterUp() {
  MoveRubberCounter(_isOnBoard ? *boardOfferPoint : *alternativePositionPoint.Get());
}
void RubberChallengeMain::MoveRubberCounterDown() {
  MoveRubberCounter(_isOnBoard ? *boardPositionPoint : *defaultPositionPoint.Get());
}
void RubberChallengeMain::PlaceRubberCounter(bool isOnBoard) {
  // A move still under way would overwrite the place set here.
  _move.Kill();
  _isOnBoard = isOnBoard;
  RubberCounter->Rect->SetAnchoredPosition(
      (isOnBoard ? *boardPositionPoint : *defaultPositionPoint.Get()).AnchoredPosition());
}
static const NamedComponent<RubberChallengeMain> mainScreen("BandChallenge.MainScreen");

void ConditionsView::UpdateConditions(const ColorBlocks::Linear::LinearColorBlocksConditions& conditions,
                                      bool isAnimated) {
  for (auto& [color, counter] : counters) {
    auto* count = conditions.Find(color);
    counter.root->SetActive(count != nullptr);
    if (count) SetValue(counter, count->Left, isAnimated);
  }
}

/// A goal that is reached gets a tick in place of its number.
void ConditionsView::SetValue(Counter& counter, int value, bool isAnimated) {
  bool isComplete = value < 1;
  auto text = counter.text;
  auto icon = counter.completeIcon;
  // The label still holds the last number, so the comparison has to come before the new one is
  // written.
  if (isAnimated && text->text != std::to_string(value)) {
    auto& place = text->Object().transform;
    Engine::KillTweens(place, true);  // several blocks count at once
    Engine::PunchScale(place, Vector3(0.3f), 0.3f, 4, 0.6f);
  }
  text->text = std::to_string(value);
  // The new state is stored either way. An animated call fades only when the goal has just been
  // reached or reopened, while an unanimated one sets both alphas each time, which also puts a
  // fresh counter right.
  if (std::exchange(counter.isComplete, isComplete) == isComplete && isAnimated) return;
  auto fade = [isAnimated](auto& graphic, float alpha) {
    Engine::KillTweens(graphic);
    if (!isAnimated) return void(graphic.color.a = alpha);
    Engine::TweenTo([&graphic] { return graphic.color.a; },
                    [&graphic](float value) { graphic.color.a = value; }, alpha, 0.5f)
        .SetTarget(graphic);
  };
  fade(*icon, isComplete ? 1 : 0);
  fade(*text, isComplete ? 0 : 1);
}
static const NamedComponent<ConditionsView> conditionsView("BandChallenge.Conditions");

void RubberChallengeOffer::Offer(bool isOnBoard) {
  for (auto& title : titles) title->SetTextByKey(isOnBoard ? "no_moves" : outOfBands);
  ribbon->SetActive(!isOnBoard);
  ribbonOnBoard->SetActive(isOnBoard);
}
static const NamedComponent<RubberChallengeOffer> offerScreen("BandChallenge.OfferScreen");

Engine::Tween WatchAdAnimator::Play() {
  Stop();
  auto color = static_cast<std::size_t>(_order.GetRandomNotUsed(false));
  if (color < sprites.size()) picture->sprite = sprites[color];
  if (color < colors.size())
    for (auto* effect : {&*movingObjectTrail, &*bounceFeedback}) effect->SetStartColor(colors[color]);
  auto& random = Random::Get();
  bool isFromLeft = random.Int(0, 2) == 0;
  auto placeOf = [](Engine::Rectangle& point) { return Vector3(point.AnchoredPosition(), 0); };
  auto from = placeOf(isFromLeft ? *fromLeftStartPoint : *fromRightStartPoint);
  auto to = placeOf(isFromLeft ? *toRightFinishPoint : *toLeftFinishPoint);
  // The first picks the spot between the two middle points, the second scales the heights of both
  // jumps and the button's hop and turn.
  float along = random.Float(), power = random.Float(launchMinPower, launchMaxPower);
  auto bounce = glm::mix(placeOf(*fromMiddlePoint), placeOf(*toMiddlePoint), along);

  auto& thrown = movingObjectRoot->Object();
  auto& hit = bouncingObject->Object().transform;
  thrown.SetActive(true);
  thrown.transform.SetLocalPosition(from);
  movingObjectTrail->Play();
  auto flight = Sequence::New();
  flight
      .Append(Engine::LocalJumpTo(thrown.transform, bounce, jumpInMaxPower * power, 1, jumpInMaxDuration)
                  .SetEase(Ease::InQuad))
      .Join(Engine::LocalRotateBy(thrown.transform, {0, 0, isFromLeft ? -300.f : 300.f}, jumpInMaxDuration));
  // This runs after Play has returned: the numbers are copied, and hit refers to the button's
  // transform, not to a local.
  flight.Append([this, &hit, bounce, along, power] {
    bounceFeedback->Object().transform.SetLocalPosition(bounce);
    bounceFeedback->Play();
    _bounce.Complete();
    // A hit at one end tips the button one way, at the other end the opposite way, and in the
    // middle not at all. With an amplitude of 10, a power of 1 and along at 0.25, the turn is 5
    // degrees.
    float turn = std::lerp(bounceOffRotationAmplitude, -bounceOffRotationAmplitude, along) * power;
    auto nudge = Sequence::New();
    nudge.Append(Engine::PunchRotation(hit, {0, 0, turn}, bounceOffDuration, 1, 1));
    nudge.Join(Engine::Punch([this] { return Vector3(bouncingObject->AnchoredPosition(), 0); },
                             [this](Vector3 place) { bouncingObject->SetAnchoredPosition(place); },
                             {0, bounceOffMaxPower * power, 0}, bounceOffDuration, 10, 1));
    // Kept apart from the flight, so the band flies on while the button still swings.
    _bounce = nudge;
  });
  flight.Append(Engine::LocalJumpTo(thrown.transform, to, jumpOffMaxPower * power, 1, jumpOffMaxDuration)
                    .SetEase(Ease::OutQuad));
  flight.Append([&thrown] { thrown.SetActive(false); });
  return _flight = flight;
}
void WatchAdAnimator::Stop() {
  _flight.Complete();
  _bounce.Complete();
  movingObjectTrail->Stop();
  movingObjectRoot->Object().SetActive(false);
}
static const NamedComponent<WatchAdAnimator> watchAdAnimator("BandChallenge.WatchAdAnimator");

void SelectArrows::OnInit() {
  leftArrow->ShowImmediately();
  rightArrow->ShowImmediately();
  leftArrow->OnClickEvent.Subscribe(Token(), [this] { OnPrev.Raise(); });
  rightArrow->OnClickEvent.Subscribe(Token(), [this] { OnNext.Raise(); });
}
void SelectArrows::SetupIdleAnim() {
  // The moves are relative, so an idle cut off halfway has to be put back to zero before the next
  // begins, or the arrows would drift.
  StopIdleAnim();
  auto nudge = [](View& arrow, float by) {
    auto& place = arrow.Object().transform;
    return Sequence::New()
        .Append(Engine::LocalMoveBy(place, {by, 0, 0}, 0.5f).SetEase(Ease::OutCubic))
        .Append(Engine::LocalMoveBy(place, {-by, 0, 0}, 0.5f).SetEase(Ease::OutBounce));
  };
  auto idle = Sequence::New();
  // Each arrow goes 18 units in and back; with the pause, a round lasts 0.5 + 0.5 + 0.5 = 1.5
  // seconds.
  idle.Append(nudge(*leftArrow, 18)).Join(nudge(*rightArrow, -18)).AppendInterval(0.5f).SetLoops(-1);
  _idle = idle;
}
void SelectArrows::StopIdleAnim() {
  _idle.Kill();
  for (auto* arrow : {&*leftArrow, &*rightArrow}) arrow->Rect->SetAnchoredPosition(Vector2(0));
}
static const NamedComponent<SelectArrows> selectArrows("BandChallenge.SelectArrows");

static const NamedComponent<RubberChallengeScroll> scrollScreen("BandChallenge.ScrollScreen");

}  // namespace Vadirivu::RubberChallenge
