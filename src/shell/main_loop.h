#pragma once

#include "shell/mode.h"

namespace Vadirivu::Sprocklet::Game::MainLoop {

struct InData {
  std::vector<Ref<Mode::IProcessor>> modes;  // that have started
};

/// Plays what the modes bring, for as long as the game runs.
class IProcessor : public IAsyncLoopProcessor<InData> {};

}  // namespace Vadirivu::Sprocklet::Game::MainLoop
