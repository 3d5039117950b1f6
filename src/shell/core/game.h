#pragma once

#include "framework/module.h"

namespace Vadirivu::Sprocklet::AppVersionHandler {
class IProcessor;
}
namespace Vadirivu::VodavaVozazu::Game {
class IProcessor;
}

namespace Vadirivu::Sprocklet::Game {

struct InData {
  Ref<AppVersionHandler::IProcessor> appVersionHandler;
};

/// The whole game: it builds every service and mode in their order and starts the main loop.
class IProcessor : public IModuleProcessor<InData> {
 public:
  Ref<VodavaVozazu::Game::IProcessor> vodavaVozazu;
  Ref<IAsyncLoop> loop;
};

/// Ties the shell to a mode for as long as the game runs: a counter, a switch in the settings.
namespace Bridge {
struct InData {
  Ref<VodavaVozazu::Game::IProcessor> vodavaVozazu;
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bridge

}  // namespace Vadirivu::Sprocklet::Game
