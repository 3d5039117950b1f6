/*
 * Builds the running game in a single OnInit: saved data first, then the view services, the puzzle
 * mode, the main loop and the bridges. Each service is initialised before it is registered. The
 * bridges are tied before the loop starts and released on dispose.
 */
#include "shell/core/game.h"

#include "puzzle/level/game.h"
#include "services/saver.h"
#include "services/saver_keys.h"
#include "shell/camera_map/camera.h"
#include "shell/camera_map/environment.h"
#include "shell/core/app_version_handler.h"
#include "shell/core/info.h"
#include "shell/core/loops.h"
#include "ui/light.h"

namespace Vadirivu::Sprocklet::Game::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  /// Services come first: what is built later finds them in the registry.
  void OnInit() override {
    auto& di = SharedData::DI();
    saver->Init();
    // The challenge preset resolves the saver while the main loop initialises, so it must be
    // registered by then.
    di.Register<Shared::Saver::IProcessor>(*saver);
    SharedData::SoftGems = saver->Deserialize<int>(SaverKeys::SoftGems);
    // Needs the initialised saver, and clears outdated level and loop data before the puzzle and
    // the loops are set up.
    Data().appVersionHandler->ProcessGameplayData(*saver);
    camera->Init();
    di.Register<Camera::IProcessor>(*camera);
    environment->Init();
    di.Register<Environment::IProcessor>(*environment);
    light->Init();
    di.Register<Shared::Light::IProcessor>(*light);

    info->Init();
    vodavaVozazu->Init();
    mainLoop->Init({*vodavaVozazu->gameplay->input, vodavaVozazu, info});
    loop = *mainLoop;
    bridges.InitBridges({vodavaVozazu});
    // It runs as long as the game does, so OnInit doesn't wait for it.
    mainLoop->AsyncRun().Forget();
  }
  void OnDispose() override { bridges.DisposeBridges(); }

  Ref<Shared::Saver::IProcessor> saver;
  Ref<Camera::IProcessor> camera;
  Ref<Environment::IProcessor> environment;
  Ref<Shared::Light::IProcessor> light;
  Ref<Info::IProcessor> info;
  Ref<AsyncLoop::IProcessor> mainLoop;
  BridgeContainer<Bridge::IProcessor> bridges;
  FIELDS(saver, camera, environment, light, info, vodavaVozazu, mainLoop, bridges)
};

static const NamedComponent<Processor> game("Shell.Game");

}  // namespace Vadirivu::Sprocklet::Game::Default
