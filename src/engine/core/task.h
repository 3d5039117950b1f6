#pragma once

#include <optional>

#include "engine/core/frame_loop.h"

namespace Engine {

template <class T = void>
class Task;

struct PromiseBase {
  /// A task keeps alive the object whose member it is, and every owner that it gets by reference.
  template <class... Arguments>
  explicit PromiseBase(const Arguments&... arguments) {
    (KeepOwner(arguments), ...);
  }
  PromiseBase(const PromiseBase&) = delete;
  ~PromiseBase();

  std::suspend_never initial_suspend() noexcept { return {}; }
  struct GoOnWithAwaiter {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> task) noexcept {
      return task.promise().End(task);
    }
    void await_resume() noexcept {}
  };
  GoOnWithAwaiter final_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept;

  void ReportFailure() noexcept;

  std::coroutine_handle<> _awaiter;
  std::exception_ptr _failure;
  bool _isForgotten = false;

 private:
  template <class Argument>
  void KeepOwner(const Argument& argument) {
    if constexpr (std::derived_from<Argument, TaskOwner>) Keep(argument);
  }
  void Keep(const TaskOwner& owner);
  std::coroutine_handle<> End(std::coroutine_handle<> task) noexcept;

  std::vector<const TaskOwner*> _owners;
};

template <class T>
struct Promise : PromiseBase {
  using PromiseBase::PromiseBase;
  Task<T> get_return_object();
  template <class Value>
  void return_value(Value&& value) {
    _value.emplace(std::forward<Value>(value));
  }
  T Take() { return std::move(*_value); }
  std::optional<T> _value;
};

template <>
struct Promise<void> : PromiseBase {
  using PromiseBase::PromiseBase;
  Task<void> get_return_object();
  void return_void() {}
  void Take() {}
};

/// Runs at once, up to its first wait. When its `Task` is dropped it goes on alone and reports a failure.
template <class T>
class [[nodiscard]] Task {
 public:
  using promise_type = Promise<T>;

  Task(Task&& other) noexcept : _task(std::exchange(other._task, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(_task, other._task);
    return *this;
  }
  ~Task() {
    if (!_task) return;
    if (!_task.done()) {
      _task.promise()._isForgotten = true;
    } else {
      _task.promise().ReportFailure();
      _task.destroy();
    }
  }

  /// Says that nobody will await this task.
  void Forget() && {}
  bool IsDone() const { return _task.done(); }

  bool await_ready() const { return _task.done(); }
  void await_suspend(std::coroutine_handle<> awaiter) { _task.promise()._awaiter = awaiter; }
  T await_resume() {
    if (auto failure = std::exchange(_task.promise()._failure, {})) std::rethrow_exception(failure);
    return _task.promise().Take();
  }

 private:
  friend promise_type;
  explicit Task(std::coroutine_handle<promise_type> task) : _task(task) {}
  std::coroutine_handle<promise_type> _task;
};

template <class T>
Task<T> Promise<T>::get_return_object() {
  return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}
inline Task<void> Promise<void>::get_return_object() {
  return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

/// Goes on when all have ended, with the first failure in their order.
Task<> WhenAll(std::vector<Task<>> tasks);
/// Goes on when one has ended, with its place in the list: at once, or in the update that finds it. When
/// several have, the first in the list counts. The others run on; their results are ignored.
Task<int> WhenAny(std::vector<Task<>> tasks, CancellationToken token = {});

template <class... Tasks>
std::vector<Task<>> ListOf(Tasks&&... tasks) {
  std::vector<Task<>> list;
  (list.push_back(std::forward<Tasks>(tasks)), ...);
  return list;
}

/// Runs something in every frame until the token is cancelled, the first time in the next run of the phase. An
/// exception is logged and costs one frame, not the others.
void EachFrame(Phase phase, CancellationToken until, std::function<void()> run);

}  // namespace Engine
