/*
 * Shoots a streak from one point to another by moving an object that carries two trails. Play puts
 * the object at the start, colours one trail by the band's skin, empties both and then moves it at
 * even speed. Stop halts the move alone; the object stays active until reset.
 */
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Neon {

namespace Default {

using Tornquil::Shop::SpecialCollectionType;

struct LaserTrailInfo {
  SpecialCollectionType ID = SpecialCollectionType::Default;
  Engine::Gradient ColoredTrailGradientInfo;
  FIELDS(ID, ColoredTrailGradientInfo)
};

struct Settings {
  std::vector<LaserTrailInfo> fxInfo;
  LaserTrailInfo fallbackFxInfo;
  FIELDS(fxInfo, fallbackFxInfo)

  const Engine::Gradient& GetTrailGradient(int skinId) const {
    // The first entry with this ID counts; a skin that isn't listed gets the fallback gradient.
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
    // Cleared after the jump to the start, or the trails could draw a line from where the last
    // streak ended.
    WhiteTrail->Clear();
    ColoredTrail->Clear();
    LaserTrailRoot->SetActive(true);
    constexpr float seconds = 0.2f;
    // The trail lives as long as the move takes: on arrival the streak spans the whole way, and
    // its tail catches up 0.2 s later.
    WhiteTrail->time = ColoredTrail->time = seconds;
    _laserTween = Engine::MoveTo(place, to, seconds).SetEase(Engine::Ease::Linear);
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

  Engine::OwnedTween _laserTween{Token()};
};
static const NamedComponent<Processor> neon("Rubber.Animator.Neon");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Neon
