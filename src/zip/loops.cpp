#include "engine/input/input.h"
#include "services/progress/converter.h"
#include "services/progress/game_data.h"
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
    int level = PlayerProgress().CurrentLevelNumber;
    int id = di.Resolve<VodavaVozazu::Game::Converter::IProcessor>().level->ToGameplayID(level);
    auto& loader = *ZipGame().loader;
    if (loader.LoadState() != LoadState::Unloaded) loader.UnloadImmediately();
    co_await AsyncLoadInLoop(loader, id, t);
    di.Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    ZipGame().input->Activate();
  }
  Task<> Run(AsyncTokenEXT t) override {
    if (ZipGame().container->Zips().empty()) PassOver();  // or its reward would be for nothing
    co_await t.WaitTask([&] { return WaitForWin(t); });
  }
  Task<> WaitForWin(CancellationToken token) {
    co_await WaitUntil([this] { return IsSolved(); }, token);
  }
  /// Its zips are damaged: nobody could ever win it. As it isn't saved, it may be played again when they are
  /// mended.
  void PassOver() {
    auto& progress = PlayerProgress();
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

/// How the camera sees a thing.
struct Framing {
  float delay = 0.8f;  // so long at first
  int blendType = 2;   // of the way from there
  Vector3 Normal{-1, 0, 0};
  Sprocklet::Camera::ViewRect ViewRect;
  FIELDS(delay, blendType, Normal, ViewRect)
};
/// Things name theirs; the others have the last one.
struct Framings {
  ListedDictionary<std::string, Framing> byThing;
  Framing fallback;
  const Framing& Of(ID thing) const {
    for (auto& [name, framing] : byThing)
      if (ID(name) == thing) return framing;
    return fallback;
  }
  FIELDS(byThing, fallback)
};

/// A fresh level is first seen from near; then the camera steps back. Its zips can be pulled meanwhile.
class PuzzleDefaultShow final : public Loop {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Task<> Run(AsyncTokenEXT t) override {
    if (PlayedLevel::Current().HasMoved()) co_return;
    auto& item = *ZipGame().container->item;
    auto& from = settingsFrom.Of(item.CameraBlendPositionType);
    _before = {_camera->bounds->normal, _camera->bounds->viewRect};
    Frame(from.Normal, from.ViewRect);
    _camera->Blender().RefreshImmediately();
    auto& background = *SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background;
    background.Refresh();
    co_await Delay(from.delay, t);

    _camera->SetBlendType(from.blendType);
    auto& to = settingsTo.Of(item.CameraBlendToPositionType);
    Frame(to.Normal, to.ViewRect);
    ZipGame().loader->viewRect = to.ViewRect;
    _camera->Blender().Refresh();
    co_await WaitUntil([this] { return !_camera->Blender().IsBlending(); }, t);
    _camera->SetBlendType(0);
    background.Refresh();
  }
  /// However it ends, the camera stands where the level is played.
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    auto before = std::exchange(_before, {});
    if (result == LoopResult::Success || !before) co_return;
    _camera->SetBlendType(0);
    Frame(before->first, before->second);
    _camera->Blender().RefreshImmediately();
  }
  void Frame(const Vector3& normal, const Sprocklet::Camera::ViewRect& viewRect) const {
    _camera->bounds->normal = normal;
    _camera->bounds->viewRect = viewRect;
    _camera->bounds->RefreshImmediately();
  }

  Framings settingsFrom, settingsTo;
  FIELDS(settingsFrom, settingsTo)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  std::optional<std::pair<Vector3, Sprocklet::Camera::ViewRect>> _before;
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

/// All that the level has on its table.
class Hide final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& container = *ZipGame().container;
    if (!container.item) LogError("item is null 039303");
    container.item->SetActive(false);
    for (auto& placed : container.Placed()) placed.zip->Object().SetActive(false);
    co_return;
  }
};
static const NamedComponent<Hide> hide("Zip.Hide");

class HintWhenIdle final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto isOpen = [](auto& zip) { return zip->IsUnlocked(); };
    // In a lesson a hand shows the first one.
    if (Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Tutorial))
      co_await WaitUntil([&] { return std::ranges::any_of(ZipGame().container->Zips(), isOpen); }, t);
    CancellationSource locked(t);
    Zip::BeckonWhenIdle(
        ZipGame().container->Zips(), [] { return CameraRig().Blender().IsBlending(); }, locked.Token())
        .Forget();
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
  }
};
static const NamedComponent<HintWhenIdle> hintWhenIdle("Zip.HintWhenIdle");

/// Shows a box, wherever the zips are.
class CameraForRubberChallenge final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& camera = CameraRig();
    auto& bounds = *camera.bounds;
    bounds.normal = Normal;
    bounds.viewRect = ViewRect;
    bounds.boundsOffset = BoundsOffset;
    bounds.bounds = Engine::Bounds{FieldCenter, FieldSize / 2.f};
    bounds.RefreshImmediately();
    camera.Blender().RefreshImmediately();
    SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    co_return;
  }
  Vector3 Normal{-1, -0.4f, 0};
  Sprocklet::Camera::ViewRect ViewRect{0.5f, 0.5f, 0.95f, 0.6f};
  float BoundsOffset = 2.5f;
  Vector3 FieldCenter{-0.1f, 0, 0}, FieldSize{0, 3, 3};
  FIELDS(Normal, ViewRect, BoundsOffset, FieldCenter, FieldSize)
};
static const NamedComponent<CameraForRubberChallenge> cameraForRubberChallenge(
    "Zip.CameraForRubberChallenge");

class Unload final : public Loop {
  Task<> Run(AsyncTokenEXT t) override { return AsyncUnloadInLoop(*ZipGame().loader, t); }
};
static const NamedComponent<Unload> unload("Zip.Unload");

}  // namespace Vadirivu::ZipPuzzle::Game::AsyncLoop
