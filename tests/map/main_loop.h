/*
 * Looks up a loop by id among those that a test has put in, the first match winning.
 */
#pragma once

#include "shell/main_loop.h"

namespace Vadirivu::VodavaVozazu::Test {

/// Finds loops by their names.
struct MainLoop final : ModuleProcessorBase<Sprocklet::Game::MainLoop::IProcessor> {
  IAsyncLoop& GetLoop(int id) override {
    for (auto& loop : loops)
      if (loop->GetID() == id) return *loop;
    // An unknown id gives None and no error.
    return None<IAsyncLoop>();
  }
  std::vector<Ref<IAsyncLoop>> loops;
};

}  // namespace Vadirivu::VodavaVozazu::Test
