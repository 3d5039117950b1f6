/*
 * Puts the surroundings of a level in place before it is played and takes them away afterwards.
 * The loading loop frames the camera, publishes the level's flags, loads the environment, and then
 * decides whether a picture on the world canvas stands in for its main background. That order
 * matters, because the decision reads the flags from GameData. The unloading loop undoes both the
 * picture and the environment, while a separate loop picks which props are seen.
 */
#include "puzzle/level/game.h"
#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"
#include "services/variants/ab_splitter.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Frames the board and puts the level's environment behind it.
class DefaultEnvLoad final : public Loop {
  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    _environment = SharedData::DI().TryResolve<Sprocklet::Environment::IProcessor>();
    InitModules(loops);
  }

  // All the work is done here and Run stays empty, so the environment is ready before the loop
  // proper begins.
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    auto& bounds = *_camera->bounds;
    bounds.bounds = Puzzle().gameplay->field->Bounds();
    // Only the first loop puts the camera in place at once. Later ones just hand over the new
    // bounds here.
    if (SharedData::IsFirstLoop) {
      bounds.Activate();
      bounds.RefreshImmediately();
      _camera->Blender().RefreshImmediately();
    }
    // The level is chosen here, so from now on its flags are known, even though it isn't built yet.
    auto flags = LevelSettings::Load().GetFlags(FindGameplayID(board));
    // Has to be set before CanReplaceEnvironmentWithBg is asked, which reads it from there.
    GameData::LevelFlags = flags.value_or(LevelFlags::None);
    int id = FindEnvironmentID(board);
    co_await AsyncLoadInLoop(*_environment->loader, id, t);
    auto& worldUI = *_camera->worldUI;
    // An unknown level has its flags stored as None, which would pass the test for long and zip
    // levels. Asking for flags as well keeps the environment's own background for it.
    if (worldUI.levelBG->HasSkinVariant(id) && flags && CanReplaceEnvironmentWithBg()) {
      worldUI.AdjustWorldCanvasToCamera(distanceFromCamera);
      worldUI.levelBG->Show(id);
      _environment->background->main->HideImmediately();
    } else {
      // The picture of an earlier level may still be there.
      worldUI.levelBG->Hide();
    }
    co_await RunAll();
  }
  /// Their results don't matter here.
  Task<> RunAll() {
    std::vector<Task<LoopResult>> runs;
    for (auto& loop : loops) runs.push_back(loop->AsyncRun());
    for (auto& run : runs) co_await run;
  }
  Task<> Run(AsyncTokenEXT) override { co_return; }

  // Looks at the flags in GameData, not at the board, so its answer holds for the level whose
  // flags were stored last.
  static bool CanReplaceEnvironmentWithBg() {
    auto has = [](LevelFlags flag) { return Has(GameData::LevelFlags, flag); };
    return GetABVariant("art_version") > 0 && !has(LevelFlags::Long) && !has(LevelFlags::ZipLevel) &&
           !has(LevelFlags::ZipVodavaVozazu);
  }

  BoardOf board = BoardOf::Level;
  float distanceFromCamera = 50;
  // Set up in OnInit and awaited last, once the background has been decided.
  std::vector<Ref<IProcessor>> loops;
  FIELDS(board, distanceFromCamera, loops)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  Ref<Sprocklet::Environment::IProcessor> _environment;
};

static const NamedComponent<DefaultEnvLoad> defaultEnvLoad("Puzzle.EnvironmentLoad");

class EnvUnload final : public Loop {
  Task<> Run(AsyncTokenEXT) override { co_return; }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT t) override {
    CameraRig().worldUI->levelBG->Hide();
    co_await AsyncUnloadInLoop(*SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().loader, t);
  }
};

static const NamedComponent<EnvUnload> envUnload("Puzzle.EnvironmentUnload");

using Sprocklet::Environment::Prop::PositionFlags;

/// Shows the things at the edges of the view, or only those above or below, as the player's remote value says.
class BackgroundPropLoad final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    // Each prop is set either way, so one that was hidden before comes back when the value allows
    // it.
    for (auto& prop : SharedData::DI().TryResolve<Sprocklet::Environment::IProcessor>().background->props)
      IsShown(static_cast<int>(prop->PositionFlags())) ? prop->main->ShowImmediately()
                                                       : prop->main->HideImmediately();
    co_return;
  }
  // The place is a set of bits: a prop with both Top and Bottom is shown for Up and for Bottom,
  // one with neither only in the default case.
  static bool IsShown(int place) {
    using namespace Tornquil::RemoteConfig;
    switch (RemoteConfig::GetConfig<LevelConfig>().EnvironmentPropsVersion()) {
      case EnvironmentPropsVersion::None:
        return false;
      case EnvironmentPropsVersion::Up:
        return (place & static_cast<int>(PositionFlags::Top)) != 0;
      case EnvironmentPropsVersion::Bottom:
        return (place & static_cast<int>(PositionFlags::Bottom)) != 0;
      default:
        return true;
    }
  }
};

static const NamedComponent<BackgroundPropLoad> backgroundPropLoad("Puzzle.Props");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
