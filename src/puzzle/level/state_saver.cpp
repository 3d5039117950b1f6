#include "puzzle/level/build_level.h"
#include "puzzle/level/gameplay.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/state.h"
#include "services/progress/game_data.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

using Rubber::Point::Flags;

/// Only what differs from the level as it was built is saved. A band that has let go of all pins is saved
/// without its points.
static void Capture(const Rubber::IProcessor& rubber, State& state) {
  auto& provider = *rubber.provider;
  bool isActive = rubber.path->GetActivePointsCount() > 1;
  if (!isActive || provider.IsLocked()) {
    auto locks = provider.LockIDs();
    state.Rubbers.push_back({rubber.GetID(), isActive, provider.IsLocked(), {locks.begin(), locks.end()}});
  }
  if (!isActive) return;
  for (auto& point : rubber.path->Points()) {
    if (point->IsActive() && !point->Has(Flags::Stuck) && !point->Has(Flags::Locked)) continue;
    // On its way home it is as good as stuck: after a restart nothing would move it any more.
    int flags = static_cast<int>(point->GetFlags()) & ~static_cast<int>(Flags::Animated) &
                ~static_cast<int>(Flags::Busy);
    state.Points.push_back({point->GetID(), point->IsActive(), flags, point->Position()});
  }
}

State CaptureLevel(const Level::IProcessor& level) {
  State state;
  state.Reset();
  for (auto& rubber : level.rubbers) Capture(*rubber, state);
  state.HasCollectables = true;
  for (auto& collectable : level.collectables)
    state.Collectables.push_back(
        {static_cast<int>(collectable->Type()), collectable->IsCollected(), collectable->SmartPosition()});
  for (auto& target : level.hittableTargets)
    state.HittableTargets.push_back({!target->view->IsActive(), target->view->SkinID()});
  for (auto& pin : level.pins) state.Pins.push_back({pin->pathMover->Progress(), pin->dragPath->Progress()});
  if (!level.zipItem) return state;
  state.ZipItemState.Id = 0;
  for (auto& zip : level.zipItem->zips)
    state.ZipItemState.ZipStateData.push_back({zip->Progress(), zip->IsUnlocked()});
  return state;
}

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader

namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::StateSaver {

using Loader::CaptureLevel;

struct Settings {
  float captureDelay = 1;  // seconds
  FIELDS(captureDelay)
};

/// Keeps what is saved of the level up to date while it is played, and with it what others have counted. A level that is won is written once more, and comes back like that until its end is saved.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnInit() override { RunTick(Phase::PostLateUpdate); }
  void OnActivate() override {
    auto& loader = *Data().gameplay.loader;
    loader.Loaded.Subscribe(ActivatableToken(), [this](int) {
      _timer = 0;
      _isLoaded = true;
      _isSolved = false;
      _gains.Restart();
      for (auto& collectable : Data().gameplay.level->collectables)
        collectable->Collected.Subscribe(_gains.Token(), [this] { Write(); });
      for (auto& band : Data().gameplay.level->rubbers)
        band->provider->Collected.Subscribe(_gains.Token(), [this](auto&&...) {
          if (!IsFindAtStake()) Write();
        });
    });
    loader.Unloaded.Subscribe(ActivatableToken(), [this] {
      _isLoaded = false;
      _gains.Cancel();
    });
  }

  void OnTick(float deltaTime) override {
    if (!_isLoaded || _isSolved) return;
    _isSolved = LevelExtensions::IsSolved(*Data().gameplay.level);
    if ((_timer += deltaTime) < settings->captureDelay && !_isSolved) return;
    if (!_isSolved && IsFindAtStake()) return;
    _timer = 0;
    Write();
    Saver().Save();
  }

  bool IsFindAtStake() const { return LevelExtensions::IsFindAtStake(*Data().gameplay.level); }

  /// Everything that the player gains on the board is saved at once, and the board with it. Otherwise a kill
  /// would let him gain it twice.
  void Write() {
    Capture();
    Saver().Serialize(ToolKit::Serialize(_state), SaverKeys::PuzzleGameplayState);
  }

  void Capture() {
    _state = CaptureLevel(*Data().gameplay.level);
    _state.GameplayID = std::get<0>(Data().gameplay.loader->LoadedPreset());
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Loader::State _state;
  float _timer = 0;
  bool _isLoaded = false, _isSolved = false;
  CancellationSource _gains{Token()};
};

static const NamedComponent<Processor> bridge("Puzzle.Bridge.StateSaver");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::StateSaver
