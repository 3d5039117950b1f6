#pragma once

#include <functional>
#include <memory>

#include "engine/core/frame_loop.h"

namespace Vadirivu {

/// Calls something once a frame with the scaled seconds since the last one. The first call comes in the next
/// run of the phase. A failing call is logged, and the next ones still come.
class AsyncTicker {
 public:
  AsyncTicker();
  AsyncTicker(const AsyncTicker&) = delete;
  ~AsyncTicker();

  /// While it ticks, this only moves it to another phase, from the next wait on.
  void Run(Engine::Phase timing, Engine::CancellationToken until, std::function<void(float)> tick);
  void Stop();

 private:
  struct Ticking;
  std::shared_ptr<Ticking> _ticking;
};

}  // namespace Vadirivu
