/*
 * Moves a time towards its target by one scaled frame step at a time, raising a tick each frame
 * and a finish on arrival, after which the run ends or begins again from the restart time.
 */
#include "idle/timer.h"

#include <algorithm>
#include <cmath>

namespace Vadirivu {

void Timer::Setup(float currentTime, float targetTime, float timeOnRestart, bool autoRestartAfterFinish) {
  _currentTime = currentTime;
  _targetTime = targetTime;
  _timeOnRestart = timeOnRestart;
  _isAutoRestart = autoRestartAfterFinish;
}

void Timer::Start() {
  _running.Restart();
  Run(_running.Token()).Forget();
}

void Timer::Restart() {
  Stop();
  _currentTime = _timeOnRestart;
  Start();
}

/// A handler may stop the timer or start it anew, which ends this run.
Engine::Task<> Timer::Run(Engine::CancellationToken token) {
  ObserveTick.Raise(_currentTime, _targetTime);
  while (true) {
    co_await Engine::NextFrame(token);
    float step = Engine::FrameLoop::Get().Delta() * TimeScale;
    // Works in both directions and can't overshoot: from 0.01 to 0 with a step of 0.016 it adds
    // -0.01. The step must not be negative, as std::clamp needs its bounds in order.
    _currentTime += std::clamp(_targetTime - _currentTime, -step, step);
    bool isOver = std::abs(_currentTime - _targetTime) < 1e-5f;
    if (isOver) _currentTime = _targetTime;
    ObserveTick.Raise(_currentTime, _targetTime);
    if (!isOver || token.IsCancelled()) continue;
    ObserveFinish.Raise();
    if (token.IsCancelled() || !_isAutoRestart) co_return;
    _currentTime = _timeOnRestart;
    ObserveTick.Raise(_currentTime, _targetTime);
  }
}

}  // namespace Vadirivu
