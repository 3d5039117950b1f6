#include "engine/core/frame_loop.h"

#include <algorithm>
#include <cassert>

#include "engine/core/failure.h"
#include "engine/core/log.h"

namespace Engine {

TaskOwner::~TaskOwner() = default;
bool TaskOwner::HasRunningTasks() const {
  return _runningTasks > 0;
}

FrameWait::~FrameWait() = default;

void FrameWait::await_suspend(std::coroutine_handle<> task) {
  _task = task;
  FrameLoop::Get()._waits[static_cast<int>(_phase)].push_back(this);
}

FrameLoop& FrameLoop::Get() {
  static FrameLoop& loop = *new FrameLoop;  // never freed, as scenes may end with the program
  return loop;
}

void FrameLoop::RunFrame(float unscaledDelta) {
  _unscaledDelta = unscaledDelta;
  _unscaledNow += unscaledDelta;
  _now += Delta();
  ++_frame;
  for (int phase = 0; phase < static_cast<int>(Phase::Count); ++phase) Run(Phase{phase});
  EndFrame();
}

void FrameLoop::Run(Phase phase) {
  auto& systems = _systems[static_cast<int>(phase)];
  for (std::size_t i = 0; i < systems.size(); ++i) try {
      systems[i]();
    } catch (...) {
      LogError("in a frame: {}", CaughtFailure());  // it costs the rest of this system's frame, not the game
    }
  assert(_running.empty() && "a task must not run the frames that it waits for");
  auto& waits = _waits[static_cast<int>(phase)];
  _running.swap(waits);
  for (std::size_t i = 0; i < _running.size(); ++i) {
    auto* wait = _running[i];
    // Thousands don't fit into the cache.
    if (i + 8 < _running.size()) __builtin_prefetch(_running[i + 8]);
    if (i + 4 < _running.size()) __builtin_prefetch(_running[i + 4]->_task.address());
    if (IsOver(*wait)) {
      wait->_task.resume();
    } else {
      waits.push_back(wait);
    }
  }
  _running.clear();
}

bool FrameLoop::IsOver(FrameWait& wait) {
  if (wait._token.IsCancelled()) return true;
  try {
    return wait.IsOver();
  } catch (...) {
    wait._failure = std::current_exception();
    return true;
  }
}

void FrameLoop::EndFrame() {
  // Moved out first, as what is freed may let others go.
  std::vector<std::unique_ptr<TaskOwner>> freed;
  for (auto& owner : _letGo)
    if (!owner->HasRunningTasks()) freed.push_back(std::move(owner));
  std::erase(_letGo, nullptr);
}

bool FrameLoop::IsIdle() const {
  return _letGo.empty() && std::ranges::all_of(_waits, [](auto& waits) { return waits.empty(); });
}

Delay::Delay(float seconds, CancellationToken token, bool isScaled)
    : FrameWait(std::move(token), Phase::Update), _isOver(seconds <= 0), _isScaled(isScaled) {
  auto& loop = FrameLoop::Get();
  // Frames add up with small errors, which must not cost one more.
  _end = (isScaled ? loop.Now() : loop.UnscaledNow()) + seconds - 1e-5;
}

Delay Pace::Wait(float seconds, CancellationToken token) {
  auto& loop = FrameLoop::Get();
  // What took longer than a frame was no wait of this row.
  _last = std::max(_last, loop.Now() - loop.Delta()) + seconds;
  return Delay(static_cast<float>(_last - loop.Now()), std::move(token));
}

bool Delay::IsOver() {
  auto& loop = FrameLoop::Get();
  return (_isScaled ? loop.Now() : loop.UnscaledNow()) >= _end;
}

}  // namespace Engine
