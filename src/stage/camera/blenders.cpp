/*
 * Moves the camera toward the target that the inherited fields hold: place and turn go to `pose`,
 * field of view and shift to `camera`. The default blender compares the target with the present
 * state in its tick and closes a part of the gap. The tweening one turns the target into a
 * sequence of tweens, which a new refresh, a jump or a deactivation has to deal with.
 */
#include "engine/tween/tween.h"
#include "stage/camera/camera.h"
#include "stage/camera/step_rule.h"

namespace Vadirivu::Sprocklet::Camera::Blender {

/// The object that a blender moves. The camera hangs below `pose`, so that it can shake there while it
/// travels.
class BlenderBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  Ref<Transform> pose;
  Ref<Engine::Camera> camera;

  // The target becomes what the camera shows now, so that after init or a reset there is no way
  // left to go.
  void TakeTarget() {
    position = pose->Position();
    rotation = pose->Rotation();
    fieldOfView = camera->fieldOfView;
    shift = camera->shift;
  }
  void GoToTarget() {
    pose->SetPosition(position);
    pose->SetRotation(rotation);
    camera->fieldOfView = fieldOfView;
    camera->shift = shift;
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
    if (glm::distance(shift, camera->shift) > enough) return true;
    // A quaternion and its negative are the same turn, hence the abs. Rounding can lift the
    // product above 1, where acos gives NaN.
    float likeness = std::min(std::abs(glm::dot(rotation, pose->Rotation())), 1.f);
    // Near 1 a float is too coarse for this angle: the next value below 1 already means about 0.04
    // degrees. So a rest of up to some 0.16 degrees counts as arrived.
    if (likeness <= 0.999999f && glm::degrees(2 * std::acos(likeness)) > enough) return true;
    return std::abs(fieldOfView - camera->fieldOfView) > enough;
  }
  void RefreshImmediately() override { GoToTarget(); }
  StepSettings* Movement() override { return &_position.Settings(); }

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
    // The tick is started at init, not on activation, so a blender that is not active must keep
    // its hands off the pose here.
    if (!IsActive()) return;
    auto from = pose->Position();
    auto gap = position - from;
    // With 4 units to go and a step of 1, the shift too covers a quarter of its rest. A step that
    // reaches the whole length sets the shift outright, which also avoids a division by 0.
    float length = glm::length(gap), step = _position.Blend(length, delta);
    pose->SetPosition(from + Engine::Normalized(gap) * step);
    // Together with the place, so that what is in the middle of the picture stays there.
    camera->shift = step < length ? glm::mix(camera->shift, shift, step / length) : shift;

    auto turned = pose->Rotation();
    float angle = glm::length(Engine::ToEuler(rotation) - Engine::ToEuler(turned)) + 0.0001f;
    float part = std::clamp(_rotation.Blend(angle, delta) / angle, 0.f, 1.f);
    // Takes the sign that lies nearer to the present turn, or the blend would go the long way
    // round. The weighted sum can be shorter than 1, so it is normalized.
    auto target = glm::dot(turned, rotation) < 0 ? -rotation : rotation;
    pose->SetRotation(glm::normalize(turned * (1 - part) + target * part));

    // The rule gets the gap without its sign. From 60 to 45 with a step of 3, it sees 15, and the
    // field of view becomes 57.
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

/// Starts only when `Refresh` is called, and takes a fixed time.
namespace Tweening {

using Engine::Ease;

struct Settings {
  Ease ease = Ease::Linear;  // of all together
  float posDuration = 0.8f, posDelay = 0;
  Ease posEase = Ease::InOutSine;
  float rotDuration = 0.8f, rotDelay = 0;
  Ease rotEase = Ease::InOutSine;
  float fovDuration = 0.8f, fovDelay = 0;
  Ease fovEase = Ease::InOutSine;
  FIELDS(ease, posDuration, posDelay, posEase, rotDuration, rotDelay, rotEase, fovDuration, fovDelay, fovEase)
};

class Processor final : public BlenderBase {
 public:
  bool IsBlending() const override { return _tween.IsPlaying(); }
  void Refresh() override {
    if (!IsActive()) return;
    auto all = Engine::Sequence::New();
    auto join = [&all](Engine::Tween tween, Ease ease, float delay) {
      all.Join(tween.SetEase(ease).SetDelay(delay));
    };
    auto& s = *settings;
    join(MoveTo(*pose, position, s.posDuration), s.posEase, s.posDelay);
    // Shares duration, ease and delay with the place, because the place was worked out for this
    // shift.
    join(TweenTo(*camera, &Engine::Camera::shift, shift, s.posDuration), s.posEase, s.posDelay);
    join(RotateTo(*pose, rotation, s.rotDuration), s.rotEase, s.rotDelay);
    join(TweenTo(*camera, &Engine::Camera::fieldOfView, fieldOfView, s.fovDuration), s.fovEase, s.fovDelay);
    _tween = all.SetEase(s.ease);
  }
  void RefreshImmediately() override {
    if (!IsActive()) return;
    // A tween that is still running would otherwise pull the camera away from the target again.
    _tween.Kill();
    GoToTarget();
  }

 protected:
  // The camera stops halfway, but the target fields stay, and `SetBlendType` hands those to the
  // next blender.
  void OnDeactivate() override { _tween.Kill(); }

 private:
  Asset<Settings> settings;
  FIELDS(pose, camera, settings)

  Engine::OwnedTween _tween{Token()};
};

static const NamedComponent<Processor> blender("CameraBlender.Tweening");

}  // namespace Tweening

}  // namespace Vadirivu::Sprocklet::Camera::Blender
