#pragma once

#include "engine/core/vector.h"
#include "services/progress/level_flags.h"

// A zip level as it is authored: `assets/zip/levels/`. Places are points of a layer, x to the player's right
// and y up.

namespace Vadirivu::ZipPuzzle::Data {

struct ZipData {
  Engine::Vector2 StartLayerPoint{0}, EndLayerPoint{0};  // the end only gives the direction
  int Layer = 1;                                         // 1 is the lowest
  int Color = 0;
  FIELDS(StartLayerPoint, EndLayerPoint, Layer, Color)
};

struct ItemData {
  int Id = -1;  // -1: none
  FIELDS(Id)
};

struct ZipLevelData {
  Sprackle::LevelFlags Flags = Sprackle::LevelFlags::None;
  std::vector<ZipData> Zips;
  ItemData Item;
  FIELDS(Flags, Zips, Item)
};

}  // namespace Vadirivu::ZipPuzzle::Data
