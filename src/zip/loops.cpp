#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "zip/game.h"

// From the level's number to the last zip. What a board does in the same way, does the same loop.

namespace Vadirivu::ZipPuzzle::Game::AsyncLoop {

using Sprocklet::Game::AsyncLoop::IProcessor;

/// Builds the current level and lets the player open its zips. It can't be lost.
namespace Main {

class Processor final : public AsyncLoopProcessorBase<IProcessor>, Sprocklet::PlayedLevel {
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
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await WaitUntil([this] { return IsSolved(); }, t);
    co_return LoopResult::Success;
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    ZipGame().input->Deactivate();
    co_return;
  }
};

static const NamedComponent<Processor> loop("Zip.Play");

}  // namespace Main

/// A fresh level is first seen from near; then the camera steps back.
namespace PuzzleDefaultShow {

struct Settings {
  float delay = 0.8f;
  int blendType = 2;
  Sprocklet::Camera::ViewRect viewRect{0.5f, 0.5f, 1.25f, 0.95f};  // at first
  FIELDS(delay, blendType, viewRect)
};

class Processor final : public AsyncLoopProcessorBase<IProcessor> {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    ZipGame().input->isHeld = true;
    co_return;
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    if (Sprocklet::PlayedLevel::Current().HasMoved()) co_return LoopResult::Success;
    auto& bounds = *_camera->bounds;
    _rect = std::exchange(bounds.viewRect, settings->viewRect);
    bounds.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
    SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    co_await Delay(settings->delay, t);

    _camera->SetBlendType(settings->blendType);
    bounds.viewRect = *std::exchange(_rect, {});
    bounds.RefreshImmediately();
    _camera->Blender().Refresh();
    co_await WaitUntil([this] { return !_camera->Blender().IsBlending(); }, t);
    _camera->SetBlendType(0);
    co_return LoopResult::Success;
  }
  /// However it ends, the camera stands where the level is played.
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    ZipGame().input->isHeld = false;
    if (result == LoopResult::Success) co_return;
    if (_rect) _camera->bounds->viewRect = *std::exchange(_rect, {});
    _camera->SetBlendType(0);
    _camera->bounds->RefreshImmediately();
    _camera->Blender().RefreshImmediately();
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  std::optional<Sprocklet::Camera::ViewRect> _rect;  // for playing, while another one counts
};

static const NamedComponent<Processor> loop("Zip.Show");

}  // namespace PuzzleDefaultShow

/// The thing hops once, as long as nobody has touched anything.
namespace ItemBounce {
class Processor final : public AsyncLoopProcessorBase<IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (!Sprocklet::PlayedLevel::Current().HasMoved()) ZipGame().container->item->bounceAnimator->Play();
    co_return LoopResult::Success;
  }
};
static const NamedComponent<Processor> loop("Zip.ItemBounce");
}  // namespace ItemBounce

namespace Unload {
class Processor final : public AsyncLoopProcessorBase<IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await AsyncUnloadInLoop(*ZipGame().loader, t);
    co_return LoopResult::Success;
  }
};
static const NamedComponent<Processor> loop("Zip.Unload");
}  // namespace Unload

}  // namespace Vadirivu::ZipPuzzle::Game::AsyncLoop
