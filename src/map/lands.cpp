#include "engine/render/renderer.h"
#include "map/map.h"
#include "services/progress/converter.h"
#include "services/variants/ab_splitter.h"
#include "stage/camera/camera.h"
#include "ui/screens/level_screens.h"

namespace Vadirivu::Sprocklet::LevelMenu::Background::Default {

using Engine::Material, Engine::Shared;

struct Land {
  int EnvID = 0;
  Ref<Transform> tile;
  Ref<Engine::SpriteRenderer> ground;
  std::vector<Ref<SceneObject>> toys;
  // By night.
  Shared<Engine::Texture> town;
  Color dusk;
  FIELDS(EnvID, tile, ground, toys, town, dusk)

  // By day.
  Shared<Engine::Texture> pattern;
  Color color;
};

/// Three lands can be seen: that of the level in view, the one before and the next. Each stands at its last
/// level and hangs down behind the one before.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void SetProgress(float progress) override {
    int level = static_cast<int>(progress);
    if (std::exchange(_level, level) == level) return;
    int last = LastOfRun(level), next = LastOfRun(last + 1), previous = FirstOfRun(level) - 1;
    _seen.clear();
    Place(last, 2);
    Place(next, 1);
    if (previous >= 0) Place(previous, 3);
    TakeColorBehind(EnvironmentOf(level));
    for (auto& land : tiles) land.tile->Object().SetActive(std::ranges::count(_seen, land.EnvID) > 0);
  }

 private:
  float progressToPositionMultiplier = 0;  // height of a level
  Ref<SceneObject> viewRoot;
  Shared<Material> lockedMat, normalMat, lockedNightMat, nightMat;
  std::vector<Land> tiles;
  Color mist, nightMist;  // below the counters
  FIELDS(progressToPositionMultiplier, viewRoot, lockedMat, normalMat, lockedNightMat, nightMat, tiles, mist,
         nightMist)

  void OnInit() override {
    _levels = SharedData::DI().TryResolve<VodavaVozazu::Game::Converter::IProcessor>().level;
    _camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    for (auto& land : tiles) land.pattern = land.ground->GetSprite(), land.color = land.ground->GetColor();
  }
  void OnActivate() override {
    viewRoot->SetActive(true);
    _isNight = GetABVariant("art_version") > 0;
    for (auto& land : tiles) {
      land.ground->SetSprite(_isNight ? land.town : land.pattern);
      land.ground->SetColor(_isNight ? land.dusk : land.color);
      for (auto& toys : land.toys) toys->SetActive(!_isNight);
    }
    UIMain::Get().GetWindow<LevelMenuScreen>().Mist->color = _isNight ? nightMist : mist;
    _lastReached = LastOfRun(static_cast<int>(startProgress));
    _level = -1;
  }
  void OnDeactivate() override { viewRoot->SetActive(false); }

  /// The splash takes it when the player leaves the map. That of the last board may be as dark as the night.
  void TakeColorBehind(int id) const {
    auto land = std::ranges::find(tiles, id, &Land::EnvID);
    if (land != tiles.end())
      _camera->main->SetBackgroundColor(Engine::Mix(land->ground->GetColor(), Color(), 0.5f));
  }

  // Runs of one environment may follow each other: they are one land.
  int EnvironmentOf(int level) const { return _levels->ToSettingEnvironmentID(level); }
  int LastOfRun(int level) const {
    int last = level;
    while (last < level + longest && EnvironmentOf(last + 1) == EnvironmentOf(level)) ++last;
    return last;
  }
  int FirstOfRun(int level) const {
    int first = level;
    while (first > 0 && first > level - longest && EnvironmentOf(first - 1) == EnvironmentOf(level)) --first;
    return first;
  }

  void Place(int lastLevel, int order) {
    int id = EnvironmentOf(lastLevel);
    Vector3 place(0, static_cast<float>(lastLevel) * progressToPositionMultiplier, 0);
    bool isAhead = lastLevel > _lastReached;
    auto& material = _isNight ? (isAhead ? lockedNightMat : nightMat) : (isAhead ? lockedMat : normalMat);
    for (auto& land : tiles) {
      if (land.EnvID != id) continue;
      land.tile->SetLocalPosition(place);
      land.ground->order = order;
      land.ground->SetSharedMaterial(material);
    }
    _seen.push_back(id);
  }

  static constexpr int longest = 30;  // levels: more than fit into the view
  Ref<VodavaVozazu::Game::Converter::Level::IProcessor> _levels;
  Ref<Camera::IProcessor> _camera;
  int _level = -1, _lastReached = 0;
  bool _isNight = false;
  std::vector<int> _seen;
};

static const NamedComponent<Processor> lands("Map.Lands");

}  // namespace Vadirivu::Sprocklet::LevelMenu::Background::Default
