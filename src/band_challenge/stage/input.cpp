#include "band_challenge/stage/input.h"

#include "engine/ui/pointer.h"

namespace Vadirivu::RubberChallenge {

const Engine::Touch* FindNewFinger(bool fromUi) {
  using Engine::TouchPhase;
  for (auto& touch : Engine::Input::Get().Touches())
    if (touch.IsDown() && (touch.phase == TouchPhase::Began || touch.IsGoing()) &&
        !Engine::IsOverUi(fromUi ? touch.position : touch.start))
      return &touch;
  return nullptr;
}

const Engine::Touch* FindFingerBeside(int resting) {
  for (auto& touch : Engine::Input::Get().Touches())
    if (touch.phase == Engine::TouchPhase::Began && touch.finger != resting && !Engine::IsOverUi(touch.start))
      return &touch;
  return nullptr;
}

void InputManager::SetUse(Use use) {
  if (use == _use) return;
  if (_isDown) Up();
  _use = use;
}

void InputManager::Update(float deltaTime) {
  auto findOwn = [this] { return Engine::Input::Get().Find(_touch.finger); };
  // First the one that has gone: another thumb may come in the same frame.
  if (auto* touch = findOwn(); _isDown && !(touch && touch->IsDown())) Up();
  if (_use == Use::Nothing) return;
  bool isScroll = _use == Use::Scroll;
  if (!_isDown || ((isScroll || _isBeside) && IsTap()))
    if (auto* touch = _isDown ? FindFingerBeside(_touch.finger) : FindNewFinger(isScroll))
      _touch = *touch, Down(touch->position - touch->moved);
  if (!_isDown) return;
  _touch = *findOwn();
  if (isScroll) {
    auto from = _gameplay.PointUnder(_place), to = _gameplay.PointUnder(_touch.position);
    _gameplay.itemSelector->Drag((from.z - to.z) / _gameplay.Object().transform.Scale().z);
  } else {
    if (!_hasFired) {
      _gameplay.DragRubber(_gameplay.PointUnder(_touch.position));
      _hasFired = !_gameplay.IsHolding();  // it has snapped on
    }
    bool isDrawing = _gameplay.IsHolding() && _gameplay.RubberStretchProgress() > 0.15f;
    _timer = _touch.IsGoing() || isDrawing ? _timerTime : _timer - deltaTime;
    if (_timer <= 0 && !(_isBeside && IsTap())) Fire();
  }
  _place = _touch.position;
}

void InputManager::Down(const Vector2& place) {
  _isDown = true, _hasFired = _isBeside = false;
  _place = place;
  _timerTime = _timer = maxTimerTime;
  if (_use == Use::Stretch) {
    auto point = _gameplay.PointUnder(place);
    _isBeside = _gameplay.IsBesideDish(point);
    _gameplay.DropRubber();  // of a hand that rests
    _gameplay.PickRubber(point);
  }
  OnTouchDown.Raise();
}

void InputManager::Fire() {
  _hasFired = true;
  _gameplay.PickRubber(_gameplay.PointUnder(_place));
  _gameplay.SetRubberProgress(1);
  _timerTime = std::max(_timerTime * timerTimeReduction, minTimerTime);
  _timer = _timerTime;
}

/// A tap gives one band; beside the dish a hand may have rested.
void InputManager::Up() {
  _isDown = false;
  if (_use == Use::Scroll) {
    auto& row = *_gameplay.itemSelector;
    row.Release();
    // On wide screens the player sees several things, and taps on one.
    if (int away = IsTap() ? row.ThingsAway(_place) : 0) row.Step(away);
  }
  if (_use == Use::Stretch) {
    if (!_hasFired && IsTap() && !_touch.IsResting()) Fire();
    _gameplay.DropRubber();
  }
  OnTouchUp.Raise();
}

}  // namespace Vadirivu::RubberChallenge
