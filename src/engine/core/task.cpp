/*
 * Handles how coroutines end, and builds on that to wait for several tasks or repeat work each
 * frame. A running task is counted in its owners, which keeps them from being freed at the end of
 * a frame. When it ends, it releases them and passes control to its awaiter, or cleans up after
 * itself if its handle was dropped.
 */
#include "engine/core/task.h"

#include <algorithm>

#include "engine/core/failure.h"
#include "engine/core/log.h"

namespace Engine {

PromiseBase::~PromiseBase() = default;

void PromiseBase::Keep(const TaskOwner& owner) {
  ++owner._runningTasks;
  _owners.push_back(&owner);
}

/// The owners are free now, not when the frame goes: one may hold the `Task` of a task of its own.
std::coroutine_handle<> PromiseBase::End(std::coroutine_handle<> task) noexcept {
  for (auto* owner : _owners) --owner->_runningTasks;
  // Copied first, as destroying the task frees this promise.
  auto awaiter = _awaiter;
  if (_isForgotten) {
    ReportFailure();
    task.destroy();  // and this with it
  }
  return awaiter ? awaiter : std::noop_coroutine();
}

void PromiseBase::unhandled_exception() noexcept {
  _failure = std::current_exception();
}

void PromiseBase::ReportFailure() noexcept {
  try {
    if (_failure) std::rethrow_exception(_failure);
  } catch (const Cancelled&) {
  } catch (...) {
    LogError("a task that nobody awaits has failed: {}", CaughtFailure());
  }
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr failure;
  // The tasks already run side by side, so awaiting them in turn takes only as long as the
  // slowest. A failure doesn't stop the loop, so the later ones are still waited for.
  for (auto& task : tasks) try {
      co_await task;
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  if (failure) std::rethrow_exception(failure);
}

Task<int> WhenAny(std::vector<Task<>> tasks, CancellationToken token) {
  auto first = [&] { return std::ranges::find_if(tasks, &Task<>::IsDone); };
  if (first() == tasks.end()) co_await WaitUntil([&] { return first() != tasks.end(); }, token);
  auto ended = first();
  // It has ended, so this doesn't wait; it only passes on a failure.
  co_await *ended;
  co_return static_cast<int>(ended - tasks.begin());
}

static Task<> RunEachFrame(Phase phase, CancellationToken until, std::function<void()> run) {
  while (true) {
    // Outside the try, so that cancelling `until` throws out of the loop and ends the task.
    co_await NextFrame(until, phase);
    try {
      run();
    } catch (const Cancelled&) {  // what it asked has ended; it goes on
    } catch (...) {
      LogError("in a frame: {}", CaughtFailure());
    }
  }
}

void EachFrame(Phase phase, CancellationToken until, std::function<void()> run) {
  if (!until.IsCancelled()) RunEachFrame(phase, std::move(until), std::move(run)).Forget();
}

}  // namespace Engine
