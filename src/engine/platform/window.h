#pragma once

#include <memory>

#include "engine/core/vector.h"

namespace Engine {

/// The system's mouse pointer: films of the game show a hand in its place.
void SetCursorShown(bool isShown);

/// The window of the game. It reports to `Screen` and `Input`.
class Window {
 public:
  /// Throws when there is no display, or nothing that could draw on it.
  explicit Window(const std::string& title);
  ~Window();
  Window(const Window&) = delete;

  /// False when the player closes it.
  bool HandleEvents();
  /// Shows what was drawn, and waits for the display's next picture.
  void Show();
  /// In seconds: who has drawn sooner rests until then. The display may not hold him back, or need no pictures.
  float ShortestFrame() const { return _shortestFrame; }

 private:
  void Measure();
  void RestWhileMinimised();
  Vector2 ToScreen(float x, float y) const;

  struct Handles;
  std::unique_ptr<Handles> _handles;
  bool _isMuted = false;
  float _shortestFrame = 0;
};

}  // namespace Engine
