#pragma once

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
/// Measured on the mesh, so no place is set by hand and each band touches.
std::vector<RubberData> PlaceBands(const Engine::Mesh& mesh, const Belt& belt);

}  // namespace Vadirivu::RubberChallenge
