#pragma once

#include "puzzle/level/level_data.h"

// A level as people write it: assets/levels/*.json. `ToRecord` makes the saved form of it.

namespace Vadirivu::VodavaVozazu::LevelText {

/// How a pin goes from point to point of its path.
enum class Curve { Smooth, Loose, Bezier, Straight };
VALUES(Curve, Smooth, Loose, Bezier, Straight)

// Places are [y, z]: up, and to the player's left.

/// Stands still, or begins where its path or its track does.
struct Pin {
  int id = 0;
  float y = 0, z = 0;
  int group = 0;              // pins of one group let go together
  std::vector<Vector2> path;  // it travels along it by itself
  Curve curve = Curve::Smooth;
  bool isClosed = false;
  std::vector<Vector2> track;  // the player can drag it from one end to the other
  Vector2 Place() const { return !path.empty() ? path[0] : !track.empty() ? track[0] : Vector2(y, z); }
  FIELDS(id, y, z, group, path, curve, isClosed, track)
};

struct Band {
  int id = 0;
  int collection = 0;  // red, yellow, green, blue
  int layer = 0;       // 0 lies on the board, higher ones nearer to the player
  std::vector<int> pins;
  FIELDS(id, collection, layer, pins)
};

/// Where thrown bands end.
struct Zone {
  int id = 0;
  int collection = 0;  // of a colour zone: the bands that are at home in it
  float y = 0, z = 0;
  float turn = 0;   // degrees, counterclockwise for the player
  Vector2 size{1};  // width, height
  std::vector<Vector2> path;
  float speed = 1;
  FIELDS(id, collection, y, z, turn, size, path, speed)
};

struct Level {
  std::string name, idea;
  LevelFlags flags = LevelFlags::None;  // that don't follow from what it holds: Big, Long, Tutorial
  std::vector<Pin> pins;
  std::vector<Band> bands;
  std::vector<Zone> colorZones, blackHoles;
  FIELDS(name, idea, flags, pins, bands, colorZones, blackHoles)
};

/// Throws an `Engine::DataError` that tells all mistakes.
Level Load(const std::string& file);
LevelData ToRecord(const Level& level);

}  // namespace Vadirivu::VodavaVozazu::LevelText
