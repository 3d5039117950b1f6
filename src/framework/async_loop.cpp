/*
 * Plays the runs of a loop and settles how each one ends. `Start` replaces the current run, and
 * `Play` awaits the hook in front, starts the body beside itself and awaits the run. The body's
 * end, a failure and a cancellation all lead to `Run::End`, which wakes `Play`. With a result it
 * raises `Ended` and awaits the hook behind; an exception skips both.
 */
#include "framework/async_loop.h"

#include "engine/core/at_end.h"

namespace Vadirivu {

template class ModuleProcessorBase<IAsyncLoopProcessor<>>;
template class AsyncLoopProcessorBase<IAsyncLoopProcessor<>>;
template class LoopOf<IAsyncLoopProcessor<>>;

Task<LoopResult> IAsyncLoop::AsyncRun() {
  co_return LoopResult::Success;
}

Task<> AsyncFail(IAsyncLoop& loop, CancellationToken token) {
  loop.Fail();
  co_await WaitUntil([&loop] { return !loop.IsActive(); }, token);
}

Task<> LoopBody::OnBeforeLoop(AsyncTokenEXT) {
  co_return;
}
Task<> LoopBody::OnAfterLoop(LoopResult, AsyncTokenEXT) {
  co_return;
}

/// Each run has its own flag and tokens, so that one that was replaced can't end the next. Awaiting it lasts
/// until its body ends, or until the update after its failure or cancellation: no body can hold up the code
/// that waits for the loop.
struct LoopRuns::Run {
  explicit Run(const CancellationToken& lifetime) : outer(lifetime) {}

  CancellationSource outer;
  CancellationSource inner{outer.Token()};
  bool hasFailed = false, isActive = false;

  std::optional<LoopResult> result;
  std::exception_ptr failure;
  bool isOver = false;
  std::coroutine_handle<> awaiter;

  // Several ways lead here, so only the first call resumes the awaiter.
  void End() {
    if (!std::exchange(isOver, true) && awaiter) awaiter.resume();
  }
  bool await_ready() const { return isOver; }
  void await_suspend(std::coroutine_handle<> task) { awaiter = task; }
  // An exception goes before a failure, and a failure before the body's result: `Success` returned
  // after `Fail` still gives `Failed`.
  LoopResult await_resume() const {
    if (failure) std::rethrow_exception(failure);
    if (hasFailed) return LoopResult::Failed;
    if (!result) throw Engine::Cancelled{};
    return *result;
  }
};

Task<LoopResult> LoopRuns::Start(CancellationToken lifetime) {
  auto run = std::make_shared<Run>(lifetime);
  if (auto replaced = std::exchange(_run, run)) replaced->outer.Cancel();
  // Weak, or the run would be kept alive by a callback on its own token.
  run->outer.Token().OnCancel([run = std::weak_ptr(run)] {
    if (auto cancelled = run.lock()) EndSoon(cancelled).Forget();
  });
  return Play(_loop, _body, run, _breakSet);
}

Task<LoopResult> LoopRuns::Play(IAsyncLoop& loop, LoopBody& body, std::shared_ptr<Run> run,
                                std::shared_ptr<AsyncBreakSet> breakSet) {
  Engine::AtEnd end([&run] { run->isActive = false; });
  AsyncTokenEXT t(run->outer.Token(), breakSet);

  co_await body.OnBeforeLoop(t);
  run->isActive = true;
  loop.Started.Raise();
  PlayBody(loop, body, run, {run->inner.Token(), breakSet}).Forget();
  // A failure that is already known ends the run here, not a frame later.
  if (run->hasFailed) run->End();

  LoopResult result;
  {
    Engine::AtEnd endInner([&run] {
      // The result is taken by now, so a late `Fail` finds the flag set and does nothing.
      run->hasFailed = true;
      run->inner.Cancel();
    });
    result = co_await *run;
  }
  loop.Ended.Raise(result);
  co_await body.OnAfterLoop(result, t);
  co_return result;
}

Task<> LoopRuns::PlayBody(IAsyncLoop&, LoopBody& body, std::shared_ptr<Run> run, AsyncTokenEXT t) {
  try {
    run->result = co_await body.AsyncLoop(t);
  } catch (...) {
    if (run->isOver) throw;  // nobody waits for it any more, but an error must be logged
    run->failure = std::current_exception();
  }
  run->End();
}

Task<> LoopRuns::EndSoon(std::shared_ptr<Run> run) {
  // Takes no token, since a cancelled run must still get to its end.
  co_await NextFrame();
  run->End();
}

void LoopRuns::Fail() {
  if (std::exchange(_run ? _run->hasFailed : _hasFailedBefore, true)) return;
  if (_run) EndSoon(_run).Forget();
  _body.OnFail();
}

void LoopRuns::Cancel() {
  // The copy keeps this run alive if cancelling it leads to a new `Start`.
  if (auto run = _run) {
    run->hasFailed = true;
    run->outer.Cancel();
  }
  _body.OnCancel();
}

bool LoopRuns::IsActive() const {
  return _run && _run->isActive;
}
CancellationToken LoopRuns::InternalToken() const {
  return _run ? _run->inner.Token() : CancellationToken();
}

}  // namespace Vadirivu
