#include "engine/render/highlight.h"
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"
#include "puzzle/board/pin/pin.h"
#include "puzzle/board/target/fracturable.h"
#include "services/sound/sounds.h"

// Ways in which a pin goes, or changes its look on the map. None of them brings a pin back: the main animator
// does that.

namespace Vadirivu::VodavaVozazu::Pin::Animator::Standard {

using Engine::Ease, Engine::Gradient, Engine::Material, Engine::ParticleSystem, Engine::Shared;
using Tornquil::Shop::CollectionType;

/// Of the band whose connector it is for, or of the highest.
static const Rubber::View::IProcessor& BandView(const Pin::IProcessor& pin, int connectorId) {
  auto connectors = pin.Connectors();
  auto found = std::ranges::find(connectors, connectorId, &Connector::IProcessor::GetID);
  if (found == connectors.end()) found = connectors.begin();
  return found == connectors.end() ? None<Rubber::View::IProcessor>() : *(*found)->rubber->view;
}

/// It slides away, and something puffs in its place.
struct HideSettings {
  Vector3 pos{2.2f, 0, 0};
  float duration = 0.25f, delay = 0;
  Ease ease = Ease::InBack;
  float overshoot = 0, fxDelay = 0.1f;
  FIELDS(pos, duration, delay, ease, overshoot, fxDelay)
};

class FxHide : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const final { return _tween.IsPlaying(); }
  void Play(int connectorId) final {
    Prepare(connectorId);
    auto& s = *settings;
    auto hide = Engine::Sequence::New();
    hide.Append(LocalMoveTo(*root, s.pos, s.duration).SetEase(s.ease, s.overshoot).SetDelay(s.delay));
    hide.Insert(s.fxDelay, [this] { fx->Play(); });
    _tween = hide;
  }
  void Stop() final {
    _tween.Kill();
    fx->Stop();
  }

 protected:
  virtual void Prepare(int /*connectorId*/) {}

  Asset<HideSettings> settings;
  Ref<Transform> root;
  Ref<ParticleSystem> fx;
  FIELDS(settings, root, fx)

 private:
  void OnReset() final { _tween.Kill(); }

  Engine::OwnedTween _tween{Token()};
};
static const NamedComponent<FxHide> fxHide("Pin.Standard.Hide");

/// In the colours of the neon band that has left.
struct NeonColors {
  Gradient orbs, nova;
  Color glow;
  FIELDS(orbs, nova, glow)
};

class FxHideNeon final : public FxHide {
  void Prepare(int connectorId) override {
    using Skin = Tornquil::Shop::SpecialCollectionType;
    auto* found = colors->Find(static_cast<Skin>(BandView(Data().pin, connectorId).SpecialSkinId()));
    if (!found) found = colors->Find(Skin::Default);
    if (!found) return;
    for (auto& each : {Ref(fx), orbsFx}) each->SetColorOverLife(found->orbs);
    for (auto& each : novaFx) each->SetColorOverLife(found->nova);
    glowFx->SetStartColor(found->glow);
  }

  Asset<ListedDictionary<Tornquil::Shop::SpecialCollectionType, NeonColors>> colors;
  Ref<ParticleSystem> orbsFx, glowFx;
  std::vector<Ref<ParticleSystem>> novaFx;
  FIELDS_OF(FxHide, colors, orbsFx, novaFx, glowFx)
};
static const NamedComponent<FxHideNeon> fxHideNeon("Pin.Standard.HideNeon");

/// It bursts, and shows that it is like its band inside. Outside its pieces have the colour of its group.
struct BurstSettings {
  Blast blast;
  ListedDictionary<CollectionType, Shared<Material>> inner;
  FIELDS(blast, inner)
};

class FracturedDestruct final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _end.IsPlaying(); }
  void Play(int) override {
    if (IsPlaying()) return;
    Sound::PlaySound(SoundType::PinDestroy);
    auto& pin = Data().pin;
    auto& s = *settings;
    auto* inner = s.inner.Find(static_cast<CollectionType>(BandView(pin, -1).collection->GetID()));
    if (!inner && !s.inner.empty()) inner = &s.inner.front().second;
    if (inner)
      for (auto& renderer : renderers) renderer->SetSharedMaterial(*inner, 1);
    pin.animator->click->Stop();
    pin.animator->click->Reset();
    for (auto& each : fracturables) each->Burst(s.blast, explosionRoot->Position());
    _end = Engine::DelayedCall(s.blast.duration, [] {}).SetUnscaled();
  }
  void Stop() override { _end.Kill(); }

 private:
  Asset<BurstSettings> settings;
  std::vector<Ref<Fracturable>> fracturables;
  std::vector<Ref<Engine::MeshRenderer>> renderers;  // of the pieces
  Ref<Transform> explosionRoot;
  FIELDS(settings, fracturables, renderers, explosionRoot)

  void OnReset() override {
    Stop();
    for (auto& each : fracturables) each->Rebuild();
  }

  Engine::OwnedTween _end{Token()};
};
static const NamedComponent<FracturedDestruct> fracturedDestruct("Pin.Standard.Burst");

}  // namespace Vadirivu::VodavaVozazu::Pin::Animator::Standard
