/*
 * Turns the touches of a frame into bands sent, drawn or snapped on, or into drags and steps of
 * the row. Update registers a finger when it first sees it, passes it to Follow while it is down,
 * and settles tap, release and removal once it is up. At most one finger draws: _drawing holds its
 * id, or -1, and LetGo ends a drawing with a Drop.
 */
#include "band_challenge/stage/input.h"

#include "engine/platform/screen.h"
#include "engine/ui/pointer.h"

namespace Vadirivu::RubberChallenge {

using Engine::Touch, Engine::TouchPhase;

bool HasNewFinger() {
  return std::ranges::any_of(Engine::Input::Get().Touches(), [](auto& touch) {
    return (touch.phase == TouchPhase::Began || touch.IsGoing()) && !Engine::IsOverUi(touch.start);
  });
}

void InputManager::SetUse(Use use) {
  if (use == _use) return;
  // LetGo comes before the new use is set, since Drop looks at _use to tell a drag of the row from
  // a band.
  LetGo();
  if (!std::exchange(_fingers, {}).empty()) OnTouchUp.Raise();
  _use = use;
}

void InputManager::Update(float deltaTime) {
  if (_use == Use::Nothing) return;
  for (auto& touch : Engine::Input::Get().Touches()) {
    if (!_fingers.contains(touch.finger)) {
      if (touch.IsResting()) continue;
      // The row of things also takes one that has left a button.
      if (Engine::IsOverUi(_use == Use::Scroll && touch.hasMoved ? touch.position : touch.start)) continue;
      OnTouchDown.Raise();
      _fingers[touch.finger].isOld = touch.seconds >= 1;
    }
    auto& finger = _fingers[touch.finger];
    finger.rests = touch.IsGoing() ? 0 : finger.rests + deltaTime;
    if (touch.IsDown()) {
      Follow(touch, finger);
      continue;
    }
    if (touch.phase == TouchPhase::Ended && !touch.hasMoved && !touch.IsResting() && !finger.hasGiven)
      Tap(touch);
    // Its end is seen a frame later.
    bool isQuick = touch.phase == TouchPhase::Ended && touch.seconds - deltaTime < 0.3f;
    if (_drawing == touch.finger) LetGo(isQuick);
    _fingers.erase(touch.finger);
    OnTouchUp.Raise();
  }
}

void InputManager::Follow(const Touch& touch, Finger& finger) {
  auto place = _gameplay.stack->Root().PointFromWorld(_gameplay.PointUnder(touch.position));
  bool isBeside = _use == Use::Stretch && (std::abs(place.z) > 1.8f || place.y < -1);
  // On a screen 2000 pixels high, more than 160 within the first second make a stroke.
  bool isStroke = touch.seconds < 1 &&
                  glm::distance(touch.position, touch.start) > 0.08f * Engine::Screen::Get().Size().y;
  if (touch.hasMoved && place.y < 1) finger.hasGiven = false;  // back for the next one

  auto* other = Engine::Input::Get().Find(_drawing);
  // A second finger takes over while the first has not moved yet or rests, so a hand that just
  // lies there doesn't block it.
  bool isFree = other ? touch.IsGoing() && (!other->hasMoved || other->IsResting())
                      : touch.IsGoing() || touch.phase == TouchPhase::Began;
  if (isFree && (!isBeside || isStroke) && !finger.hasGiven) {
    LetGo();
    _drawing = touch.finger;
  }
  bool draws = _drawing == touch.finger;
  // No LetGo here: the band has left the finger, so there is nothing to drop.
  if (draws && !Draw(touch)) finger.hasGiven = true, _drawing = -1;

  if (_use == Use::Scroll || finger.rests < std::max(finger.pause, draws ? Patience() : 0)) return;
  if (isBeside || finger.isOld) {  // it only holds the device
    if (draws) LetGo();
    return;
  }
  Tap(touch);
  if (draws) _drawing = -1;
  finger.hasGiven = true, finger.rests = 0;
  // The pauses run 0.35, 0.2975, about 0.253 and so on, and stay at 0.07 seconds after ten bands.
  finger.pause = std::max(finger.pause * 0.85f, 0.07f);
}

void InputManager::Tap(const Touch& touch) {
  if (_use == Use::Scroll) {  // on wide screens the player sees several things, and taps on one
    LetGo();
    auto& row = *_gameplay.itemSelector;
    if (int away = row.ThingsAway(touch.position)) row.Step(away);
  } else if (_drawing == touch.finger && _gameplay.IsHolding()) {
    _gameplay.SetRubberProgress(1);
  } else {
    _gameplay.SendRubber(_gameplay.PointUnder(touch.position));
  }
}

void InputManager::LetGo(bool isQuick) {
  // _drawing is cleared before Drop runs, so a second call does nothing.
  if (std::exchange(_drawing, -1) >= 0) Drop(isQuick);
}

bool InputManager::Draw(const Touch& touch) {
  auto to = _gameplay.PointUnder(touch.position);
  if (_use == Use::Scroll) {
    auto from = _gameplay.PointUnder(touch.position - touch.moved);
    float way = (from.z - to.z) / _gameplay.Object().transform.Scale().z;
    if (!touch.IsResting()) _gameplay.itemSelector->Drag(way);  // else it would hold the row
    return true;
  }
  _gameplay.PickRubber(_gameplay.PointUnder(touch.start));
  _gameplay.DragRubber(to);
  return _gameplay.IsHolding();
}

void InputManager::Drop(bool isQuick) {
  if (_use == Use::Scroll) return _gameplay.itemSelector->Release();
  if (isQuick && _gameplay.RubberStretchProgress() > 0.03f) _gameplay.SetRubberProgress(1);
  _gameplay.DropRubber();
}

float InputManager::Patience() const {
  float progress = _gameplay.RubberStretchProgress();
  // Stopping half way, say at 0.5, gets a full second before the rest counts as a tap; at 0.1 or
  // 0.9 the finger's own pause decides.
  return progress > 0.15f && progress < 0.8f ? 1 : 0;
}

}  // namespace Vadirivu::RubberChallenge
