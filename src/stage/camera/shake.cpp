#include "engine/tween/tween.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::Camera::Animator::Shake::Default {

struct ShakeSettings {
  float Strength = 0.25f;
  int Vbrato = 12;
  FIELDS(Strength, Vbrato)
};

struct Settings {
  float duration = 0.4f;
  ShakeSettings PositionShakeSettings, RotationShakeSettings;
  FIELDS(duration, PositionShakeSettings, RotationShakeSettings)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _shake.IsAlive(); }
  void Play() override {
    _shake.Complete();
    auto& place = settings->PositionShakeSettings;
    auto& turn = settings->RotationShakeSettings;
    auto shake = Engine::Sequence::New();
    shake.Append(ShakePosition(*root, Vector3(place.Strength), settings->duration, place.Vbrato))
        .Join(ShakeRotation(*root, Vector3(turn.Strength), settings->duration, turn.Vbrato));
    _shake = shake.Until(Token());
  }
  void Stop() override { _shake.Complete(); }

 private:
  Ref<Transform> root;
  Asset<Settings> settings;
  FIELDS(root, settings)

  Engine::Tween _shake;
};

static const NamedComponent<Processor> shake("CameraShake");

}  // namespace Vadirivu::Sprocklet::Camera::Animator::Shake::Default
