#pragma once

#include "engine/core/vector.h"
#include "services/saving/saver.h"

// A zip level as it was left, saved while it is played. The bytes are the fields in their order.

namespace Vadirivu::ZipPuzzle::Save {

struct ZipStateData {
  Engine::Vector2 StartLayerPoint{0}, EndLayerPoint{0};
  float Progress = 0;  // at 1 it is unlocked
  int Layer = 0, Color = 0;
  bool operator==(const ZipStateData&) const = default;
  FIELDS(StartLayerPoint, EndLayerPoint, Progress, Layer, Color)
};

struct ItemStateData {
  int Id = -1;
  std::vector<float> Progress;  // of its zips; a level that is new has none
  bool operator==(const ItemStateData&) const = default;
  FIELDS(Id, Progress)
};

struct ZipContainerStateData {
  std::vector<ZipStateData> Zips;
  ItemStateData Item;
  bool operator==(const ZipContainerStateData&) const = default;
  FIELDS(Zips, Item)
};

struct ZipGameplayStateData {
  int GameplayId = -1;
  ZipContainerStateData ContainerState;
  FIELDS(GameplayId, ContainerState)
};
SAVED_AS(ZipGameplayStateData, "Vadirivu.ZipPuzzle.Save.ZipGameplayStateData")

}  // namespace Vadirivu::ZipPuzzle::Save
