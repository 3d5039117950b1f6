#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "zip/game.h"

// From the level's number to the last zip. Loops that boards need as well serve both.

namespace Vadirivu::ZipPuzzle::Game::AsyncLoop {

using Sprocklet::PlayedLevel;

/// Builds the current level and lets the player open its zips. It can't be lost.
class Main final : public Loop, PlayedLevel {
  bool IsSolved() const override { return !ZipGame().container->HasLockedZips(); }
  bool HasMoved() const override { return ZipGame().container->AnyZipsMoved(); }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    SetCurrent();
    auto& di = SharedData::DI();
    int level = di.Resolve<VodavaVozazu::Game::Info::IProcessor>().CurrentLevelNumber;
    int id = di.Resolve<VodavaVozazu::Game::Converter::IProcessor>().level->ToGameplayID(level);
    auto& loader = *ZipGame().loader;
    if (loader.LoadState() != LoadState::Unloaded) loader.UnloadImmediately();
    co_await AsyncLoadInLoop(loader, id, t);
    di.Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    ZipGame().input->Activate();
  }
  Task<> Run(AsyncTokenEXT t) override {
    if (ZipGame().container->Zips().empty()) PassOver();  // or its reward would be for nothing
    co_await WaitUntil([this] { return IsSolved(); }, t);
  }
  /// Its zips are damaged: nobody could ever win it. As it isn't saved, it may be played again when they are
  /// mended.
  void PassOver() {
    auto& progress = SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
    int next = progress.CurrentLevelNumber + 1;
    LogWarning("level {} has no zips: the next one comes", next - 1);
    progress.CurrentLevelNumber.Set(next);
    progress.LastUnlockedLevelNumber.Set(std::max(progress.LastUnlockedLevelNumber.Value(), next));
    Fail();
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    ZipGame().input->Deactivate();
    co_return;
  }
};
static const NamedComponent<Main> play("Zip.Play");

/// A fresh level is first seen from near; then the camera steps back.
class PuzzleDefaultShow final : public Loop {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    ZipGame().input->isHeld = true;
    co_return;
  }
  Task<> Run(AsyncTokenEXT t) override {
    if (PlayedLevel::Current().HasMoved()) co_return;
    auto& bounds = *_camera->bounds;
    _rectToPlay = std::exchange(bounds.viewRect, viewRect);
    bounds.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
    SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    co_await Delay(delay, t);

    _camera->SetBlendType(blendType);
    bounds.viewRect = *std::exchange(_rectToPlay, {});
    bounds.RefreshImmediately();
    _camera->Blender().Refresh();
    co_await WaitUntil([this] { return !_camera->Blender().IsBlending(); }, t);
    _camera->SetBlendType(0);
  }
  /// However it ends, the camera stands where the level is played.
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    ZipGame().input->isHeld = false;
    if (result == LoopResult::Success) co_return;
    if (_rectToPlay) _camera->bounds->viewRect = *std::exchange(_rectToPlay, {});
    _camera->SetBlendType(0);
    _camera->bounds->RefreshImmediately();
    _camera->Blender().RefreshImmediately();
  }

  float delay = 0.8f;
  int blendType = 2;                                               // of the way back
  Sprocklet::Camera::ViewRect viewRect{0.5f, 0.5f, 1.25f, 0.95f};  // at first
  FIELDS(delay, blendType, viewRect)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  std::optional<Sprocklet::Camera::ViewRect> _rectToPlay;  // while the other one counts
};
static const NamedComponent<PuzzleDefaultShow> show("Zip.Show");

/// The thing hops, as long as nobody has touched anything.
class ItemBounce final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    if (!PlayedLevel::Current().HasMoved()) ZipGame().container->item->bounceAnimator->Play();
    co_return;
  }
};
static const NamedComponent<ItemBounce> itemBounce("Zip.ItemBounce");

class Unload final : public Loop {
  Task<> Run(AsyncTokenEXT t) override { return AsyncUnloadInLoop(*ZipGame().loader, t); }
};
static const NamedComponent<Unload> unload("Zip.Unload");

}  // namespace Vadirivu::ZipPuzzle::Game::AsyncLoop
