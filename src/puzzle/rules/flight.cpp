/*
 * Foretells the straight flight that Throw gives a ring, and tests it against bands, fields and
 * round things.
 */
#include "puzzle/rules/flight.h"

namespace Vadirivu::VodavaVozazu::Rules {

Flight Throw(Vector2 before, Vector2 last) {
  return {last, Engine::Normalized(last - before)};
}

std::optional<float> Bounces(const Flight& flight, const Line& line) {
  return Meets(line, flight.start, flight.direction, flight.length, bounceDistance);
}

float DistanceToField(const Field& field, Vector2 place) {
  Vector2 way = place - field.place;
  if (field.isRound) return std::max(glm::length(way) - field.size.x / 2, 0.f);
  // Measured along the field's own axes, so along must have length 1. For size 2 by 0.3, a place
  // 1.5 along from the middle is 0.5 away; inside it is 0.
  Vector2 beside(std::abs(glm::dot(way, field.along)), std::abs(Cross(field.along, way)));
  return glm::length(glm::max(beside - field.size / 2.f, 0.f));
}

std::optional<float> Enters(const Flight& flight, const Field& field) {
  constexpr float step = 0.05f;
  // Tried in steps, so the result can lie up to 0.05 past the first touch.
  for (float along = 0; along < flight.length; along += step)
    if (DistanceToField(field, flight.At(along)) < ringRadius) return along;
  return {};
}

bool Hits(const Flight& flight, Vector2 place, float radius) {
  return Distance({flight.start, flight.At(flight.length)}, place) < ringRadius + radius;
}

}  // namespace Vadirivu::VodavaVozazu::Rules
