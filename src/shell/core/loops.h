#pragma once

#include "framework/async_loop.h"
#include "framework/input.h"

namespace Vadirivu::VodavaVozazu::Game {
class IProcessor;
}
namespace Vadirivu::Sprocklet::Game::Info {
class IProcessor;
}

// The shell's own loops: splash, backgrounds, all that stands between two levels. A sequence names them, and
// those of the modes, by their ids.
//
//   class Processor final : public AsyncLoopProcessorBase<IProcessor> {
//     Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override { ... }
//   };
//   static const NamedComponent<Processor> loop("Shell.EnvShow");
//
// In assets/shell/shell.json, `loops` gives it an id: `"ShowEnvironment": { "Shell.EnvShow": {} }`.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// What every shell loop gets. Another mode adds itself here.
struct InData {
  Ref<IInputManager> input;
  Ref<VodavaVozazu::Game::IProcessor> vodavaVozazu;
  Ref<Info::IProcessor> info;
};

class IProcessor : public IAsyncLoopProcessor<InData> {};

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop

namespace Vadirivu::Sprocklet {

/// Finds every loop of the game.
class ILoopDistributor {
 public:
  virtual ~ILoopDistributor() = default;
  /// The missing loop, which ends at once with success, when there is none.
  virtual IAsyncLoop& GetLoop(int id) = 0;
};

}  // namespace Vadirivu::Sprocklet
