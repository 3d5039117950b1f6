#pragma once

#include "puzzle/level/level_data.h"

// A level as people write it: assets/levels/*.json. `ToRecord` makes the saved form of it.

namespace Engine {
struct Data;
}

namespace Vadirivu::VodavaVozazu::LevelText {

/// How a pin goes from point to point of its path.
NAMED_ENUM(Curve, Smooth, Loose, Bezier, Straight)

/// The kinds of targets, as in `HittableTarget::SkinType`.
NAMED_ENUM(TargetKind, None = -1, Star, Ring)

// Places are [y, z]: up, and to the player's left.

/// Stands still, or begins where its path or its track does.
struct Pin {
  int id = 0;
  float y = 0, z = 0;
  int group = 0;              // pins of one group let go together
  std::vector<Vector2> path;  // it travels along it by itself
  Curve curve = Curve::Smooth;
  bool isClosed = false;
  std::vector<Vector2> track;          // the player can drag it from one end to the other
  TargetKind lock = TargetKind::None;  // holds its band until a target of that kind is hit
  bool isBlocked = false;  // a padlock holds its highest band, which has to leave by its other pins
  Vector2 Place() const { return !path.empty() ? path[0] : !track.empty() ? track[0] : Vector2(y, z); }
  FIELDS(id, y, z, group, path, curve, isClosed, track, lock, isBlocked)
};

struct Band {
  int id = 0;
  int collection = 0;  // red, yellow, green, blue
  int layer = 0;       // 0 lies on the board, higher ones nearer to the player
  std::vector<int> pins;
  float tilt = 0;  // degrees about its long axis, with two pins
  FIELDS(id, collection, layer, pins, tilt)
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

/// Has to be hit by a thrown band, or the level is lost.
struct Target {
  int id = 0;
  TargetKind kind = TargetKind::Star;
  float y = 0, z = 0;
  std::vector<Vector2> track;  // the player can drag it from one end, where it begins, to the other
  FIELDS(id, kind, y, z, track)
};

/// Turns a band that flies through it into more, or takes some away.
struct Gate {
  int id = 0;
  int change = 1;
  float y = 0, z = 0;
  float turn = 0;  // bands fly through it upwards or downwards; counterclockwise from there
  std::vector<Vector2> path;
  float speed = 1;
  FIELDS(id, change, y, z, turn, path, speed)
};

/// A thing that lies under the bands and is opened when they are gone.
struct ZipItem {
  int id = -1;  // of `ZipPuzzleConfig`
  float y = 0, z = 0;
  float scale = 1;
  FIELDS(id, y, z, scale)
};

/// The dish travels over the board, there and back.
struct Dish {
  std::vector<Vector2> path;
  float seconds = 3;  // for each way
  FIELDS(path, seconds)
};

struct Level {
  std::string like;  // another level, which has all that isn't said here
  std::string name, idea;
  LevelFlags flags = LevelFlags::None;  // that don't follow from what it holds: Big, Long, Tutorial,
                                        // RotateLevel, NeonRubbers
  std::vector<Pin> pins;
  std::vector<Band> bands;
  std::vector<Zone> colorZones, blackHoles;
  std::vector<Target> targets;
  std::vector<Gate> gates;
  std::vector<Vector2> gems, bigGems;  // a big one is worth five
  std::vector<std::vector<int>>
      parts;  // the pins of each board that the player comes to, if there are several
  ZipItem zipItem;
  Dish dish;
  std::vector<Vector2> AllGems() const;
  FIELDS(like, name, idea, flags, pins, bands, colorZones, blackHoles, targets, gates, gems, bigGems, parts,
         zipItem, dish)
};

/// Whether the band points at it with any two of its pins: the ring flies over the pin that it leaves last.
bool CanHit(const Level& level, const Band& band, const Target& target);

/// How far things reach that rings fly into.
constexpr int highestLayer = 8;

/// Throws an `Engine::DataError` that lists all mistakes. A level with bands on pins that it doesn't have
/// can't be played, so it is refused even where other mistakes are forgiven.
Level Load(const std::string& file);
Level Read(const Engine::Data& data);
LevelData ToRecord(const Level& level);

}  // namespace Vadirivu::VodavaVozazu::LevelText
