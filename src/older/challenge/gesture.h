#pragma once

#include "band_challenge/stage/gameplay.h"

namespace Vadirivu::Older {

/// A finger that brings bands from the dish to the thing. What it holds falls back when it goes.
class Gesture {
 public:
  explicit Gesture(RubberChallenge::Gameplay& stage) : _stage(stage) {}
  virtual ~Gesture() = default;
  Gesture(const Gesture&) = delete;

  /// In each frame.
  virtual void Update() = 0;

 protected:
  RubberChallenge::Gameplay& _stage;
  int _finger = -1;
};

/// It draws one band after the other upwards. Where it rests or only taps, nothing happens.
class Stroke final : public Gesture {
 public:
  using Gesture::Gesture;
  ~Stroke() override { _stage.DropRubber(); }
  void Update() override;

 private:
  Vector2 _from{0};
};

/// It sweeps over the dish: the bands below it come along, one after the other, and all of them are stretched at once. A tap
/// sends one.
class Sweep final : public Gesture {
 public:
  using Gesture::Gesture;
  ~Sweep() override { LetGo(); }
  void Update() override;

 private:
  using Rubber = RubberChallenge::Rubber;
  void Down(const Vector2& place);
  void Up();
  void Pick(const Vector3& finger);
  void Pull(const Vector3& finger);
  void Stretch();
  void LetGo();

  struct Taken {
    Ref<Rubber> rubber;
    Vector3 scale;
    double since;
  };
  std::vector<Taken> _taken;
  bool _isSwipe = false, _isOver = false;
  Vector2 _start{0}, _place{0};
  float _progress = 0;  // 0 in the dish, 1 over the thing
  double _nextPick = 0;
};

}  // namespace Vadirivu::Older
