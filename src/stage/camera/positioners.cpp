#include "engine/platform/screen.h"
#include "stage/environment/background.h"

namespace Vadirivu::Sprocklet::Environment::Background {

float VisibleWidth(const Camera::IProcessor& camera, float depth) {
  // Fills nearly the whole width, measured at both edges of the screen.
  auto& main = *camera.main;
  float width = glm::distance(main.ViewportToWorldPoint({0.02f, 0.5f, depth}),
                              main.ViewportToWorldPoint({0.98f, 0.5f, depth}));
  return width * Camera::PlayedAspect() / Engine::Screen::Get().Aspect();
}

float VisibleWidth(const Camera::IProcessor& camera) {
  return VisibleWidth(camera, glm::distance(camera.Blender().position, camera.bounds->bounds.center));
}

namespace Positioner {

class PositionerBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Camera::IProcessor>(); }
  void OnActivate() override { Refresh(); }

  /// Its depth stays.
  void Place(const Vector3& place, float scale) {
    root->SetPosition({root->Position().x, place.y, place.z});
    root->SetLocalScale(scale);
  }

  Ref<Transform> root;
  Ref<Camera::IProcessor> _camera;
};

/// Behind the middle of the screen, as large as the board.
namespace Default {

class Processor final : public PositionerBase {
 public:
  void Refresh() override {
    if (!IsActive()) return;
    root->SetLocalEuler(rotation);
    auto& box = _camera->bounds->bounds;
    auto ray = _camera->main->ViewportPointToRay({0.5f, 0.5f});
    float distance;
    Place(ray.Meets(box, distance) ? ray.At(distance) : box.center, 0.35f * glm::length(box.extents * 2.f));
  }

 protected:
  void OnDeactivate() override { root->SetLocalRotation({1, 0, 0, 0}); }

 private:
  Vector3 rotation{0};
  FIELDS(root, rotation)
};
static const NamedComponent<Processor> positioner("BackgroundPositioner");

}  // namespace Default

/// Behind the middle of the board, as wide as the screen.
namespace ShrinkWidth {

class Processor final : public PositionerBase {
 public:
  void Refresh() override {
    if (IsActive()) Place(_camera->bounds->bounds.center, baseSize + VisibleWidth(*_camera));
  }

 private:
  float baseSize = 0;  // more than the screen
  FIELDS(root, baseSize)
};
static const NamedComponent<Processor> positioner("BackgroundPositioner.ShrinkWidth");

}  // namespace ShrinkWidth

/// Goes with the camera, at a depth of its own.
namespace ShrinkWidthStatic {

class Processor final : public PositionerBase {
 public:
  void Refresh() override {
    auto& main = *_camera->main;
    if (!IsActive() || main.Forward().x == 0) return;
    float depth = (_initialX - main.Position().x) / main.Forward().x;
    root->SetPosition(main.ViewportToWorldPoint({0.5f, 0.47f, depth}));
    root->SetLocalScale(baseSize + VisibleWidth(*_camera, depth));
  }

 protected:
  void OnInit() override {
    _initialX = root->Position().x;
    PositionerBase::OnInit();
  }
  void OnActivate() override {
    Refresh();
    RunTick(Phase::PostLateUpdate);
  }
  void OnDeactivate() override { StopTick(); }
  void OnTick(float) override { Refresh(); }

 private:
  float baseSize = 0;  // more than the screen
  FIELDS(root, baseSize)

  float _initialX = 0;
};
static const NamedComponent<Processor> positioner("BackgroundPositioner.ShrinkWidthStatic");

}  // namespace ShrinkWidthStatic

}  // namespace Positioner

}  // namespace Vadirivu::Sprocklet::Environment::Background
