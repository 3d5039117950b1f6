#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/core/fields.h"

// Axes are left-handed: x right, y up, z forward. Only the view, the projection and the winding of triangles
// depend on that.

namespace Engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix = glm::mat4;

/// Of the screen, 0 to 1: nothing converts it. Data writes "#ff8800" or "#ff8800cc", or four numbers.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  Color operator*(const Color& tint) const { return {r * tint.r, g * tint.g, b * tint.b, a * tint.a}; }
};
Color Mix(const Color& from, const Color& to, float t);
/// "#ff8800"; false when it is no colour.
bool ParseColor(std::string_view text, Color& color);

/// Degrees, applied z, then x, then y. Read back as 0 to 360.
Quaternion FromEuler(const Vector3& degrees);
Vector3 ToEuler(const Quaternion& rotation);
/// Forward of zero gives no rotation; up along forward is replaced by the shortest way.
Quaternion LookRotation(const Vector3& forward, const Vector3& up = {0, 1, 0});
/// The shortest rotation from one direction to another.
Quaternion FromTo(const Vector3& from, const Vector3& to);
/// Zero when it is too short to have a direction.
Vector3 Normalized(const Vector3& vector);
Vector2 Normalized(const Vector2& vector);

/// An axis-aligned box.
struct Bounds {
  Vector3 center{0}, extents{0};  // extents are half its size
  Vector3 Min() const { return center - extents; }
  Vector3 Max() const { return center + extents; }
  void Encapsulate(const Vector3& point);
  void Encapsulate(const Bounds& other);
  bool Contains(const Vector3& point) const;
  bool operator==(const Bounds&) const = default;
  FIELDS(center, extents)
};

struct Ray {
  Vector3 origin{0}, direction{0, 0, 1};
  Vector3 At(float distance) const { return origin + direction * distance; }
  /// The distance to a plane, behind the origin below 0. False and 0 when the ray runs along it.
  bool Meets(const Vector3& pointOfPlane, const Vector3& normal, float& distance) const;
  /// A box may be flat.
  bool Meets(const Bounds& box, float& distance) const;
};

inline void Visit(FieldVisitor& visitor, Vector2& value) {
  visitor.Floats(&value.x, 2);
}
inline void Visit(FieldVisitor& visitor, Vector3& value) {
  visitor.Floats(&value.x, 3);
}
inline void Visit(FieldVisitor& visitor, Vector4& value) {
  visitor.Floats(&value.x, 4);
}
inline void Visit(FieldVisitor& visitor, Color& value) {
  visitor.Color(&value.r);
}

}  // namespace Engine
