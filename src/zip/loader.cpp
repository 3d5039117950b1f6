/*
 * Builds a zip level, frames it with the camera, saves its progress and takes it away again.
 * Loading removes what still stands, picks the saved state or a new one, fills the container and
 * starts the tick, which saves changes until the level is won. Unloading forgets the save at once
 * and then takes the level down, directly or after a short delay. The subscriptions and that delay
 * hang on the token of _standing, and _isStanding lets TakeDown act once for each level.
 */
#include "engine/render/renderer.h"
#include "puzzle/level/camera_setup.h"
#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/progress/won_level.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "zip/game.h"

namespace Vadirivu::ZipPuzzle::Game::Loader::Default {

using Save::ZipGameplayStateData;

struct Settings {
  float asyncUnloadDelay = 0.3f;  // so long it is still seen
  int CameraBlenderId = 0;
  float CameraBoundsOffset = 2.6f;  // round all zips
  Vector3 CameraBoundsNormal{-1, 0, 0};
  float captureDelay = 2;  // seconds from one save to the next
  FIELDS(asyncUnloadDelay, CameraBlenderId, CameraBoundsOffset, CameraBoundsNormal, captureDelay)
};

/// While a level is played, each change is saved. A won level is kept until its rewards have been given:
/// after a kill they go on.
class Processor final : public LoaderProcessorBase<IProcessor> {
  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    _state = Saver().Deserialize<ZipGameplayStateData>(SaverKeys::ZipPuzzleGameplayState);
  }

  Task<> OnAsyncLoad(int id, AsyncTokenEXT) override {
    OnLoadImmediately(id);
    co_return;
  }
  void OnLoadImmediately(int id) override {
    // Has to come before the flag and the token are renewed: it cancels the token on which the
    // last level's subscriptions and its delayed removal depend.
    TakeDown();  // the last level may still be seen
    _isStanding = true;
    _standing.Restart();
    bool isFound = false;
    auto& level = VodavaVozazu::LevelSettings::Load().GetZipLevelData(id, isFound);
    VodavaVozazu::GameData::LevelFlags = level.Flags;
    _state = Saver().Deserialize<ZipGameplayStateData>(SaverKeys::ZipPuzzleGameplayState);
    auto asNew = ToState(level);
    // The exchange gives false only at the first load of this processor, so only then is a level
    // left from before asked for; later loads get an empty answer.
    auto left = std::exchange(_hasLoaded, true) ? LeftLevel() : WonLevel::Left();
    if (_state.GameplayId != id || left.isOutdated || !IsOf(_state.ContainerState, asNew))
      _state = {id, std::move(asNew)};

    auto& container = *Data().container;
    container.SetState(_state.ContainerState);
    if (left.isWon)
      for (auto& zip : container.Zips()) zip->Restore(1);
    // Comes after all progress is restored, because zips that are already open don't hold those
    // below.
    container.RebuildLockPoints();
    // Only placed zips can hold others, so the thing's own zips need no rebuild when they open.
    for (auto& placed : container.Placed())
      placed.zip->Unlocked.Subscribe(_standing.Token(), [this] { Data().container->RebuildLockPoints(); });
    // What has opened is saved in this frame: a kill doesn't close it again.
    for (auto& zip : container.Zips())
      zip->Unlocked.Subscribe(_standing.Token(), [this] { _timer = settings->captureDelay; });
    FrameCamera();
    SaveState();
    _timer = 0;
    RunTick(Phase::PostLateUpdate);
  }

  static Save::ZipContainerStateData ToState(const Data::ZipLevelData& level) {
    Save::ZipContainerStateData state{.Item = {level.Item.Id}};
    for (auto& zip : level.Zips)
      state.Zips.push_back({zip.StartLayerPoint, zip.EndLayerPoint, 0, zip.Layer, zip.Color});
    return state;
  }

  /// A damaged one might never be won.
  static bool IsOf(const Save::ZipContainerStateData& state, const Save::ZipContainerStateData& level) {
    // Compares the thing, the number of zips, and their layers and colours in order. Points are
    // left out, as the container saves an end that is cut to the zip's length.
    return state.Item.Id == level.Item.Id &&
           std::ranges::equal(state.Zips, level.Zips, [](auto& zip, auto& other) {
             return zip.Layer == other.Layer && zip.Color == other.Color;
           });
  }

  void FrameCamera() {
    auto zips = Data().container->Zips();
    if (zips.empty()) return;
    Engine::Bounds field{zips[0]->StartPoint()};
    for (auto& zip : zips) {
      field.Encapsulate(zip->StartPoint());
      field.Encapsulate(zip->EndPoint());
    }
    // The thing under them may be wider than their margin.
    for (auto* part : Data().container->item->Object().All<Engine::MeshRenderer>()) {
      auto box = part->WorldBounds();
      // With an offset of 2.6 the margin taken off is 1.1: an extent of 2 shrinks to 0.9, and one
      // of 0.5 stops at 0 instead of turning negative.
      box.extents = glm::max(box.extents - (settings->CameraBoundsOffset / 2 - 0.2f), 0.f);
      field.Encapsulate(box);
    }
    _camera->SetBlendType(settings->CameraBlenderId);
    VodavaVozazu::Gameplay::Loader::SetupCamera(*_camera, field);
    auto& frame = *_camera->bounds;
    // The exchanges keep the camera's former values for TakeDown. The public viewRect is what this
    // level plays in and may be changed by others, while _viewRect stays as it was found.
    _boundsOffset = std::exchange(frame.boundsOffset, settings->CameraBoundsOffset);
    _boundsNormal = std::exchange(frame.normal, settings->CameraBoundsNormal);
    viewRect = _viewRect = frame.viewRect;
    frame.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
  }

  void OnTick(float deltaTime) override {
    bool isWon = !Data().container->HasLockedZips();
    if (isWon) StopTick();
    // Unlocking sets the timer to the full delay, so 2 + 0.02 passes here at once instead of after
    // two seconds. A win passes whatever the timer says.
    if ((_timer += deltaTime) < settings->captureDelay && !isWon) return;
    _timer = 0;
    auto state = Data().container->GetState();
    // Nothing is written when nothing has moved since the last save.
    if (state == _state.ContainerState) return;
    _state.ContainerState = std::move(state);
    SaveState();
  }
  void SaveState() {
    Saver().Serialize(_state, SaverKeys::ZipPuzzleGameplayState);
    Saver().Save();
  }
  void ForgetLevel() {
    // The tick stops first, or it could save the level again after it was cleared.
    StopTick();
    Saver().Clear<ZipGameplayStateData>(SaverKeys::ZipPuzzleGameplayState);
  }

  Task<> OnAsyncUnload(AsyncTokenEXT) override {
    ForgetLevel();
    // Not awaited, so the unload ends at once while the level is still seen for the delay.
    TakeDownLater(_standing.Token()).Forget();
    co_return;
  }
  Task<> TakeDownLater(CancellationToken token) {
    co_await Delay(settings->asyncUnloadDelay, token);
    TakeDown();
  }
  void OnUnloadImmediately() override {
    ForgetLevel();
    TakeDown();
  }
  static bool IsSame(const Sprocklet::Camera::ViewRect& one, const Sprocklet::Camera::ViewRect& other) {
    return std::tie(one.x, one.y, one.width, one.height) ==
           std::tie(other.x, other.y, other.width, other.height);
  }
  void TakeDown() {
    if (!std::exchange(_isStanding, false)) return;
    _standing.Cancel();
    Data().container->Reset();
    // Restores everything that still is as this level had set it.
    auto& frame = *_camera->bounds;
    // A value is put back only if it is still the one set here: 2.6 returns to the former offset,
    // but a 2.5 that someone else has set since then stays.
    if (frame.boundsOffset == settings->CameraBoundsOffset) frame.boundsOffset = _boundsOffset;
    if (frame.normal == settings->CameraBoundsNormal) frame.normal = _boundsNormal;
    if (IsSame(frame.viewRect, viewRect)) frame.viewRect = _viewRect;
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  ZipGameplayStateData _state;  // as it was saved last
  float _timer = 0;
  bool _isStanding = false;  // the level is seen
  bool _hasLoaded = false;
  CancellationSource _standing{Token()};
  float _boundsOffset = 0;  // of the camera, before
  Vector3 _boundsNormal{0};
  Sprocklet::Camera::ViewRect _viewRect;
};

static const NamedComponent<Processor> loader("Zip.Loader");

}  // namespace Vadirivu::ZipPuzzle::Game::Loader::Default
