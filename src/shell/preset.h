#pragma once

#include "framework/async_loop.h"

namespace Vadirivu::Sprocklet::Game::Preset {

/// One situation of the game: a level, the map, the first moment. The first that is ready decides what runs
/// next.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool IsReady() { return false; }
  virtual void Start() {}
  virtual void Complete(LoopResult) {}
};

}  // namespace Vadirivu::Sprocklet::Game::Preset
