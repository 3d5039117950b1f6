#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"
#include "services/progress/game_data.h"
#include "services/variants/ab_splitter.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Neon {

namespace Default {

using Tornquil::Shop::SpecialCollectionType;

struct LaserTrailInfo {
  SpecialCollectionType ID = SpecialCollectionType::Default;
  Engine::Gradient ColoredTrailGradientInfo;
  FIELDS(ID, ColoredTrailGradientInfo)
};

struct Settings {
  float LaserMoveDuration = 0.2f;  // also how long the trails stay
  std::vector<LaserTrailInfo> fxInfo;
  LaserTrailInfo fallbackFxInfo;
  FIELDS(LaserMoveDuration, fxInfo, fallbackFxInfo)

  const Engine::Gradient& GetTrailGradient(int skinId) const {
    auto info = std::ranges::find(fxInfo, static_cast<SpecialCollectionType>(skinId), &LaserTrailInfo::ID);
    return (info == fxInfo.end() ? fallbackFxInfo : *info).ColoredTrailGradientInfo;
  }
};

/// A streak in the colour of the band's skin, white at its heart.
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsPlaying() const override { return _laserTween.IsPlaying(); }

  void Play(const Vector3& from, const Vector3& to) override {
    auto& place = LaserTrailRoot->transform;
    place.SetPosition(from);
    ColoredTrail->colors = settings->GetTrailGradient(Data().rubber.view->SpecialSkinId());
    WhiteTrail->Clear();
    ColoredTrail->Clear();
    LaserTrailRoot->SetActive(true);
    WhiteTrail->time = ColoredTrail->time = settings->LaserMoveDuration;
    _laserTween = Engine::MoveTo(place, to, settings->LaserMoveDuration).SetEase(Engine::Ease::Linear);
  }
  void Stop() override { _laserTween.Kill(); }
  void OnReset() override {
    Stop();
    LaserTrailRoot->SetActive(false);
  }

  Asset<Settings> settings;
  Ref<SceneObject> LaserTrailRoot;  // beside the band's body, so that it goes its own way
  Ref<Engine::TrailRenderer> WhiteTrail, ColoredTrail;
  FIELDS(settings, LaserTrailRoot, WhiteTrail, ColoredTrail)

  Engine::Tween _laserTween;
};
static const NamedComponent<Processor> neon("Rubber.Animator.Neon");

}  // namespace Default

/// Leaves the streak to the kind of level.
namespace LevelFlagsSplitter {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsPlaying() const override { return splitter.Get(GameData::LevelFlags)->IsPlaying(); }
  void Play(const Vector3& from, const Vector3& to) override {
    splitter.Get(GameData::LevelFlags)->Play(from, to);
  }
  void Stop() override { splitter.Get(GameData::LevelFlags)->Stop(); }

  void OnInit() override { splitter.Init(Data()); }
  void OnReset() override {
    splitter.ForEach([](auto& neon) { neon->Reset(); });
  }

  mutable Splitters::LevelFlagsSplitter<Ref<IProcessor>> splitter;
  FIELDS(splitter)
};
static const NamedComponent<Processor> neon("Rubber.Animator.Neon.LevelFlagsSplitter");
}  // namespace LevelFlagsSplitter

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Neon
