#pragma once

#include <algorithm>

#include "puzzle/level/level_text.h"
#include "puzzle/rules/flight.h"

// Plays and measures levels without the game. Places are [z, y], as the rules of the board have them: to the
// player's left, and up.
namespace Vadirivu::VodavaVozazu::LevelTool {

using Rules::Cross, Rules::Line;

struct Pin {
  int id = 0;
  Vector2 place{0};
  bool isBlocked = false;  // it holds the band that is on top of it at the start
};

struct Band {
  int id = 0, color = 0, layer = 0;
  std::vector<int> pins;
};

/// A level at one moment, with the ids that it has in its text.
struct Level {
  std::string name;
  std::vector<Pin> pins;
  std::vector<Band> bands;

  const Pin& PinOf(int id) const;
};

/// Of a place in a text, which has [y, z].
inline Vector2 OnBoard(const Vector2& place) {
  return {place.y, place.x};
}
/// Clockwise for the player, in radians.
Vector2 Turn(Vector2 way, float angle);

/// Holes are round.
Rules::Field FieldOf(const LevelText::Zone& zone, bool isRound);

/// Where a pin comes by: its own place, its path or its track.
std::vector<Vector2> WayOf(const LevelText::Pin& pin);
/// The level when all that moves has gone so far, from 0 to 1.
Level Freeze(const LevelText::Level& text, float progress = 0);

}  // namespace Vadirivu::VodavaVozazu::LevelTool
