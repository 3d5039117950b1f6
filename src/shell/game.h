#pragma once

#include "framework/module.h"

namespace Vadirivu::Sprocklet::AppVersionHandler {
class IProcessor;
}

namespace Vadirivu::Sprocklet::Game {

struct InData {
  Ref<AppVersionHandler::IProcessor> appVersionHandler;
};

/// The whole game: it builds every service and mode in their order and starts the main loop.
class IProcessor : public IModuleProcessor<InData> {
 public:
  Ref<IAsyncLoop> loop;
};

/// Ties a mode to others for as long as the game runs: a counter, a switch in the settings.
namespace Bridge {
class IProcessor : public IActivatableProcessor<> {};
}  // namespace Bridge

}  // namespace Vadirivu::Sprocklet::Game
