#pragma once

#include <algorithm>

#include "engine/core/signal.h"
#include "engine/core/vector.h"

namespace Engine {

/// The screen of the game, in pixels. Without a window it has the size that the program was given.
class Screen {
 public:
  static Screen& Get();

  Vector2 Size() const { return _size; }
  float Aspect() const { return _size.x / _size.y; }
  /// Never 0: 96 when it is unknown.
  float DotsPerInch() const { return _dotsPerInch; }
  /// How far a finger that only taps may drift, in pixels. About as far as a pin is wide, since systems often don't know how fine
  /// their screen is.
  float TapReach() const {
    return std::max({0.15f * _dotsPerInch, 0.02f * _size.y, 0.035f * (_safeMax.x - _safeMin.x)});
  }
  /// Without notches and round corners. In a window that is wider than a phone, the game is played in the middle.
  Vector2 SafeMin() const { return _safeMin; }
  Vector2 SafeMax() const { return _safeMax; }

  void Resize(Vector2 size, float dotsPerInch = 96);
  void Resize(Vector2 size, float dotsPerInch, Vector2 safeMin, Vector2 safeMax);
  Signal<> Resized;

 private:
  Vector2 _size{540, 960}, _safeMin{0}, _safeMax{540, 960};
  float _dotsPerInch = 96;
};

}  // namespace Engine
