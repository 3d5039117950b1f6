#pragma once

#include "puzzle/rules/sweep.h"

namespace Vadirivu::VodavaVozazu::Rules {

/// How near the middle of a flying ring comes to what it touches, and how far it flies until it is collected.
constexpr float ringRadius = 0.45f, targetRadius = 0.6f, gemRadius = 0.4f, throwLength = 3.6f;
constexpr Vector2 gateSize{2, 0.3f};
constexpr float bounceDistance = 0.59f;  // between the middles of a ring and of a band's tube

/// Over the pin that its band leaves last, away from the one before.
struct Flight {
  Vector2 start{0}, direction{0};
  float length = throwLength;

  Vector2 At(float along) const { return start + direction * along; }
};
Flight Throw(Vector2 before, Vector2 last);

/// What takes or changes each ring that touches it: a hole, a basket or a gate.
struct Field {
  Vector2 place{0}, size{1};
  Vector2 along{1, 0};  // of its width
  bool isRound = false;
};
float DistanceToField(const Field& field, Vector2 place);

/// A ring meets only bands of its own layer.
inline bool IsLevel(float height, float other) {
  return std::abs(height - other) < 0.27f;
}
/// How far it comes until it bounces off a band. Where it flies from there, nobody can foresee.
std::optional<float> Bounces(const Flight& flight, const Line& line);
std::optional<float> Enters(const Flight& flight, const Field& field);
/// Whether it touches something round.
bool Hits(const Flight& flight, Vector2 place, float radius);

}  // namespace Vadirivu::VodavaVozazu::Rules
