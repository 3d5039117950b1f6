#include "engine/platform/screen.h"

namespace Engine {

Screen& Screen::Get() {
  static Screen screen;
  return screen;
}

void Screen::Resize(Vector2 size, float dotsPerInch) {
  Resize(size, dotsPerInch, Vector2(0), size);
}

void Screen::Resize(Vector2 size, float dotsPerInch, Vector2 safeMin, Vector2 safeMax) {
  _size = size;
  _dotsPerInch = dotsPerInch > 0 ? dotsPerInch : 96;
  _safeMin = safeMin;
  _safeMax = safeMax;
  Resized.Raise();
}

}  // namespace Engine
