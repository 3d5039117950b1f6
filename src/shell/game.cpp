/*
 * Starts the game in one pass: services, modes, main loop, bridges. Each service is initialised
 * before it is registered, so whoever resolves it later finds it ready. A missing camera throws,
 * and nothing after it is started. On disposal the bridges are taken down here, those of the last
 * mode first.
 */
#include "shell/game.h"

#include <ranges>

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
  /// Services come first: modes find them in the registry.
  void OnInit() override {
    auto& di = SharedData::DI();
    saver->Init();
    di.Register<Shared::Saver::IProcessor>(*saver);
    // The saved gems are copied into the shared data before any mode starts.
    SharedData::SoftGems = saver->Deserialize<int>(SaverKeys::SoftGems);
    camera->Init();
    di.Register<Camera::IProcessor>(*camera);
    if (!camera->main->EngineCamera()) throw std::runtime_error("nothing can be seen without a camera");
    environment->Init();
    di.Register<Environment::IProcessor>(*environment);
    light->Init();
    di.Register<Shared::Light::IProcessor>(*light);

    info->Init();
    di.Register<Info::IProcessor>(*info);
    progress->Init();
    di.Register<VodavaVozazu::Game::Info::IProcessor>(*progress);
    Data().appVersionHandler->ProcessGameplayData(*saver);
    for (auto& child : modes->Children()) {
      auto* mode = child->TryGet<Mode::IProcessor>();
      if (mode) _modes.push_back(*mode);
      // Of a damaged file, which has been told, nothing is there.
      if (!mode && child->TryGet<Engine::Component>())
        LogError("\"{}\" stands among the modes, but has no \"Mode\"", child->Name());
    }
    InitModules(_modes);
    // With five children and four modes the flag is false. The main loop then skips its check of
    // the sequences, which would otherwise report each loop that the absent mode should have
    // brought.
    mainLoop->Init({_modes, _modes.size() == modes->Children().size()});
    loop = *mainLoop;
    // The main loop registers itself during its Init(), so bridges can already resolve it here,
    // and they stand before its first pass.
    for (auto& mode : _modes) mode->bridges.InitBridges({});
    // Nobody awaits the loop: it runs on after OnInit() has returned.
    mainLoop->AsyncRun().Forget();
  }
  void OnDispose() override {
    for (auto& mode : _modes | std::views::reverse) mode->bridges.DisposeBridges();
  }

  Ref<Shared::Saver::IProcessor> saver;
  Ref<Camera::IProcessor> camera;
  Ref<Environment::IProcessor> environment;
  Ref<Shared::Light::IProcessor> light;
  Ref<Info::IProcessor> info;
  Ref<VodavaVozazu::Game::Info::IProcessor> progress;
  Ref<SceneObject> modes;
  Ref<MainLoop::IProcessor> mainLoop;
  FIELDS(saver, camera, environment, light, info, progress, modes, mainLoop)

  std::vector<Ref<Mode::IProcessor>> _modes;
};

static const NamedComponent<Processor> game("Shell.Game");

}  // namespace Vadirivu::Sprocklet::Game::Default
