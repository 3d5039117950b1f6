#pragma once

#include "engine/render/camera.h"
#include "framework/activatable.h"

// The camera through which the game is seen. Features get it as this, read it and convert points with it:
//
//   auto key = camera.WorldToViewportPoint(pin.Position());

namespace Engine {
class Canvas;
}

namespace Vadirivu {

/// Everything is read from the engine's camera at the moment of the call; without one all answers are zero.
class IMainCamera : public IActivatable {
 public:
  /// Nothing when there is none.
  virtual Engine::Camera* EngineCamera() const { return nullptr; }

  float NearClipPlane() const { return Read(&Engine::Camera::nearPlane); }
  float FarClipPlane() const { return Read(&Engine::Camera::farPlane); }
  float FoV() const { return Read(&Engine::Camera::fieldOfView); }
  Vector3 Position() const;
  Quaternion Rotation() const;
  Vector3 Forward() const;

  Color BackgroundColor() const;
  void SetBackgroundColor(const Color& color);

  // Screen points are pixels from the lower left, viewport points run from 0 to 1; their z is the distance in
  // front.
  Vector3 WorldToScreenPoint(const Vector3& point) const {
    return Convert(&Engine::Camera::WorldToScreen, point);
  }
  Vector3 WorldToViewportPoint(const Vector3& point) const {
    return Convert(&Engine::Camera::WorldToViewport, point);
  }
  Vector3 ViewportToWorldPoint(const Vector3& point) const {
    return Convert(&Engine::Camera::ViewportToWorld, point);
  }
  Vector3 ScreenToWorldPoint(const Vector3& point) const {
    return Convert(&Engine::Camera::ScreenToWorld, point);
  }
  Vector3 ViewportToScreenPoint(const Vector3& point) const;
  Vector3 ScreenToViewportPoint(const Vector3& point) const;
  Engine::Ray ScreenPointToRay(const Vector2& point) const;
  Engine::Ray ViewportPointToRay(const Vector2& point) const;

  /// The canvas stands before this camera.
  void RegisterCameraInCanvas(Engine::Canvas& canvas) const;

 private:
  float Read(float Engine::Camera::* value) const {
    auto* camera = EngineCamera();
    return camera ? camera->*value : 0;
  }
  Vector3 Convert(Vector3 (Engine::Camera::*convert)(const Vector3&) const, const Vector3& point) const {
    auto* camera = EngineCamera();
    return camera ? (camera->*convert)(point) : Vector3(0);
  }

  Color _noneColor{0, 0, 0, 0};
};

template <class TInData = NoneData>
using IMainCameraProcessor = IModuleProcessor<TInData, IMainCamera>;

/// Switches the engine's camera on and off with itself. Data ties `camera`.
template <class IProcessor>
class DefaultMainCameraProcessorBase : public ActivatableProcessorBase<IProcessor> {
 public:
  Engine::Camera* EngineCamera() const override { return camera ? &*camera : nullptr; }

 protected:
  void OnActivate() override { camera->SetEnabled(true); }
  void OnDeactivate() override { camera->SetEnabled(false); }

  Ref<Engine::Camera> camera;
  FIELDS(camera)
};

/// A transform that others may read and follow, but not move. An empty one reads as a place at the origin.
using ReadOnlyTransform = Ref<const Transform>;

/// The one nearest to a place; of equally near ones the last.
ReadOnlyTransform GetCloser(std::span<const ReadOnlyTransform> transforms, const Vector3& place);

}  // namespace Vadirivu
