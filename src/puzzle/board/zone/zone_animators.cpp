/*
 * Shows and hides zones and draws attention to them. A hub passes init and reset on to three
 * animators. The main one appears at once and shrinks away; the attention ones are a blinking icon
 * or a burst of particles. Each tween is held in a field, so that a new start or a reset can end
 * the one before.
 */
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu::Zone::Animator {

using Engine::Ease, Engine::OwnedTween, Engine::ParticleSystem, Engine::Tween;

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  FIELDS(main, attention, tutorialAttention)
  void OnInit() override {
    main->Init();
    attention->Init();
    tutorialAttention->Init();
  }
  void OnReset() override {
    main->Reset();
    attention->Reset();
    tutorialAttention->Reset();
  }
};

static const NamedComponent<Processor> hub("Zone.Animator");

}  // namespace Default

/// There at once; it goes by shrinking to nothing.
namespace Main::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // Only hiding takes time, so a zone that is being shown does not count as playing.
  bool IsPlaying() const override { return _hide.IsPlaying(); }

  void Show() override { ShowImmediately(); }
  void ShowImmediately() override {
    // A hide still under way would otherwise go on shrinking and switch the root off at its end.
    _hide.Kill();
    scaleRoot->SetLocalScale(1);
    particles->Play();
    root->SetActive(true);
  }
  void Hide() override {
    // Shrinks from the present scale in 0.1 seconds. The root goes off only at the end, or the
    // shrinking would not be seen.
    _hide = ScaleTo(*scaleRoot, 0, 0.1f).SetEase(Ease::Linear).OnComplete([this] { Leave(); });
  }
  void HideImmediately() override {
    _hide.Kill();
    scaleRoot->SetLocalScale(0);
    Leave();
  }

 private:
  Ref<SceneObject> root;
  Ref<Transform> scaleRoot;
  Ref<ParticleSystem> particles;
  FIELDS(root, scaleRoot, particles)

  void OnReset() override {
    _hide.Kill();
    particles->Stop();
  }

  void Leave() {
    root->SetActive(false);
    particles->Stop();
  }

  OwnedTween _hide{Token()};
};

static const NamedComponent<Processor> main("Zone.Main");

}  // namespace Main::Default

namespace Attention {

/// A sign that blinks over the zone.
namespace BlackholeTutorial {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _blinking.IsPlaying(); }

  void Play(const Vector3& offset) override {
    dangerIcon->Object().transform.SetLocalPosition(offset);
    dangerIcon->Object().SetActive(true);
    // FadeTo starts from the present alpha, so 0 makes the first blink whole. Each round goes from
    // 0 to 0.8 and back in one second, and loops without a jump.
    SetAlpha(0);
    auto blink = Engine::Sequence::New();
    blink.Append(FadeTo(0.8f, 0.5f).SetEase(Ease::InOutSine));
    blink.Append(FadeTo(0, 0.5f).SetEase(Ease::InOutSine));
    blink.SetLoops(-1);
    _blinking = blink;
  }
  void Stop() override {
    // Takes the place of the endless blink and fades from whatever alpha it had reached; only then
    // does the icon go off.
    _blinking =
        FadeTo(0, 0.15f).SetEase(Ease::Linear).OnComplete([this] { dangerIcon->Object().SetActive(false); });
  }

 private:
  Ref<Engine::SpriteRenderer> dangerIcon;
  FIELDS(dangerIcon)

  void OnReset() override {
    // Killed first, so that no later step of it sets the alpha again.
    _blinking.Kill();
    dangerIcon->Object().SetActive(false);
    SetAlpha(0);
  }

  void SetAlpha(float alpha) {
    dangerIcon->SetColor(dangerIcon->GetColor().WithAlpha(std::clamp(alpha, 0.f, 1.f)));
  }
  Tween FadeTo(float alpha, float seconds) {
    return Engine::TweenTo([this] { return dangerIcon->GetColor().a; },
                           [this](float value) { SetAlpha(value); }, alpha, seconds);
  }

  OwnedTween _blinking{Token()};
};

static const NamedComponent<Processor> danger("Zone.Attention.Danger");

}  // namespace BlackholeTutorial

/// A burst of those particles that are seen: each colour of a zone has its own.
namespace Color {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  void Play(const Vector3&) override {
    for (auto& each : particles)
      if (each->Object().IsActiveInTree()) each->Play(false);
  }
  void Stop() override {
    // Unlike Play, this takes the unseen ones too, as the colour may have changed since they
    // began.
    for (auto& each : particles) each->Stop(false);
  }

 private:
  std::vector<Ref<ParticleSystem>> particles;
  FIELDS(particles)
  void OnReset() override { Stop(); }
};

static const NamedComponent<Processor> burst("Zone.Attention.Burst");

}  // namespace Color
}  // namespace Attention
}  // namespace Vadirivu::VodavaVozazu::Zone::Animator
