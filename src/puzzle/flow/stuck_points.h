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

/// Takes a point home that hangs on another band, and frees that one. False when it can't be done.
bool ReturnToPin(const Level::IProcessor& board, Rubber::Point::IProcessor& point);

}  // namespace Vadirivu::VodavaVozazu
