#pragma once

#include "band_challenge/stage/gameplay.h"
#include "engine/input/input.h"

namespace Vadirivu::RubberChallenge {

/// A finger that can begin to play on the stage: none that came down on the UI. A finger that came too early
/// counts as soon as it drags; a thumb that rests doesn't. With `fromUi` one that has left a button counts, too.
const Engine::Touch* FindNewFinger(bool fromUi = false);
/// One that comes down now, while this one only rests: a thumb that holds the phone is no hindrance.
const Engine::Touch* FindFingerBeside(int resting);

/// The one finger that plays on the stage.
class InputManager final {
 public:
  enum class Use { Nothing, Stretch, Scroll };
  explicit InputManager(Gameplay& gameplay) : _gameplay(gameplay) {}

  /// Lets go of the band that is being stretched.
  void SetUse(Use use);
  /// Call it in each frame.
  void Update(float deltaTime);
  bool IsTouching() const { return _isDown; }
  Signal<> OnTouchDown, OnTouchUp;

 private:
  bool IsTap() const { return !_touch.hasMoved; }
  void Down(const Vector2& place);
  void Up();
  void Fire();

  // One band after the other while the finger rests, quicker and quicker.
  static constexpr float maxTimerTime = 0.35f, minTimerTime = 0.07f, timerTimeReduction = 0.85f;

  Gameplay& _gameplay;
  Use _use = Use::Nothing;
  bool _isDown = false, _hasFired = false;
  bool _isBeside = false;  // it came down where hands rest, and feeds nothing before it moves
  Engine::Touch _touch;    // as it was seen last
  Vector2 _place{0};
  float _timerTime = 0, _timer = 0;
};

}  // namespace Vadirivu::RubberChallenge
