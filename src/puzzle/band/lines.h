#pragma once

#include "puzzle/band/parts.h"

// The straight stretches of all bands on the board, for whatever runs into them: contracting bands, flying
// rings, fingers. They are flat: everything is measured on the board, and the height above it decides who
// meets whom.
namespace Vadirivu::VodavaVozazu::Rubber::Physics {

using Engine::Vector2;

inline Vector2 OnBoard(const Vector3& position) {
  return {position.z, position.y};
}
/// Toward the player.
inline float Height(const Vector3& position) {
  return -position.x;
}

class Line : public ITag {
 public:
  Vector2 from{0}, to{0};
  float height = 0;
  static constexpr float radius = 0.12f;
};

/// All that are on the board now. They come and go with every change of a band: take none to the next frame.
std::span<Line* const> Lines();
void AddLine(Line& line);
void RemoveLine(Line& line);

/// How far along a ray (of length 1) it enters the line; nothing when it starts inside or reaches it only
/// beyond its end.
std::optional<float> Meets(const Line& line, Vector2 origin, Vector2 direction, float reach);
float Distance(const Line& line, Vector2 place);

/// The line that lies nearest to a place, within a distance and not below a height; nothing when there is
/// none.
Line* FindLine(Vector2 place, float within, float fromHeight = -1e9f);

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
