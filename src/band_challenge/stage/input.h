#pragma once

#include <map>

#include "band_challenge/stage/gameplay.h"
#include "engine/input/input.h"

namespace Vadirivu::RubberChallenge {

/// Whether one comes down, or begins to drag, beside all buttons.
bool HasNewFinger();

/// The fingers on the stage. Each counts for itself: a tap gives a band, the first that moves draws one, and what rests gives
/// one after the other, quicker and quicker. A hand that holds the device does nothing: beside the dish only a real stroke counts,
/// and what has rested there since before may draw, but never gives by resting.
class InputManager {
 public:
  enum class Use { Nothing, Stretch, Scroll };
  explicit InputManager(Gameplay& gameplay) : _gameplay(gameplay) {}
  virtual ~InputManager() = default;

  /// Lets go of what is being drawn.
  void SetUse(Use use);
  /// Call it in each frame.
  void Update(float deltaTime);
  bool IsTouching() const { return !_fingers.empty(); }
  Signal<> OnTouchDown, OnTouchUp;

 protected:
  Gameplay& _gameplay;

 private:
  struct Finger {
    float rests = 0, pause = 0.35f;  // before the next band
    bool hasGiven = false;
    bool isOld = false;  // on the glass since before
  };
  void Follow(const Engine::Touch& touch, Finger& finger);
  void Tap(const Engine::Touch& touch);
  void LetGo(bool isQuick = false);

  // The finger that draws

  /// Whether it still holds something: drawn all the way, that snaps on.
  virtual bool Draw(const Engine::Touch& touch);
  /// A quick stroke needs only a beginning.
  virtual void Drop(bool isQuick);
  /// How long it may stop on its way.
  virtual float Patience() const;

  Use _use = Use::Nothing;
  std::map<int, Finger> _fingers;
  int _drawing = -1;
};

}  // namespace Vadirivu::RubberChallenge
