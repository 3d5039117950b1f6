/*
 * Reads at the start whether the map comes next, and writes it back when Save() is called, as
 * AskForMap() does.
 */
#include "shell/info.h"

#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::Game::Info::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  // With nothing saved yet, the map comes next.
  void OnInit() override { CanShowLevelMenu.Setup(Saver().Deserialize(SaverKeys::CanShowLevelMenu, true)); }
  void Save() override {
    Saver().Serialize(CanShowLevelMenu.Value(), SaverKeys::CanShowLevelMenu);
    Saver().Save();
  }
};

static const NamedComponent<Processor> info("Shell.Info");

}  // namespace Vadirivu::Sprocklet::Game::Info::Default
