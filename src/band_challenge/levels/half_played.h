#pragma once

namespace Vadirivu::RubberChallenge::Levels {

/// A board that comes back after the program was closed, and its account with the dish.
struct HalfPlayed {
  int gone = 0;     // bands that it no longer holds
  int settled = 0;  // those of them that have come to their end, or fly where nobody gets them
  int booked = 0;   // what the dish has from this board: gates make more or less of a band
};
/// How many bands the dish still gets: those that were on their way to it have landed meanwhile. Below zero it gives some back, as the
/// board was saved before they had gone, and will let them go again.
int StillDue(const HalfPlayed& board);

}  // namespace Vadirivu::RubberChallenge::Levels
