/*
 * Turns reports about fingers, mouse and keys, which may come at any time, into a state that
 * stands still for a whole frame. Press, Move, Release and Cancel put events into `_told`.
 * BeginFrame, run in `Phase::Input`, plays them onto `_touches`, keeps back what must wait for the
 * next frame, and then lets Judge work out how long and how far a finger has gone.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/core/frame_loop.h"
#include "engine/platform/screen.h"

namespace Engine {

Input::Input() {
  FrameLoop::Get().AddSystem(Phase::Input, [this] { BeginFrame(); });
}

Input& Input::Get() {
  static Input input;
  return input;
}

const Touch* Input::Find(int finger) const {
  auto found = std::ranges::find(_touches, finger, &Touch::finger);
  return found == _touches.end() ? nullptr : &*found;
}

bool Input::IsAnyDown() const {
  return std::ranges::any_of(_touches, &Touch::IsDown);
}

bool Input::IsAnyBusy() const {
  return std::ranges::any_of(
      _touches, [](auto& touch) { return touch.IsDown() && (touch.hasMoved || !touch.IsResting()); });
}

void Input::Tell(int finger, TouchPhase phase, Vector2 position) {
  // The position is start and stay as well, because BeginFrame takes a Began event over as the new
  // touch itself.
  _told.push_back(
      {.finger = finger, .phase = phase, .position = position, .start = position, .stay = position});
}
int Input::NumberOf(int finger) {
  return isTouchScreen ? _numbers[finger] : finger;
}

void Input::Press(int finger, Vector2 position) {
  // Numbers run from 1 to 1000 and then begin at 1 again, so 0 is never given out here.
  _numbers[finger] = _lastNumber = _lastNumber % 1000 + 1;
  Tell(NumberOf(finger), TouchPhase::Began, position);
}
void Input::Move(int finger, Vector2 position) {
  Tell(NumberOf(finger), TouchPhase::Moved, position);
}
void Input::Release(int finger) {
  Tell(NumberOf(finger), TouchPhase::Ended, {});
}

void Input::Cancel() {
  // A press that has not been shown yet is forgotten. Moves queued after it find no touch in
  // BeginFrame and are dropped there.
  std::erase_if(_told, [](auto& told) { return told.phase == TouchPhase::Began; });
  for (auto& touch : _touches)
    if (touch.IsDown()) Tell(touch.finger, TouchPhase::Cancelled, {});
}

void Input::Reset() {
  _touches.clear();
  _told.clear();
  _letters.clear();
  _mouse = _nextMouse = Vector2(0);
  _wheel = _nextWheel = 0;
}

static bool IsFar(const Vector2& from, const Vector2& to) {
  return glm::distance(from, to) > Screen::Get().TapReach();
}

/// One that has lifted is no other finger: quick taps follow each other within a long frame.
void Input::Judge(Touch& touch) const {
  if (touch.phase == TouchPhase::Began) {
    constexpr float together = 0.5f;  // the ball of a thumb follows its tip
    // Judge runs when the events are in, so two fingers that begin in one frame see each other at
    // 0 seconds, and neither is quick.
    touch.isQuick = std::ranges::none_of(_touches, [&](auto& other) {
      return other.finger != touch.finger && other.IsDown() && other.seconds < together;
    });
    return;
  }
  float passed = FrameLoop::Get().UnscaledDelta();
  touch.seconds += passed, touch.stays += passed;
  if (touch.IsDown()) touch.isAlone &= std::ranges::count(_touches, TouchPhase::Began, &Touch::phase) == 0;
  touch.isQuick &= touch.seconds < 1 && touch.isAlone;
  touch.hasMoved |= IsFar(touch.start, touch.position);
  // The anchor is set anew where the finger has got to. `stays` is 0 in that frame, which is what
  // IsGoing looks for.
  if (IsFar(touch.stay, touch.position)) touch.stay = touch.position, touch.stays = 0;
}

/// The last stretch of one that drags.
static bool HasGoneOn(const Touch& touch) {
  return touch.moved != Vector2(0) && (touch.hasMoved || IsFar(touch.start, touch.position));
}

/// Goes through the reported events in their order. An event that can't be shown in this frame waits, and so
/// do all later ones.
void Input::BeginFrame() {
  _mouse = _nextMouse;
  _wheel = std::exchange(_nextWheel, 0);
  std::erase_if(_touches, [](auto& touch) { return !touch.IsDown(); });
  for (auto& touch : _touches) touch.phase = TouchPhase::Stationary, touch.moved = Vector2(0);

  std::vector<Touch> later;
  for (auto& told : _told) {
    auto touch = std::ranges::find(_touches, told.finger, &Touch::finger);
    bool isThere = touch != _touches.end();
    // With Press and Release in one frame, this frame shows Began and the release waits for the
    // next one.
    bool hasShown = isThere && (touch->phase == TouchPhase::Began || !touch->IsDown() ||
                                (told.phase == TouchPhase::Ended && HasGoneOn(*touch)));
    // Once one event of a finger waits, its later ones must too, or they would overtake it. Other
    // fingers go on.
    if (hasShown || std::ranges::find(later, told.finger, &Touch::finger) != later.end()) {
      later.push_back(told);
    } else if (!isThere) {
      if (told.phase == TouchPhase::Began) _touches.push_back(told);
    } else if (told.phase == TouchPhase::Moved) {
      if (touch->position != told.position) touch->phase = TouchPhase::Moved;
      touch->moved += told.position - touch->position;
      touch->position = told.position;
    } else if (told.phase != TouchPhase::Began) {
      touch->phase = told.phase;
    }
    // Ends are told without a position, so they must not move the mouse. `_nextMouse` goes along,
    // or the next frame would jump back.
    if (told.phase <= TouchPhase::Moved && !_touches.empty() && _touches[0].finger == told.finger)
      _mouse = _nextMouse = told.position;
  }
  _told = std::move(later);
  for (auto& touch : _touches) Judge(touch);
  // The list is emptied first, so what a handler types while this runs comes in the next frame.
  for (auto& letters : std::exchange(_letters, {})) Typed.Raise(letters);
}

}  // namespace Engine
