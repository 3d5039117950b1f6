/*
 * Passes questions about the view to whatever EngineCamera() returns at that moment and falls back
 * to a neutral value on null, so callers need no check of their own; GetCloser is a separate
 * search that uses no camera.
 */
#include "framework/camera.h"

#include "engine/ui/canvas.h"

namespace Vadirivu {

Vector3 IMainCamera::Position() const {
  auto* camera = EngineCamera();
  return camera ? camera->Object().transform.Position() : Vector3(0);
}
Quaternion IMainCamera::Rotation() const {
  auto* camera = EngineCamera();
  // The fallback is the identity, not zero: turning a vector by it leaves the vector as it is.
  return camera ? camera->Object().transform.Rotation() : Quaternion(1, 0, 0, 0);
}
Vector3 IMainCamera::Forward() const {
  auto* camera = EngineCamera();
  return camera ? camera->Object().transform.Forward() : Vector3(0);
}

Color IMainCamera::BackgroundColor() const {
  auto* camera = EngineCamera();
  return camera ? camera->background : _noneColor;
}
// Without a camera the color lands in _noneColor, where BackgroundColor() finds it again; it isn't
// carried over to a camera that appears later.
void IMainCamera::SetBackgroundColor(const Color& color) {
  auto* camera = EngineCamera();
  (camera ? camera->background : _noneColor) = color;
}

Vector3 IMainCamera::ViewportToScreenPoint(const Vector3& point) const {
  return EngineCamera() ? Engine::Camera::ViewportToScreen(point) : Vector3(0);
}
Vector3 IMainCamera::ScreenToViewportPoint(const Vector3& point) const {
  return EngineCamera() ? Engine::Camera::ScreenToViewport(point) : Vector3(0);
}
Engine::Ray IMainCamera::ScreenPointToRay(const Vector2& point) const {
  auto* camera = EngineCamera();
  return camera ? camera->ScreenRay(point) : Engine::Ray{Vector3(0), Vector3(0)};
}
Engine::Ray IMainCamera::ViewportPointToRay(const Vector2& point) const {
  auto* camera = EngineCamera();
  return camera ? camera->ViewportRay(point) : Engine::Ray{Vector3(0), Vector3(0)};
}

void IMainCamera::RegisterCameraInCanvas(Engine::Canvas& canvas) const {
  // Without a camera the canvas keeps what it had.
  if (auto* camera = EngineCamera()) canvas.camera = *camera;
}

ReadOnlyTransform GetCloser(std::span<const ReadOnlyTransform> transforms, const Vector3& place) {
  const ReadOnlyTransform* closest = nullptr;
  float best = std::numeric_limits<float>::max();
  for (auto& transform : transforms) {
    float distance = glm::distance(transform->Position(), place);
    // Only a greater distance is passed over, so a tie replaces the earlier find: of distances 3,
    // 2, 2 the third wins.
    if (distance > best) continue;
    best = distance;
    closest = &transform;
  }
  return closest ? *closest : ReadOnlyTransform();
}

}  // namespace Vadirivu
