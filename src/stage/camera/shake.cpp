/*
 * Shakes `root` in place and turn at once, as a single sequence with a common duration, delay and
 * ease. `_shake` keeps the last sequence, so that `Play` and `Stop` can bring it to its end.
 */
#include "engine/tween/tween.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::Camera::Animator::Shake::Default {

struct ShakeSettings {
  // One number for all three axes.
  float Strength = 0.25f;
  int Vbrato = 12;
  float Randomness = 90;  // degrees, 0 to 180
  bool FadeOut = true;
  FIELDS(Strength, Vbrato, Randomness, FadeOut)
};

struct Settings {
  float duration = 0.4f, delay = 0;
  ShakeSettings PositionShakeSettings, RotationShakeSettings;
  Engine::Ease Ease = Engine::Ease::Linear;
  FIELDS(duration, delay, PositionShakeSettings, RotationShakeSettings, Ease)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _shake.IsAlive(); }
  void Play() override {
    // Ends a shake that is still running before the new one starts. Otherwise the new one would
    // take a displaced `root` for its rest position, and repeated calls could make it drift.
    _shake.Complete();
    auto& place = settings->PositionShakeSettings;
    auto& turn = settings->RotationShakeSettings;
    auto shake = Engine::Sequence::New();
    shake
        .Append(ShakePosition(*root, Vector3(place.Strength), settings->duration, place.Vbrato,
                              place.Randomness, place.FadeOut))
        .Join(ShakeRotation(*root, Vector3(turn.Strength), settings->duration, turn.Vbrato, turn.Randomness,
                            turn.FadeOut));
    // The token ends the tween together with this processor.
    _shake = shake.SetEase(settings->Ease).SetDelay(settings->delay).Until(Token());
  }
  // Completes rather than kills, so that `root` is not left displaced in the middle of a shake.
  void Stop() override { _shake.Complete(); }

 private:
  Ref<Transform> root;
  Asset<Settings> settings;
  FIELDS(root, settings)

  Engine::Tween _shake;
};

static const NamedComponent<Processor> shake("CameraShake");

}  // namespace Vadirivu::Sprocklet::Camera::Animator::Shake::Default
