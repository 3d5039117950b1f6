#pragma once

#include "puzzle/level/level_queries.h"

namespace Vadirivu::VodavaVozazu {

struct StuckPoint {
  int pointId;
  float seconds = 0;  // that it hangs
};

/// Points that got caught on other bands, in the order in which they did.
class StuckPoints : public std::vector<StuckPoint> {
 public:
  /// Once a frame, after the board has moved.
  void Refresh(const Level::IProcessor& board, float deltaTime);
};

/// While one lives, nothing goes home by itself: the player is shown how to take it there.
class ReturnBlock {
 public:
  ReturnBlock() { ++_count; }
  ReturnBlock(const ReturnBlock&) = delete;
  ~ReturnBlock() { --_count; }
  static bool IsAny() { return _count > 0; }

 private:
  static inline int _count = 0;
};

/// Takes a point home that hangs on another band, and frees that band. False when that isn't possible.
bool ReturnToPin(const Level::IProcessor& board, Rubber::Point::IProcessor& point);

}  // namespace Vadirivu::VodavaVozazu
