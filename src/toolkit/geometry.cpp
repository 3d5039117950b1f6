/*
 * Helpers for wrapped numbers and angles, crossing lines, chance and transforms. They keep no
 * state of their own; the random ones draw from the engine's shared generator. The angle limits
 * rest on DeltaAngle and To180Deg, and the test for lines that end first asks RayToRay for the
 * crossing of the endless ones.
 */
#include "toolkit/geometry.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "engine/core/random.h"

namespace Vadirivu {

int ClampLooped(int value, int min, int max) {
  int range = max + 1 - min;
  if (range <= 0) return value;
  // The rest takes the sign of the dividend, so values below min need one more range: 4 in 5 to 7
  // gives -1 % 3 = -1, then 2, and so 7.
  int rest = (value - min) % range;
  return min + (rest < 0 ? rest + range : rest);
}
float ClampLooped(float value, float min, float maxExcluded) {
  return std::fmod(value - min, maxExcluded - min) + min;
}

float To180Deg(float angle) {
  // Halves go to the even multiple, so 540 gives -180 here, which the next line turns into 180.
  angle = std::remainder(angle, 360.f);
  return angle <= -180 ? angle + 360 : angle;
}
float To360Deg(float angle) {
  if (angle >= 0 && angle <= 360) return angle;
  float rest = std::fmod(angle, 360.f);
  // A positive full turn ends at 360 and a negative one at 0: 720 gives 360, and -90 gives 270.
  return rest < 0 || (rest == 0 && angle > 0) ? rest + 360 : rest;
}
float DeltaAngle(float from, float to) {
  return To180Deg(to - from);
}

float ClampAngle(float angle, float min, float max) {
  // An angle outside is first tried one turn away: in -30 to 30, 350 becomes -10 and is accepted.
  bool isOutside = angle < min || angle > max;
  if (isOutside && min < 0 && max > 0) {
    angle -= 360;
  } else if (isOutside && min > 0) {
    angle += 360;
  } else {
    return std::clamp(angle, min, max);
  }
  if (angle >= min && angle <= max) return angle;
  // Still outside, so the end with the shorter turn wins: in -30 to 30, -40 has become -400, which
  // is 10 from min and 70 from max, and gives -30.
  return std::abs(DeltaAngle(angle, min)) < std::abs(DeltaAngle(angle, max)) ? min : max;
}

bool RayToRay(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2,
              Vector2& crossPoint) {
  crossPoint = Vector2(std::numeric_limits<float>::infinity());
  auto a = a2 - a1, b = b2 - b1;
  float across = a.x * b.y - a.y * b.x;
  if (across == 0) return false;
  auto between = b1 - a1;
  // The quotient is the share of a at which the lines cross. For a from (0, 0) to (2, 0) and b
  // from (1, -1) to (1, 1) it is 2 / 4, so the point is (1, 0).
  crossPoint = a1 + a * ((between.x * b.y - between.y * b.x) / across);
  return true;
}

bool LineToLine(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2,
                Vector2& crossPoint) {
  if (!RayToRay(a1, a2, b1, b2, crossPoint)) return false;
  auto isOn = [&](const Vector2& start, const Vector2& end) {
    auto line = end - start;
    // 0 at the start and 1 at the end. A line whose ends coincide was already turned away by
    // RayToRay, as its across is 0.
    float place = glm::dot(crossPoint - start, line) / glm::dot(line, line);
    return place >= 0 && place <= 1;
  };
  return isOn(a1, a2) && isOn(b1, b2);
}

/// False only when both ends of b lie truly on one side of a.
static bool CanLineIntersectSegment(const Vector2& a1, const Vector2& a2, const Vector2& b1,
                                    const Vector2& b2) {
  auto line = a2 - a1;
  auto sideOf = [&](const Vector2& point) { return line.x * (point.y - a1.y) - (point.x - a1.x) * line.y; };
  float first = sideOf(b1), second = sideOf(b2);
  return !(first > 0 && second > 0) && !(first < 0 && second < 0);
}
bool CanIntersectSegments(const Vector2& a1, const Vector2& a2, const Vector2& b1, const Vector2& b2) {
  // One direction isn't enough: the endless line through (0, 0) and (1, 0) parts the ends (5, -1)
  // and (5, 1), but both of its own points lie on one side of the other line.
  return CanLineIntersectSegment(a1, a2, b1, b2) && CanLineIntersectSegment(b1, b2, a1, a2);
}

Vector2 RandomPointOnUnitCircle() {
  float angle = Engine::Random::Get().Float(0, 2 * std::numbers::pi_v<float>);
  return {std::sin(angle), std::cos(angle)};
}

Vector3 MixRandom(const Vector3& first, const Vector3& second) {
  Vector3 mixed;
  for (int i = 0; i < 3; ++i) mixed[i] = Engine::Random::Get().Float(first[i], second[i]);
  return mixed;
}
float GetRandomChoice(const Vector2& choices) {
  return Engine::Random::Get().Float() >= 0.5f ? choices.x : choices.y;
}
int ReturnNearestIndex(std::span<const Vector3> points, const Vector3& destination) {
  auto nearest =
      std::ranges::min_element(points, {}, [&](auto& point) { return glm::distance(point, destination); });
  // Without points the search gives the end, whose index would be 0 and look like a hit.
  return points.empty() ? -1 : static_cast<int>(nearest - points.begin());
}
Vector3 GetRandomPositionByScale(const Engine::Transform& transform) {
  auto half = transform.LocalScale() * Vector3(0.5f, 0, 0.5f);
  return transform.Position() + MixRandom(-half, half);
}

TransformValues::TransformValues(const Engine::Transform& transform)
    : position(transform.Position()),
      localPosition(transform.LocalPosition()),
      lossyScale(transform.Scale()),
      localScale(transform.LocalScale()),
      rotation(transform.Rotation()),
      localRotation(transform.LocalRotation()) {}

void TransformValues::ApplyLocalValues(Engine::Transform& transform) const {
  transform.SetLocalPosition(localPosition);
  transform.SetLocalRotation(localRotation);
  transform.SetLocalScale(localScale);
}
void TransformValues::ApplyGlobalValues(Engine::Transform& transform) const {
  transform.SetPosition(position);
  transform.SetRotation(rotation);
}

void SetWorldScale(Engine::Transform& transform, const Vector3& scale) {
  auto before = transform.LocalScale();
  // With a local scale of 1, the world scale read next is what the surroundings contribute. If
  // that is 2 and 3 is wanted, the local scale becomes 1.5.
  transform.SetLocalScale(Vector3(1));
  auto around = transform.Scale();  // of a turned one other than that of its parent
  for (int i = 0; i < 3; ++i)
    if (around[i] > 0) before[i] = scale[i] / around[i];
  transform.SetLocalScale(before);
}

void CopyTo(const Engine::Transform& from, Engine::Transform& to) {
  to.SetPosition(from.Position());
  to.SetRotation(from.Rotation());
  to.SetLocalScale(from.LocalScale());
}

void ResetLocal(Engine::Transform& transform) {
  TransformValues().ApplyLocalValues(transform);
}

Engine::Task<> FollowCo(Engine::Ref<Engine::Transform> follower, Engine::Ref<Engine::Transform> followed,
                        float seconds) {
  // Both references are tested again after each wait, since either object may go while this is
  // suspended.
  for (; seconds > 0 && follower && followed; seconds -= Engine::FrameLoop::Get().Delta()) {
    follower->SetPosition(followed->Position());
    co_await Engine::NextFrame();
  }
}

}  // namespace Vadirivu
