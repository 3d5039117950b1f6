#pragma once

#include <array>
#include <concepts>
#include <coroutine>
#include <cstdint>
#include <deque>
#include <exception>

#include "engine/core/cancellation.h"

namespace Engine {

/// A frame from its beginning to its end. At each point the engine's own work for it comes first, then go on
/// the tasks that wait for it, in the order in which they began to wait.
enum class Phase {
  Input,              // the touches of the frame are fixed
  Physics,            // steps of fixed length, with triggers and collisions
  PreUpdate,          // sliding band points
  Update,             // pointer events of the UI, polled waits, delays, what components do each frame
  Tweens,             // all that moves by itself
  PreLateUpdate,      // deferred changes, then touches on the board
  LastPreLateUpdate,  // scrolling and zooming
  LateUpdate,
  PostLateUpdate,  // the camera, then all that follows it
  Draw,
  Count
};

/// An object whose tasks may outlast it: once let go, it is freed when the last of them has ended.
class TaskOwner {
 public:
  TaskOwner() = default;
  TaskOwner(const TaskOwner&) = delete;
  TaskOwner& operator=(const TaskOwner&) = delete;
  virtual ~TaskOwner();

  /// Also those of what it owns.
  virtual bool HasRunningTasks() const;

 private:
  friend struct PromiseBase;
  mutable int _runningTasks = 0;
};

/// A task that waits for a phase, and there for its condition. It lives in the task's own frame.
class FrameWait {
 public:
  FrameWait(CancellationToken token, Phase phase) : _token(std::move(token)), _phase(phase) {}
  FrameWait(const FrameWait&) = delete;
  virtual ~FrameWait();

  bool await_ready() const {
    _token.ThrowIfCancelled();
    return false;
  }
  void await_suspend(std::coroutine_handle<> task);
  void await_resume() const {
    if (_failure) std::rethrow_exception(_failure);
    _token.ThrowIfCancelled();
  }

 protected:
  virtual bool IsOver() { return true; }

 private:
  friend class FrameLoop;
  CancellationToken _token;
  Phase _phase;
  std::coroutine_handle<> _task;
  std::exception_ptr _failure;
};

class FrameLoop {
 public:
  static FrameLoop& Get();

  /// Everything that happens between two pictures. A test plays the game with this alone.
  void RunFrame(float unscaledDelta = 1 / 60.f);
  /// One point of it. A task that starts to wait for a phase while it runs waits for the next frame's.
  void Run(Phase phase);

  /// Work of the engine itself, done first in its phase for as long as the program runs.
  void AddSystem(Phase phase, std::function<void()> run) {
    _systems[static_cast<int>(phase)].push_back(std::move(run));
  }

  // Seconds. Scaled time stands still while the game does.
  float Delta() const { return _unscaledDelta * timeScale; }
  float UnscaledDelta() const { return _unscaledDelta; }
  double Now() const { return _now; }
  double UnscaledNow() const { return _unscaledNow; }
  std::int64_t Frame() const { return _frame; }
  float timeScale = 1;

  void LetGo(std::unique_ptr<TaskOwner> owner) { _letGo.push_back(std::move(owner)); }
  /// Frees objects that were let go and have no more tasks.
  void EndFrame();
  /// False while something waits or is still to be freed. A program that ends before has lost a task.
  bool IsIdle() const;

 private:
  friend class FrameWait;
  static bool IsOver(FrameWait& wait);

  std::array<std::deque<std::function<void()>>, static_cast<int>(Phase::Count)> _systems;
  std::array<std::vector<FrameWait*>, static_cast<int>(Phase::Count)> _waits;
  std::vector<FrameWait*> _running;
  std::vector<std::unique_ptr<TaskOwner>> _letGo;
  float _unscaledDelta = 0;
  double _now = 0, _unscaledNow = 0;
  std::int64_t _frame = 0;
};

/// Goes on in the next run of the phase.
inline FrameWait NextFrame(CancellationToken token = {}, Phase phase = Phase::Update) {
  return {std::move(token), phase};
}

/// Asks its condition once a frame, the first time in the next run of the phase.
template <std::predicate Condition>
class WaitUntil : public FrameWait {
 public:
  explicit WaitUntil(Condition condition, CancellationToken token = {}, Phase phase = Phase::Update)
      : FrameWait(std::move(token), phase), _condition(std::move(condition)) {}

 private:
  bool IsOver() override { return _condition(); }
  Condition _condition;
};

/// Waits until it is cancelled.
inline auto Forever(CancellationToken token) {
  return WaitUntil([] { return false; }, std::move(token));
}

/// Goes on in the first update after this many seconds; with 0 or less, at once.
class Delay : public FrameWait {
 public:
  explicit Delay(float seconds, CancellationToken token = {}, bool isScaled = true);
  bool await_ready() const { return FrameWait::await_ready() || _isOver; }

 private:
  bool IsOver() override;
  bool _isOver, _isScaled;
  double _end;
};

/// Waits that follow each other. Together they take as long on a slow device: several may end in one frame.
///
///   Pace pace;
///   for (auto& coin : coins) {
///     Send(coin);
///     co_await pace.Wait(0.1f, token);
///   }
class Pace {
 public:
  Delay Wait(float seconds, CancellationToken token = {});

 private:
  double _last = FrameLoop::Get().Now();  // when the wait before was to end
};

}  // namespace Engine
