#pragma once

#include "shell/core/loops.h"

namespace Vadirivu::Sprocklet::Game::Preset {

struct InData {
  Ref<VodavaVozazu::Game::IProcessor> vodavaVozazu;
  Ref<Info::IProcessor> info;
};

/// One situation of the game: a level, the map, the first moment. The first that is ready decides what runs
/// next.
class IProcessor : public IModuleProcessor<InData> {
 public:
  virtual bool IsReady() { return false; }
  virtual void Start() {}
  virtual void Complete(LoopResult) {}
};

}  // namespace Vadirivu::Sprocklet::Game::Preset
