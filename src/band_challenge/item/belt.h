#pragma once

#include <optional>

#include "engine/render/mesh.h"

namespace Vadirivu::RubberChallenge {

/// The part of a thing that bands go round. Its axis is up.
struct Belt {
  int count = 56;                  // places; later bands share the last one
  float height = 0, width = 0.6f;  // of its middle, and how far it reaches up and down
  float tilt = 9;                  // degrees, at most
  float thickness = 0.13f;         // of a band that lies there
  float bandRadius = 1.6f;         // of the stretched band, which is wider than any thing
  FIELDS(count, height, width, tilt, thickness, bandRadius)
};

struct Pose {
  Vector3 Position{0};
  Quaternion Rotation{1, 0, 0, 0};
  Vector3 Scale{1};
};
Pose Mix(const Pose& from, const Pose& to, float t);

/// Where a band lies, as the thing sees it: on the untouched thing, and on the squeezed one.
struct RubberData {
  Pose Start, End;
};
/// Measured on the mesh, so no place is set by hand and each band touches. Each one is measured when its band
/// comes: all at once would take longer than a frame.
class BandPlaces {
 public:
  BandPlaces(const Engine::Mesh& mesh, const Belt& belt);
  /// Later bands share the last place.
  const RubberData& At(int index);

 private:
  struct Place {
    float along, below;  // how far up on the belt, and how high it lies on others
    std::optional<RubberData> measured;
  };
  const Engine::Mesh& _mesh;
  const Belt& _belt;
  std::vector<Vector3> _corners;
  std::vector<Place> _places;
};

}  // namespace Vadirivu::RubberChallenge
