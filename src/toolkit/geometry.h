#pragma once

#include <optional>
#include <span>

#include "engine/scene/scene.h"

namespace Vadirivu {

using Engine::Vector2, Engine::Vector3;

/// Wraps a number into a range, both ends included: 3 becomes 0 in 0 to 2, and -1 becomes 2.
int ClampLooped(int value, int min, int max);
/// The upper end excluded. What lies below the range stays there.
float ClampLooped(float value, float min, float maxExcluded);
/// How much of a loss a value can take without falling below a limit.
template <class Number>
Number RemoveMaxAllowedValue(Number value, Number maxToRemove, Number stopRemovingAtValue) {
  return value - maxToRemove < stopRemovingAtValue ? value - stopRemovingAtValue : maxToRemove;
}
/// Limits an angle, in degrees, that may have gone round once.
float ClampAngle(float angle, float min, float max);
/// To more than -180, up to 180.
float To180Deg(float angle);
/// From 0 to 360; both stay as they are.
float To360Deg(float angle);
/// The shortest turn from one angle to the other.
float DeltaAngle(float from, float to);

/// How far a point is on its way from a to b, by its distance from a: 0 to 1.
template <class Vector>
float InverseLerp(const Vector& a, const Vector& b, const Vector& value) {
  float length = glm::distance(a, b);
  return length > 0 ? std::clamp(glm::distance(a, value) / length, 0.f, 1.f) : 0;
}
/// A vector of another length, unless it has none.
template <class Vector>
Vector WithLength(const Vector& vector, float length) {
  float current = glm::length(vector);
  return current > 1e-5f ? vector * (std::abs(length) / current) : vector;
}
/// The same with so much more length; more than all of it taken away turns the vector round.
template <class Vector>
Vector IncLength(const Vector& vector, float more) {
  float current = glm::length(vector);
  return current > 1e-5f ? vector * ((current + more) / current) : vector;
}
/// 0 instead of infinity.
template <class Value>
Value DivOnInfinity(const Value& value, float by) {
  return by == 0 ? Value(0) : value / by;
}
/// The ends may come in any order; both are included.
inline bool InBetween(float value, float a, float b) {
  return std::min(a, b) <= value && value <= std::max(a, b);
}
/// The nearest point on the line through an origin along a direction, which needs no length of 1.
inline Vector3 Project(const Vector3& vector, const Vector3& onNormal, const Vector3& origin) {
  return origin + onNormal * DivOnInfinity(glm::dot(vector - origin, onNormal), glm::dot(onNormal, onNormal));
}
template <class Vector>
Vector ClampMagnitude(const Vector& vector, float min, float max) {
  return WithLength(vector, std::clamp(glm::length(vector), min, max));
}

inline bool IsZero(const Vector3& vector) {
  return glm::length(vector) < 1e-5f;
}
/// Limits one part: 0 is x.
template <class Vector>
Vector ClampAxis(Vector vector, int axis, float min, float max) {
  vector[axis] = std::clamp(vector[axis], min, max);
  return vector;
}
/// 2.1 becomes 3, and -1.5 becomes 0.
inline int RoundToMaxInt(float value) {
  float whole = std::trunc(value);
  return static_cast<int>(whole) + (value != whole);
}

inline Vector3 WithX(Vector3 vector, float x) {
  return vector.x = x, vector;
}
inline Vector3 WithY(Vector3 vector, float y) {
  return vector.y = y, vector;
}
inline Vector3 WithZ(Vector3 vector, float z) {
  return vector.z = z, vector;
}

// The plane of the boards: the picture's x is the world's z.
inline Vector2 ToZY(const Vector3& point) {
  return {point.z, point.y};
}
inline Vector3 FromZY(const Vector2& point) {
  return {0, point.y, point.x};
}
// The ground.
inline Vector2 ToXZ(const Vector3& point) {
  return {point.x, point.z};
}

// From the anchor of a rectangle, and from the lower left corner of the one that holds it.
inline Vector2 ConvertAnchoredToAbsolutePosition(const Vector2& anchor, const Vector2& anchoredPosition,
                                                 const Vector2& parentSize) {
  return anchoredPosition + anchor * parentSize;
}
inline Vector2 ConvertAbsoluteToAnchoredPosition(const Vector2& anchor, const Vector2& absolutePosition,
                                                 const Vector2& parentSize) {
  return absolutePosition - anchor * parentSize;
}

/// Where two endless lines cross; at infinity when they never do.
bool RayToRay(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2,
              Vector2& crossPoint);
/// The same for lines that end, their ends included. The point is that of the endless ones.
bool LineToLine(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2,
                Vector2& crossPoint);
/// Also true for lines that only touch, and for those that lie apart on one line.
bool CanIntersectSegments(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2);

/// From a target to a point behind it.
inline Vector3 CalculateOffset(float distanceFromTarget, const Engine::Quaternion& rotation) {
  return rotation * Vector3(0, 0, -distanceFromTarget);
}
Vector2 RandomPointOnUnitCircle();
/// Each part by chance between those of two others.
Vector3 MixRandom(const Vector3& first, const Vector3& second);
/// One of the two parts.
float GetRandomChoice(const Vector2& choices);
/// -1 when there are no points.
int ReturnNearestIndex(std::span<const Vector3> points, const Vector3& destination);

/// Where a transform stands, for later.
struct TransformValues {
  Vector3 position{0}, localPosition{0}, lossyScale{1}, localScale{1};
  Engine::Quaternion rotation{1, 0, 0, 0}, localRotation{1, 0, 0, 0};

  TransformValues() = default;
  explicit TransformValues(const Engine::Transform& transform);
  void ApplyLocalValues(Engine::Transform& transform) const;
  void ApplyGlobalValues(Engine::Transform& transform) const;  // not the scale
};

/// Somewhere on its ground, which is as large as its scale.
Vector3 GetRandomPositionByScale(const Engine::Transform& transform);
inline Vector3 ProjectOnPlane(const Engine::Transform& transform, const Vector3& center,
                              const Vector3& normal) {
  return transform.Position() - Project(transform.Position(), normal, center) + center;
}
/// The box round all colliders that are still there.
template <class Colliders>
Engine::Bounds GetBounds(const Colliders& colliders) {
  std::optional<Engine::Bounds> all;
  for (auto& collider : colliders) {
    if (!collider) continue;
    if (!all) all = collider->Bounds();
    all->Encapsulate(collider->Bounds());
  }
  return all.value_or(Engine::Bounds{});
}
/// The scale that it has in the world. Where its parent has none, it keeps its own.
void SetWorldScale(Engine::Transform& transform, const Vector3& scale);
/// World place and local scale.
void CopyTo(const Engine::Transform& from, Engine::Transform& to);
void ResetLocal(Engine::Transform& transform);
/// Keeps one where the other is, from now on. For a particle effect that stays behind for a moment.
Engine::Task<> FollowCo(Engine::Ref<Engine::Transform> follower, Engine::Ref<Engine::Transform> followed,
                        float seconds);

}  // namespace Vadirivu
