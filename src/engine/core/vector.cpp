/*
 * Colour, rotation, box and ray arithmetic on top of glm, without shared state. Input without a
 * usable direction gets a fixed answer instead of NaN: normalizing a vector that is too short
 * gives zero, and the rotation functions check for that zero and fall back. Euler angles are in
 * degrees, and both conversions must keep to the same order of axes.
 */
#include "engine/core/vector.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine {

// `t` isn't clamped: beyond 0 to 1 the result leaves the range between the two colours.
Color Mix(const Color& from, const Color& to, float t) {
  auto mix = [t](float a, float b) { return a + (b - a) * t; };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

bool ParseColor(std::string_view text, Color& color) {
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
  std::uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // Parsing stops at the first character that isn't a hex digit, so the end must be checked too.
  // `color` is left as it was on failure.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Without alpha it is opaque: "#ff8000" becomes 0xff8000ff, so red 1, green 128 / 255, blue 0,
  // alpha 1.
  if (text.size() == 7) bits = bits << 8 | 0xff;
  auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255.f; };
  color = {part(24), part(16), part(8), part(0)};
  return true;
}

Quaternion FromEuler(const Vector3& degrees) {
  auto turn = [](float angle, const Vector3& axis) { return glm::angleAxis(glm::radians(angle), axis); };
  // The rightmost turn applies first: z, then x, then y.
  return turn(degrees.y, {0, 1, 0}) * turn(degrees.x, {1, 0, 0}) * turn(degrees.z, {0, 0, 1});
}

Vector3 ToEuler(const Quaternion& rotation) {
  const auto m = glm::mat3_cast(rotation);  // m[column][row]
  // Rounding may push the sine just past 1, where asin gives NaN.
  float sinX = std::clamp(-m[2][1], -1.f, 1.f);
  Vector3 angles(std::asin(sinX), 0, 0);
  if (std::abs(sinX) < 0.99999f) {
    angles.y = std::atan2(m[2][0], m[2][2]);
    angles.z = std::atan2(m[0][1], m[1][1]);
  } else {  // straight up or down, y and z turn about the same axis
    // z stays 0 and y takes the whole turn.
    angles.y = std::atan2(-m[0][2], m[0][0]);
  }
  angles = glm::degrees(angles);
  // Brings angles into 0 to 360: -30 becomes 330.
  for (int i = 0; i < 3; ++i)
    if (angles[i] < 0) angles[i] += 360;
  return angles;
}

Vector3 Normalized(const Vector3& vector) {
  float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector3(0);
}
Vector2 Normalized(const Vector2& vector) {
  float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector2(0);
}

Quaternion FromTo(const Vector3& from, const Vector3& to) {
  auto a = Normalized(from), b = Normalized(to);
  float cosine = glm::dot(a, b);
  if (a == Vector3(0) || b == Vector3(0) || cosine > 0.999999f) return {1, 0, 0, 0};
  if (cosine < -0.999999f) {  // any axis across will do
    // The x axis, unless `a` lies almost along it, as their cross product would then vanish.
    auto axis = glm::cross(std::abs(a.x) < 0.9f ? Vector3(1, 0, 0) : Vector3(0, 1, 0), a);
    return glm::angleAxis(glm::radians(180.f), Normalized(axis));
  }
  auto axis = glm::cross(a, b);
  // Normalizing halves the angle: for x to y the cosine is 0 and the axis (0, 0, 1), which gives a
  // 90 degree turn about z.
  return glm::normalize(Quaternion(1 + cosine, axis.x, axis.y, axis.z));
}

Quaternion LookRotation(const Vector3& forward, const Vector3& up) {
  auto z = Normalized(forward);
  if (z == Vector3(0)) return {1, 0, 0, 0};
  auto x = Normalized(glm::cross(up, z));
  // `up` is parallel to `forward` or zero, so it can't fix the roll; the shortest turn is taken.
  if (x == Vector3(0)) return FromTo({0, 0, 1}, z);
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

void Bounds::Encapsulate(const Vector3& point) {
  // The old box stays covered: 0 to 2 with a point at 5 becomes 0 to 5, so centre and extents are
  // 2.5.
  auto low = glm::min(Min(), point), high = glm::max(Max(), point);
  center = (low + high) * 0.5f;
  extents = (high - low) * 0.5f;
}

void Bounds::Encapsulate(const Bounds& other) {
  Encapsulate(other.Min());
  Encapsulate(other.Max());
}

bool Bounds::Contains(const Vector3& point) const {
  return glm::all(glm::lessThanEqual(glm::abs(point - center), extents));
}

bool Ray::Meets(const Vector3& pointOfPlane, const Vector3& normal, float& distance) const {
  float slope = glm::dot(direction, normal);
  distance = 0;
  if (std::abs(slope) < 1e-6f) return false;
  // Counted in lengths of `direction`: from height 10 straight down by 1 to a floor at 0 it is -10
  // / -1 = 10. A plane behind the origin gives a negative value and no hit.
  distance = glm::dot(pointOfPlane - origin, normal) / slope;
  return distance > 0;
}

bool Ray::Meets(const Bounds& box, float& distance) const {
  // Starting at 0 makes a ray from inside the box meet it at distance 0, and rules out boxes
  // behind.
  float nearest = 0, farthest = std::numeric_limits<float>::max();
  for (int i = 0; i < 3; ++i) {
    float low = box.Min()[i] - origin[i], high = box.Max()[i] - origin[i];
    if (std::abs(direction[i]) < 1e-9f) {
      // Parallel to these two sides, the ray can only meet the box if it starts between them.
      if (low > 0 || high < 0) return false;
      continue;
    }
    low /= direction[i], high /= direction[i];
    // A negative direction reaches the high side first.
    if (low > high) std::swap(low, high);
    nearest = std::max(nearest, low), farthest = std::min(farthest, high);
  }
  distance = nearest;
  // The ray hits if there is a stretch where it is between the sides on all three axes at once.
  return nearest <= farthest;
}

}  // namespace Engine
