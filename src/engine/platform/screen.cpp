/*
 * Stores the picture's size, density and safe area, and raises `Resized` once all four are set.
 */
#include "engine/platform/screen.h"

#include <algorithm>

namespace Engine {

Screen& Screen::Get() {
  static Screen screen;
  return screen;
}

void Screen::Resize(Vector2 size, float dotsPerInch) {
  constexpr float tablet = 3 / 4.f;  // wider ones keep their buttons together
  // 1920 by 1080 leaves a middle 810 wide and 555 on either side.
  Vector2 side((size.x - std::min(size.x, size.y * tablet)) / 2, 0);
  Resize(size, dotsPerInch, side, size - side);
}

void Screen::Resize(Vector2 size, float dotsPerInch, Vector2 safeMin, Vector2 safeMax) {
  _size = size;
  _dotsPerInch = dotsPerInch > 0 ? dotsPerInch : 96;
  _safeMin = safeMin;
  _safeMax = safeMax;
  Resized.Raise();
}

}  // namespace Engine
