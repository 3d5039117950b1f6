#pragma once

#include "framework/async_loop.h"

// Loops of all modes stand in the same sequences. Each finds what it needs in the registry.
//
//   class Processor final : public AsyncLoopProcessorBase<IProcessor> {
//     Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override { ... }
//   };
//   static const NamedComponent<Processor> loop("Shell.EnvShow");
//
// The data of its mode gives it an id: `"ShowEnvironment": { "Shell.EnvShow": {} }`.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

using IProcessor = IAsyncLoopProcessor<>;

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop

namespace Vadirivu::Sprocklet {

/// Finds every loop of the game.
class ILoopDistributor {
 public:
  virtual ~ILoopDistributor() = default;
  /// Without a loop of this name: the missing loop, which ends at once with success.
  virtual IAsyncLoop& GetLoop(int id) = 0;
};

}  // namespace Vadirivu::Sprocklet
