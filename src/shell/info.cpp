#include "shell/info.h"

#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::Game::Info::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    _saver = SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
    CanShowLevelMenu.Setup(_saver->Deserialize(SaverKeys::CanShowLevelMenu, true));
  }
  void Save() override {
    _saver->Serialize(CanShowLevelMenu.Value(), SaverKeys::CanShowLevelMenu);
    _saver->Save();
  }

  Ref<Shared::Saver::IProcessor> _saver;
};

static const NamedComponent<Processor> info("Shell.Info");

}  // namespace Vadirivu::Sprocklet::Game::Info::Default
