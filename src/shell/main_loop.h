#pragma once

#include "shell/mode.h"

namespace Vadirivu::Sprocklet::Game::MainLoop {

struct InData {
  std::vector<Ref<Mode::IProcessor>> modes;  // that have started
  bool areAllThere = true;                   // else loops are missing, too
};

/// Plays what the modes bring, for as long as the game runs. Buttons start loops of other modes by their
/// names:
///
///   co_await SharedData::DI().Resolve<MainLoop::IProcessor>().GetLoop(ID("Shop")).AsyncRun();
class IProcessor : public IAsyncLoopProcessor<InData> {
 public:
  virtual IAsyncLoop& GetLoop(int /*id*/) { return None<IAsyncLoop>(); }
};

}  // namespace Vadirivu::Sprocklet::Game::MainLoop
