#include "band_challenge/stage/input.h"

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/ui/pointer.h"

namespace Vadirivu::RubberChallenge {

void InputManager::SetUse(Use use) {
  if (use == _use) return;
  if (_isDown) Up();
  _use = use;
}

void InputManager::Update(float deltaTime) {
  if (_use == Use::Nothing) return;
  auto* touch = Engine::Input::Get().Find(0);
  if (!_isDown && touch && touch->phase == Engine::TouchPhase::Began && !Engine::IsOverUi(touch->position))
    Down(touch->position);
  if (!_isDown) return;
  if (!touch || !touch->IsDown()) return Up();

  auto moved = (touch->position - _place) / Engine::Screen::Get().Size().y;
  if (_use == Use::Scroll) {
    auto from = _gameplay.PointUnder(_place), to = _gameplay.PointUnder(touch->position);
    _gameplay.itemSelector->Drag((from.z - to.z) / _gameplay.Object().transform.Scale().z);
  } else {
    _held += deltaTime, _moved += glm::length(moved);
    bool isResting = glm::length(moved) < restingSpeed * deltaTime;
    if (!_hasFired) {
      _gameplay.DragRubber(_gameplay.PointUnder(touch->position));
      _hasFired = !_gameplay.IsHolding();  // it has snapped on
    }
    _timer = isResting ? _timer - deltaTime : _timerTime;
    if (_timer <= 0) Fire();
  }
  _place = touch->position;
}

void InputManager::Down(const Vector2& place) {
  _isDown = true, _hasFired = false;
  _place = place;
  _timerTime = _timer = maxTimerTime;
  _held = _moved = 0;
  if (_use == Use::Stretch) _gameplay.PickRubber(_gameplay.PointUnder(place));
  OnTouchDown.Raise();
}

void InputManager::Fire() {
  _hasFired = true;
  _gameplay.PickRubber(_gameplay.PointUnder(_place));
  _gameplay.SetRubberProgress(1);
  _timerTime = std::max(_timerTime * timerTimeReduction, minTimerTime);
  _timer = _timerTime;
}

/// A tap gives one band.
void InputManager::Up() {
  _isDown = false;
  if (_use == Use::Scroll) _gameplay.itemSelector->Release();
  if (_use == Use::Stretch) {
    if (!_hasFired && _held < maxTimerTime && _moved < 0.03f) Fire();
    _gameplay.DropRubber();
  }
  OnTouchUp.Raise();
}

}  // namespace Vadirivu::RubberChallenge
