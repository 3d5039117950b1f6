#pragma once

#include "band_challenge/stage/gameplay.h"
#include "engine/input/input.h"

namespace Vadirivu::Older {

/// As long as it lives, a finger brings bands from the dish to the thing. What it holds then falls back. A tap sends one.
class Gesture {
 public:
  /// One band after the other, or all that he sweeps over.
  static std::unique_ptr<Gesture> Make(RubberChallenge::Gameplay& stage, bool sweeps);
  explicit Gesture(RubberChallenge::Gameplay& stage) : _stage(stage) {}
  virtual ~Gesture() = default;
  Gesture(const Gesture&) = delete;

  /// In each frame.
  void Update();

 protected:
  RubberChallenge::Gameplay& _stage;

 private:
  virtual void Down(const Vector2& place) = 0;
  virtual void Move(const Engine::Touch& touch) = 0;
  virtual void Up() = 0;
  void Send(const Vector2& place);
  int _finger = -1;
  bool _isTap = false;
};

}  // namespace Vadirivu::Older
