#pragma once

#include "band_challenge/stage/gameplay.h"

namespace Vadirivu::Older {

/// A finger that sweeps over the dish: the bands below it come along, one after the other, and all of them are stretched at
/// once. A tap sends one.
class Sweep final {
 public:
  explicit Sweep(RubberChallenge::Gameplay& stage) : _stage(stage) {}
  /// What it holds falls back.
  ~Sweep() { LetGo(); }
  Sweep(const Sweep&) = delete;

  /// In each frame.
  void Update();

 private:
  using Rubber = RubberChallenge::Rubber;
  void Down(const Vector2& place);
  void Up();
  void Pick(const Vector3& finger);
  void Pull(const Vector3& finger);
  void Stretch();
  void LetGo();

  RubberChallenge::Gameplay& _stage;
  struct Taken {
    Ref<Rubber> rubber;
    Vector3 scale;
    double since;
  };
  std::vector<Taken> _taken;
  bool _isDown = false, _isSwipe = false, _isOver = false;
  int _finger = 0;
  Vector2 _start{0}, _place{0};
  float _progress = 0;  // 0 in the dish, 1 over the thing
  double _nextPick = 0;
};

}  // namespace Vadirivu::Older
