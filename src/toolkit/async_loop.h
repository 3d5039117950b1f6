#pragma once

#include "engine/core/task.h"

namespace Vadirivu::ToolKit {

/// Repeats a task until it is cancelled; then it can run anew. The task must wait for a frame at least once,
/// or the frame never ends.
///
///   AsyncLoop<> blink([this](auto token) { return Blink(token); });
///   blink.Run().Forget();
template <class... Args>
class AsyncLoop {
 public:
  explicit AsyncLoop(std::function<Engine::Task<>(Args..., Engine::CancellationToken)> task)
      : _task(std::move(task)) {}

  Engine::Task<> Run(Args... args) { return Repeat(_task, _running.Token(), std::move(args)...); }
  void Cancel() { _running.Restart(); }

 private:
  /// It outlives the loop, whose end it notices by the token.
  static Engine::Task<> Repeat(std::function<Engine::Task<>(Args..., Engine::CancellationToken)> task,
                               Engine::CancellationToken token, Args... args) {
    while (!token.IsCancelled()) co_await task(args..., token);
  }

  std::function<Engine::Task<>(Args..., Engine::CancellationToken)> _task;
  Engine::CancellationSource _running;
};

}  // namespace Vadirivu::ToolKit
