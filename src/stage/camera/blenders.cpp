#include "engine/tween/tween.h"
#include "stage/camera/camera.h"
#include "stage/camera/step_rule.h"

namespace Vadirivu::Sprocklet::Camera::Blender {

/// What a blender moves. The camera hangs below `pose`, so that it can shake there while it travels.
class BlenderBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  Ref<Transform> pose;
  Ref<Engine::Camera> camera;

  void TakeTarget() {
    position = pose->Position();
    rotation = pose->Rotation();
    fieldOfView = camera->fieldOfView;
  }
  void GoToTarget() {
    pose->SetPosition(position);
    pose->SetRotation(rotation);
    camera->fieldOfView = fieldOfView;
  }
};

/// Goes on in every frame, by rules of its own for place, direction and field of view.
namespace Default {

struct Settings {
  StepSettings positionInfo, rotationInfo, fovInfo;
  FIELDS(positionInfo, rotationInfo, fovInfo)
};

class Processor final : public BlenderBase {
 public:
  bool IsBlending() const override {
    constexpr float enough = 0.001f;
    if (glm::distance(position, pose->Position()) > enough) return true;
    float likeness = std::min(std::abs(glm::dot(rotation, pose->Rotation())), 1.f);
    if (likeness <= 0.999999f && glm::degrees(2 * std::acos(likeness)) > enough) return true;
    return std::abs(fieldOfView - camera->fieldOfView) > enough;
  }
  void RefreshImmediately() override { GoToTarget(); }

 protected:
  void OnInit() override {
    BlenderBase::OnInit();
    TakeTarget();
    _position = StepRule(settings->positionInfo);
    _rotation = StepRule(settings->rotationInfo);
    _fov = StepRule(settings->fovInfo);
    RunTick(Phase::PostLateUpdate);
  }
  void OnReset() override { TakeTarget(); }
  void OnActivate() override {
    _position.Reset();
    _rotation.Reset();
    _fov.Reset();
  }

  void OnTick(float delta) override {
    if (!IsActive()) return;
    auto from = pose->Position();
    auto gap = position - from;
    pose->SetPosition(from + Engine::Normalized(gap) * _position.Blend(glm::length(gap), delta));

    auto turned = pose->Rotation();
    float angle = glm::length(Engine::ToEuler(rotation) - Engine::ToEuler(turned)) + 0.0001f;
    float part = std::clamp(_rotation.Blend(angle, delta) / angle, 0.f, 1.f);
    auto target = glm::dot(turned, rotation) < 0 ? -rotation : rotation;
    pose->SetRotation(glm::normalize(turned * (1 - part) + target * part));

    float wider = fieldOfView - camera->fieldOfView;
    camera->fieldOfView += std::copysign(_fov.Blend(std::abs(wider), delta), wider);
  }

 private:
  Asset<Settings> settings;
  FIELDS(pose, camera, settings)

  StepRule _position, _rotation, _fov;
};

static const NamedComponent<Processor> blender("CameraBlender");

}  // namespace Default

/// Starts only when it is told to, and takes its time.
namespace Tweening {

using Engine::Ease, Engine::Tween;

struct Movement {
  float duration = 0.8f, delay = 0;
  Ease ease = Ease::InOutSine;
  Tween Apply(Tween tween) const { return tween.SetDelay(delay).SetEase(ease); }
  FIELDS(duration, delay, ease)
};

struct Settings {
  Ease ease = Ease::Linear;  // of all three together
  Movement position, rotation, fov;
  FIELDS(ease, position, rotation, fov)
};

class Processor final : public BlenderBase {
 public:
  bool IsBlending() const override { return _tween.IsPlaying(); }
  void Refresh() override {
    if (!IsActive()) return;
    _tween.Kill();
    auto zoom = Engine::TweenTo([this] { return camera->fieldOfView; },
                                [this](float value) { camera->fieldOfView = value; }, fieldOfView,
                                settings->fov.duration);
    auto all = Engine::Sequence::New();
    all.Append(settings->position.Apply(MoveTo(*pose, position, settings->position.duration)))
        .Join(settings->rotation.Apply(RotateTo(*pose, rotation, settings->rotation.duration)))
        .Join(settings->fov.Apply(zoom));
    _tween = all.SetEase(settings->ease).Until(Token());
  }
  void RefreshImmediately() override {
    if (!IsActive()) return;
    _tween.Kill();
    GoToTarget();
  }

 protected:
  void OnDeactivate() override { _tween.Kill(); }

 private:
  Asset<Settings> settings;
  FIELDS(pose, camera, settings)

  Tween _tween;
};

static const NamedComponent<Processor> blender("CameraBlender.Tweening");

}  // namespace Tweening

}  // namespace Vadirivu::Sprocklet::Camera::Blender
