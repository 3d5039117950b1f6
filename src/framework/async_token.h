#pragma once

#include "engine/core/task.h"

// Tasks of the game pause together, at points of their own choosing:
//
//   Task<> Play(AsyncTokenEXT t) {
//     co_await WaitUntil([&] { return isStill; }, t);
//     co_await t.WaitBreak();  // held here while a break point of the loop is active
//   }

namespace Vadirivu {

/// While it is active and not disposed, it holds back all tasks whose token has it in its set.
struct AsyncBreakPoint {
  const int order;
  bool isActive = false;

  void Pause() { isActive = true; }
  void Resume() { isActive = false; }
};

/// The break points of one owner, in ascending order. A point ends with its last holder.
class AsyncBreakSet {
 public:
  std::shared_ptr<AsyncBreakPoint> Create(int order);
  bool IsBreak() const;
  /// Whether no active point stands before it.
  bool IsOnTop(const AsyncBreakPoint& point) const;
  /// Ends all waits on it, for good.
  void Dispose() { _isDisposed = true; }
  bool IsDisposed() const { return _isDisposed; }

 private:
  std::vector<std::weak_ptr<AsyncBreakPoint>> _breakPoints;
  bool _isDisposed = false;
};

/// A cancellation token together with the break points that can pause its task.
class AsyncTokenEXT : public Engine::CancellationToken {
 public:
  /// The token that is never cancelled.
  AsyncTokenEXT() = default;
  AsyncTokenEXT(Engine::CancellationToken token, std::shared_ptr<AsyncBreakSet> breakSet = nullptr)
      : CancellationToken(std::move(token)), _breakSet(std::move(breakSet)) {}
  /// Pauses like `t`, but is cancelled only by the other.
  AsyncTokenEXT(const AsyncTokenEXT& t, Engine::CancellationToken token)
      : CancellationToken(std::move(token)), _breakSet(t._breakSet) {}

  bool IsBreak() const { return _breakSet && !_breakSet->IsDisposed() && _breakSet->IsBreak(); }
  /// Goes on at once when nothing holds it, even with a cancelled token.
  Engine::Task<> WaitBreak() const;

  /// Runs a task between two such points: `co_await t.WaitTask([&] { return Load(id, t); })`.
  template <class Start>
  auto WaitTask(Start start) const -> decltype(start()) {
    return RunBetweenBreaks(*this, std::move(start));
  }

 private:
  template <class Start>
  static auto RunBetweenBreaks(AsyncTokenEXT t, Start start) -> decltype(start()) {
    co_await t.WaitBreak();
    if constexpr (std::same_as<decltype(start()), Engine::Task<>>) {
      co_await start();
      co_await t.WaitBreak();
    } else {
      auto result = co_await start();
      co_await t.WaitBreak();
      co_return result;
    }
  }

  std::shared_ptr<AsyncBreakSet> _breakSet;
};

}  // namespace Vadirivu
