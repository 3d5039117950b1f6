/*
 * Calls a function once a frame from a coroutine that nobody awaits. Ticker and coroutine share
 * one Ticking, so the callback outlives the ticker until the coroutine ends. Stop doesn't break
 * off the wait; it leaves a flag for the coroutine to find.
 */
#include "toolkit/async_ticker.h"

#include "engine/core/failure.h"
#include "engine/core/log.h"
#include "engine/core/task.h"

namespace Vadirivu {

struct AsyncTicker::Ticking {
  Engine::Phase timing;
  Engine::CancellationToken until;
  std::function<void(float)> tick;
  bool isStopped = false;

  static Engine::Task<> Run(std::shared_ptr<Ticking> self) {
    while (true) {
      co_await Engine::NextFrame(self->until, self->timing);
      // Stop may have come during the wait. Without this the callback would run once more, perhaps
      // after its owner is gone.
      if (self->isStopped) co_return;
      try {
        self->tick(Engine::FrameLoop::Get().Delta());
      } catch (const Engine::Cancelled&) {  // what it asked has ended; it ticks on
      } catch (...) {
        Engine::LogError("in a tick: {}", Engine::CaughtFailure());
      }
    }
  }
};

void AsyncTicker::Run(Engine::Phase timing, Engine::CancellationToken until,
                      std::function<void(float)> tick) {
  if (until.IsCancelled()) return;
  if (_ticking) {
    _ticking->timing = timing;
    return;
  }
  _ticking = std::make_shared<Ticking>(timing, std::move(until), std::move(tick));
  Ticking::Run(_ticking).Forget();
}

AsyncTicker::AsyncTicker() = default;
AsyncTicker::~AsyncTicker() {
  Stop();
}

void AsyncTicker::Stop() {
  if (_ticking) _ticking->isStopped = true;
  _ticking.reset();
}

}  // namespace Vadirivu
