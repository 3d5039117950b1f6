/*
 * Makes a collectable grow into view and shrink away, and plays a separate particle effect on
 * demand. The hub only passes initialisation and reset on to its two animators, which callers use
 * directly. Showing and hiding work on one scale and share one tween, which the immediate variants
 * kill before they set the final state.
 */
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/board/collectable/collectable.h"

namespace Vadirivu::VodavaVozazu::Collectable::Animator {

using Engine::ParticleSystem;

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  FIELDS(main, attention)
  void OnInit() override {
    main->Init();
    attention->Init();
  }
  void OnReset() override {
    main->Reset();
    attention->Reset();
  }
};

static const NamedComponent<Processor> hub("Collectable.Animator");

}  // namespace Default

namespace Main {

class Processor final : public ModuleProcessorBase<Zone::Animator::Main::IProcessor> {
 public:
  bool IsPlaying() const override { return _tween.IsPlaying(); }

  void Show() override {
    root->SetActive(true);
    idleFx->Play();
    // OutBack overshoots 1 a little before it settles.
    _tween = ScaleTo(*scaleRoot, 1, 0.2f).SetEase(Engine::Ease::OutBack);
  }
  void Hide() override {
    // The particles run on until the scale has reached 0. The root stays active, unlike after
    // HideImmediately.
    _tween =
        ScaleTo(*scaleRoot, 0, 0.2f).SetEase(Engine::Ease::InBack).OnComplete([this] { idleFx->Stop(); });
  }
  void ShowImmediately() override {
    // A Hide still under way would otherwise go on shrinking the object and then stop the
    // particles started here.
    _tween.Kill();
    root->SetActive(true);
    scaleRoot->SetLocalScale(1);
    idleFx->Play();
  }
  void HideImmediately() override {
    _tween.Kill();
    root->SetActive(false);
    scaleRoot->SetLocalScale(0);
    idleFx->Stop();
  }

 private:
  Ref<SceneObject> root;
  Ref<Transform> scaleRoot;
  Ref<ParticleSystem> idleFx;
  FIELDS(root, scaleRoot, idleFx)

  Engine::OwnedTween _tween{Token()};
};

static const NamedComponent<Processor> main("Collectable.Main");

}  // namespace Main

namespace Attention {

class Processor final : public ModuleProcessorBase<IAnimatorProcessor<>> {
  bool IsPlaying() const override { return fx->IsPlaying(); }
  void Play() override { fx->Play(); }
  void Stop() override { fx->Stop(); }
  void OnReset() override { fx->Stop(true, true); }

  Ref<ParticleSystem> fx;
  FIELDS(fx)
};

static const NamedComponent<Processor> burst("Collectable.Attention");

}  // namespace Attention
}  // namespace Vadirivu::VodavaVozazu::Collectable::Animator
