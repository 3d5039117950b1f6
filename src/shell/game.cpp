#include "shell/game.h"

#include "services/progress/info.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/app_version_handler.h"
#include "shell/info.h"
#include "shell/main_loop.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "stage/light/light.h"

namespace Vadirivu::Sprocklet::Game::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  /// Services come first: what is built later finds them in the registry.
  void OnInit() override {
    auto& di = SharedData::DI();
    saver->Init();
    di.Register<Shared::Saver::IProcessor>(*saver);
    SharedData::SoftGems = saver->Deserialize<int>(SaverKeys::SoftGems);
    Data().appVersionHandler->ProcessGameplayData(*saver);
    camera->Init();
    di.Register<Camera::IProcessor>(*camera);
    environment->Init();
    di.Register<Environment::IProcessor>(*environment);
    light->Init();
    di.Register<Shared::Light::IProcessor>(*light);

    info->Init();
    di.Register<Info::IProcessor>(*info);
    progress->Init();
    di.Register<VodavaVozazu::Game::Info::IProcessor>(*progress);
    InitModules(modes);
    mainLoop->Init({modes});
    loop = *mainLoop;
    bridges.InitBridges({});
    mainLoop->AsyncRun().Forget();
  }
  void OnDispose() override { bridges.DisposeBridges(); }

  Ref<Shared::Saver::IProcessor> saver;
  Ref<Camera::IProcessor> camera;
  Ref<Environment::IProcessor> environment;
  Ref<Shared::Light::IProcessor> light;
  Ref<Info::IProcessor> info;
  Ref<VodavaVozazu::Game::Info::IProcessor> progress;
  std::vector<Ref<Mode::IProcessor>> modes;
  Ref<MainLoop::IProcessor> mainLoop;
  BridgeContainer<Bridge::IProcessor> bridges;
  FIELDS(saver, camera, environment, light, info, progress, modes, mainLoop, bridges)
};

static const NamedComponent<Processor> game("Shell.Game");

}  // namespace Vadirivu::Sprocklet::Game::Default
