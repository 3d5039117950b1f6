/*
 * Waits for one call of a signal without values.
 */
#include "toolkit/reactive.h"

namespace Vadirivu {

Engine::Task<> AsyncWaitCall(Engine::Signal<>& signal, Engine::CancellationToken token) {
  bool isCalled = false;
  // Leaving the coroutine ends this source and with it the handler, which writes to a local.
  Engine::CancellationSource heard(token);
  signal.Subscribe(heard.Token(), [&] { isCalled = true; });
  co_await Engine::WaitUntil([&] { return isCalled; }, token);
}

}  // namespace Vadirivu
