#pragma once

#include <chrono>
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

  /// How long a frame takes at least, where the display doesn't hold it back or has no need for pictures.
  std::chrono::microseconds shortestFrame{12500};

 private:
  void Measure();
  void KeepTime();
  void RestWhileMinimised();
  Vector2 ToScreen(float x, float y) const;

  struct Handles;
  std::unique_ptr<Handles> _handles;
  bool _isPlaced = false, _isResting = false;
  int _refreshes = 0;  // of the display, for each picture
};

}  // namespace Engine
