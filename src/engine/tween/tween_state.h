#pragma once

#include "engine/tween/tween.h"

// Inside the tweens: nothing else includes this.

namespace Engine {

/// The value that a tween moves.
struct Motion {
  virtual ~Motion();
  /// Reads where it starts from.
  virtual void Begin() {}
  /// 0 is its start and 1 its end. Some eases go beyond, and so do incremental loops.
  virtual void Apply(float progress) = 0;
  /// It is killed, maybe on its way.
  virtual void Leave() {}
  /// From where it stands now to its end, for tweens that are told a speed.
  virtual float Distance() { return 0; }
};

struct SequenceItem {
  double start = 0, length = 0;
  TweenState* tween = nullptr;  // or else ...
  std::function<void()> callback = {};
  double at = -1;  // where its tween stands; -1 before its turn
  bool isCalled = false;
};

/// One tween. Its place is used again after its end, with another `life`.
struct alignas(64) TweenState {
  // What each step of a tween needs comes first, as thousands don't fit into the cache.
  std::uint32_t life = 1;
  bool isAlive = false, isPaused = false, isMember = false, isUnscaled = false;
  bool hasBegun = false, hasTarget = false, isSequence = false, isKept = false;
  LoopKind loopKind = LoopKind::Restart;
  Ease ease = Ease::Unset;
  int loops = 1;
  float delay = 0, duration = 0;
  double time = 0;  // since its start, delay included
  std::unique_ptr<Motion> motion;

  // Most tweens have none of these.
  struct Rare {
    Curve curve;
    std::function<void()> onStart, onUpdate, onComplete, onKill;
    CancellationToken until;
    int untilId = 0;
  };
  std::unique_ptr<Rare> rare;

  std::weak_ptr<void> targetLife;
  const Referable* target = nullptr;
  bool isSpeedBased = false;
  int loopsBefore = 0;  // 0: it does not end early
  int loop = 0;         // that it is in
  float strength = 0, period = 0;

  std::vector<SequenceItem> items;  // by their start
  double now = 0, lastStart = 0;

  Rare& Rarely() { return rare ? *rare : *(rare = std::make_unique<Rare>()); }
  void Call(std::function<void()> Rare::* callback);

  double Total() const { return static_cast<double>(duration) * std::max(loops, 1); }
  double Length() const { return delay + Total(); }
  bool IsTargetGone() const { return hasTarget && targetLife.expired(); }

  void Step(double delta);
  void Begin();
  /// To a time of its own, in seconds since its start. Rewinding is silent.
  void Go(double to, double offset, bool isSilent, bool isBefore = false);
  void BeginPass();
  void GoInLoop(float t, double offset, bool isSilent);
  void PlayItems(double to, bool isForward, double offset, bool isSilent);
  void End();
  void Kill();
  float Curved(float t) const;
};

Tween NewTween(std::unique_ptr<Motion> motion, float seconds);
Tween NewTween(std::unique_ptr<Motion> motion, float seconds, const Referable& target);

}  // namespace Engine
