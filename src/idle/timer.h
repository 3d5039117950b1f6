#pragma once

#include "engine/core/signal.h"
#include "engine/core/task.h"

namespace Vadirivu {

/// Counts up or down to a target:
///
///   Timer offer;
///   offer.Setup(10, 0);
///   offer.ObserveTick.Subscribe(Token(), [this](float now, float) { ShowSeconds(now); });
///   offer.ObserveFinish.Subscribe(Token(), [this] { Close(); });
///   offer.Start();
class Timer {
 public:
  Engine::Signal<float, float> ObserveTick;  // time and target: at the start, then once a frame
  Engine::Signal<> ObserveFinish;
  float TimeScale = 1;

  Timer() = default;
  Timer(const Timer&) = delete;

  void Setup(float currentTime, float targetTime, float timeOnRestart = 0,
             bool autoRestartAfterFinish = false);
  void Start();
  void Stop() { _running.Cancel(); }
  void Restart();
  float CurrentTime() const { return _currentTime; }
  float TargetTime() const { return _targetTime; }

 private:
  Engine::Task<> Run(Engine::CancellationToken token);

  float _currentTime = 0, _targetTime = 0, _timeOnRestart = 0;
  bool _isAutoRestart = false;
  Engine::CancellationSource _running;
};

}  // namespace Vadirivu
