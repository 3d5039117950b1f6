/*
 * Turns points of the world into places in the picture and back, once as matrices for the graphics
 * card and once as plain arithmetic for the game. Both ways rest on `HalfSize` and apply `shift`
 * alike, so they must change together. Cameras and lights enter a list of live ones when enabled
 * and leave it when disabled; `Main` picks from it.
 */
#include "engine/render/camera.h"

#include <algorithm>

#include "engine/platform/screen.h"

namespace Engine {

/// Half of what the camera sees at a distance, in the world.
static Vector2 HalfSize(const Camera& camera, float distance) {
  float high = camera.isOrthographic ? camera.orthographicSize
                                     : distance * std::tan(glm::radians(camera.fieldOfView) / 2);
  return {high * Screen::Get().Aspect(), high};
}

/// A point right at the camera has no direction.
static float Seen(float distance) {
  // Keeps the division in `WorldToViewport` finite. Other distances keep their sign.
  return std::abs(distance) < 1e-6f ? 1e-6f : distance;
}

void Camera::OnEnable() {
  LiveOnes<Camera>().push_back(this);
}
void Camera::OnDisable() {
  std::erase(LiveOnes<Camera>(), this);
}

Camera& Camera::Main() {
  auto& all = LiveOnes<Camera>();
  // Of equal orders, the one that stands first in the list wins.
  auto first = std::ranges::min_element(all, {}, &Camera::order);
  return first == all.end() ? None<Camera>() : **first;
}

Matrix Camera::ToView() const {
  auto& transform = Object().transform;
  auto toLocal = glm::mat4_cast(glm::inverse(transform.Rotation()));
  // The last column is still (0, 0, 0, 1) here, so this yields the camera's position negated and
  // turned, with w at 1.
  toLocal[3] = toLocal * Vector4(-transform.Position(), 1);
  for (int i = 0; i < 4; ++i) toLocal[i].z = -toLocal[i].z;  // the graphics card is right-handed
  return toLocal;
}

Matrix Camera::Projection() const {
  auto half = HalfSize(*this, nearPlane);
  float depth = farPlane - nearPlane;
  Matrix projection(0);
  if (isOrthographic) {
    projection[0][0] = 1 / half.x;
    projection[1][1] = 1 / half.y;
    projection[2][2] = -2 / depth;
    projection[3] = {-2 * shift.x, -2 * shift.y, -(farPlane + nearPlane) / depth, 1};
  } else {
    projection[0][0] = nearPlane / half.x;
    projection[1][1] = nearPlane / half.y;
    // Multiplied by z and divided by w, which is -z, this moves the picture by -2 * shift, as in
    // the other branch. A shift of 0.1 is -0.2 in a range of 2, the 0.1 that `WorldToViewport`
    // subtracts.
    projection[2] = {2 * shift.x, 2 * shift.y, -(farPlane + nearPlane) / depth, -1};
    projection[3][2] = -2 * farPlane * nearPlane / depth;
  }
  return projection;
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
  auto& transform = Object().transform;
  auto seen = glm::inverse(transform.Rotation()) * (point - transform.Position());
  auto place = Vector2(seen) / (2.f * HalfSize(*this, Seen(seen.z))) + 0.5f - shift;
  return {place, seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
  auto& transform = Object().transform;
  // Undoes `WorldToViewport` step by step. In perspective, a z of 0 gives the camera's own
  // position for any place.
  auto place = (Vector2(point) - 0.5f + shift) * 2.f * HalfSize(*this, point.z);
  return transform.Position() + transform.Rotation() * Vector3(place, point.z);
}

Vector3 Camera::ScreenToViewport(const Vector3& point) {
  return {Vector2(point) / Screen::Get().Size(), point.z};
}
Vector3 Camera::ViewportToScreen(const Vector3& point) {
  return {Vector2(point) * Screen::Get().Size(), point.z};
}
Vector3 Camera::WorldToScreen(const Vector3& point) const {
  return ViewportToScreen(WorldToViewport(point));
}
Vector3 Camera::ScreenToWorld(const Vector3& point) const {
  return ViewportToWorld(ScreenToViewport(point));
}

Ray Camera::ViewportRay(const Vector2& point) const {
  // Two depths give the direction for both kinds: parallel rays when orthographic, spreading ones
  // in perspective.
  auto from = ViewportToWorld({point, nearPlane}), to = ViewportToWorld({point, farPlane});
  return {from, Normalized(to - from)};
}
Ray Camera::ScreenRay(const Vector2& point) const {
  return ViewportRay(point / Screen::Get().Size());
}

void Light::OnEnable() {
  LiveOnes<Light>().push_back(this);
}
void Light::OnDisable() {
  std::erase(LiveOnes<Light>(), this);
}

const Light& Light::Main() {
  auto& all = LiveOnes<Light>();
  return all.empty() ? None<Light>() : *all.front();
}

Vector3 Light::Direction() const {
  static const auto overBoard = Normalized(Vector3(1, -0.62f, -0.42f));
  return IsLive() ? Object().transform.Forward() : overBoard;
}

static const NamedComponent<Camera> camera("Camera");
static const NamedComponent<Light> light("Light");

}  // namespace Engine
