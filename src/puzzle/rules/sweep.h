#pragma once

#include <optional>
#include <span>

#include "engine/core/vector.h"

// The rules of the board stand in this folder as plain functions: no scene, no time, no signals. The game
// plays by them, and so does the tool that solves levels.
namespace Vadirivu::VodavaVozazu::Rules {

using Engine::Vector2, Engine::Vector3;

inline Vector2 OnBoard(const Vector3& position) {
  return {position.z, position.y};
}
/// Toward the player.
inline float Height(const Vector3& position) {
  return -position.x;
}

inline float Cross(const Vector2& a, const Vector2& b) {
  return a.x * b.y - a.y * b.x;
}

/// A straight stretch of a band. Lines are flat: everything is measured on the board, and the height above it
/// decides who meets whom.
struct Line {
  Vector2 from{0}, to{0};
  float height = 0;
  static constexpr float radius = 0.12f;
};

/// How far along a ray (of length 1) it enters the line; nothing when it starts inside or reaches it only
/// beyond its end.
std::optional<float> Meets(const Line& line, Vector2 origin, Vector2 direction, float reach,
                           float radius = Line::radius);
float Distance(const Line& line, Vector2 place);

struct Segment {
  Vector3 from, to;
  Vector3 At(float t) const { return glm::mix(from, to, t); }
};
struct Hit {
  Vector3 place{0};  // where the point would hang
  Line* line = nullptr;
};

constexpr float rayOffset = -0.1f;  // where a ray begins, along it

/// Which of these lines would a band run into if it let go of a pin? Rays search the area that it would
/// leave, from its bend round the pin to the straight line between its neighbours.
///
/// A band catches only on bands that lie higher. So the topmost band can always go, and no two bands can hold
/// each other or wait for each other.
Hit Sweep(std::span<Line* const> lines, const Segment& bend, const Segment& chord, float offset = rayOffset);

}  // namespace Vadirivu::VodavaVozazu::Rules
