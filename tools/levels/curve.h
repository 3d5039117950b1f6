#pragma once

#include "throws.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

/// What simulated players lose on a board, and how long beginners take to win it.
struct Stakes {
  double randomSlips = 0;   // wrong touches of somebody who tries whatever there is
  double lookingSlips = 0;  // of somebody who touches only pins on which nothing lies
  // How many of their games lose a target or a band; gems count half.
  double onTop = 0;       // somebody who always takes a band that comes free, whatever it is needed for
  double farsighted = 0;  // somebody who looks first where it will fly, and what that touch gives away
  double choices = 0;     // touches of a game at which some pins give something away and others don't

  struct Attempts {
    int median = 0, most = 0;  // until the level is won; 95 % of them need no more than `most`
  };
  // Only of boards with targets, as no other can be lost.
  Attempts neverWaits;   // takes any band that comes free
  Attempts followsBand;  // waits for the hint, and takes any pin of the band that it shows
  Attempts followsHand;  // never waits, but from the third attempt on a hand shows him the pin
  Attempts learns;       // doesn't repeat a throw that has missed, unless what was in its way has gone
};
Stakes MeasureStakes(const LevelText::Level& text);
/// Only `onTop`, which takes a moment.
double MeasureLoss(const LevelText::Level& text);

/// From here on a board has something at stake.
constexpr double leastStake = 0.15;

}  // namespace Vadirivu::VodavaVozazu::LevelTool
