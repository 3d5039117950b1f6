#pragma once

#include "geometry.h"
#include "puzzle/level/level_text.h"

/// A level as the model of the board plays it. Band ids and pin ids are those of the level.
struct Pin {
  int id = 0;
  Vec place;
};

struct Band {
  int id = 0;
  int color = 0;
  int layer = 0;
  std::vector<int> pins;
};

struct Level {
  std::string name;
  std::vector<Pin> pins;
  std::vector<Band> bands;

  const Pin& PinOf(int id) const;
};

using LevelText = Vadirivu::VodavaVozazu::LevelText::Level;
using PinText = Vadirivu::VodavaVozazu::LevelText::Pin;

inline Vec ToPlayer(const Engine::Vector2& place) {
  return {-place.y, place.x};
}  // of [y, z]

/// Where a pin comes by: its own place, its path or its track.
std::vector<Vec> WayOf(const PinText& pin);
/// The level when all that moves has gone so far, from 0 to 1.
Level Freeze(const LevelText& text, double progress = 0);
