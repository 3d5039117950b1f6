/*
 * Turns raw draws of one shared generator into floats, whole numbers and points, so the order of
 * calls decides what a seed gives.
 */
#include "engine/core/random.h"

#include <cmath>
#include <numbers>

namespace Engine {

Random& Random::Get() {
  static Random random;
  return random;
}

// Written out, as the library's distributions differ between machines.
float Random::Float(float from, float to) {
  // 24 bits fit a float exactly, and the largest, 16777215, gives 1, so both ends can come up.
  return from + (to - from) * (static_cast<float>(_engine() >> 8) / 16777215.f);
}

int Random::Int(int from, int to) {
  // No draw is used up here.
  if (to <= from) return from;
  auto count = static_cast<std::uint64_t>(static_cast<std::int64_t>(to) - from);
  // Scales the draw without a modulo: from 2 to 5, a draw of 2^31 gives 3 * 2^31 >> 32 = 1, so 3.
  return static_cast<int>(from + static_cast<std::int64_t>(_engine() * count >> 32));
}

Vector2 Random::InsideUnitCircle() {
  // The root spreads points evenly over the area; without it they would crowd at the centre.
  float angle = Float(0, 2 * std::numbers::pi_v<float>), radius = std::sqrt(Float());
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vector3 Random::OnUnitSphere() {
  float angle = Float(0, 2 * std::numbers::pi_v<float>), z = Float(-1, 1), radius = std::sqrt(1 - z * z);
  return {radius * std::cos(angle), radius * std::sin(angle), z};
}

Vector3 Random::InsideUnitSphere() {
  return OnUnitSphere() * std::cbrt(Float());
}

}  // namespace Engine
