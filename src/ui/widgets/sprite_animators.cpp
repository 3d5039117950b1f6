/*
 * Gives scene modules two effects behind the same Play and Stop: one fades sprites in together,
 * the other runs particle systems. The fade rests at alpha 0 and keeps one tween, which is killed
 * before a new start, a stop or disposal. The particles keep no state here.
 */
#include "ui/widgets/sprite_animators.h"

#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"

namespace Vadirivu::Shared {

namespace Animator::ImageAlpha {

struct Settings {
  float Duration = 0.25f;
  Engine::Ease Ease = Engine::Ease::Unset;
  FIELDS(Duration, Ease)
};

/// Fades sprites in.
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { Stop(); }
  void OnReset() override { Stop(); }
  void OnDispose() override { _tween.Kill(); }

  void Play() override {
    _tween.Kill();
    auto all = Engine::Sequence::New();
    for (auto& sprite : sprites) {
      // Holds its own copy of the reference, as the tween outlives the loop. The colour is read
      // afresh each time, so only alpha changes.
      auto setAlpha = [sprite](float alpha) { sprite->SetColor(sprite->GetColor().WithAlpha(alpha)); };
      // Joined, so the fade lasts one Duration however many sprites there are.
      all.Join(
          Engine::TweenTo([sprite] { return sprite->GetColor().a; }, setAlpha, EndValue, settings->Duration)
              .SetEase(settings->Ease)
              .SetTarget(*sprite));
    }
    _tween = all;
  }
  void Stop() override {
    // Comes first, or a running fade would bring the sprites back.
    _tween.Kill();
    for (auto& sprite : sprites) sprite->SetColor(sprite->GetColor().WithAlpha(0));
  }

  Asset<Settings> settings;
  float EndValue = 1;
  std::vector<Ref<Engine::SpriteRenderer>> sprites;
  FIELDS(settings, EndValue, sprites)

  Engine::Tween _tween;
};
static const NamedComponent<Processor> imageAlpha("ImageAlphaAnimator");

}  // namespace Animator::ImageAlpha

namespace Animator::FX {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void Play() override {
    for (auto& effect : fxs) effect->Play();
  }
  void Stop() override {
    for (auto& effect : fxs) effect->Stop();
  }

  std::vector<Ref<Engine::ParticleSystem>> fxs;
  FIELDS(fxs)
};
static const NamedComponent<Processor> fx("ParticlesAnimator");

}  // namespace Animator::FX

}  // namespace Vadirivu::Shared
