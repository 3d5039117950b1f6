#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "framework/module.h"

// Movement as data: how a screen pops in, how a button gives way. It is a list of steps, in a file or in
// place:
//
//   "show": "ui/motions/pop-in.json"
//   "show": [{ "kind": "ScaleTo", "value": 0.5, "seconds": 0 },
//            { "kind": "ScaleTo", "value": 1, "seconds": 0.3, "ease": "OutBack" },
//            { "kind": "FadeTo", "value": 1, "seconds": 0.2, "order": "Join" }]

namespace Engine {
class ParticleSystem;
}

namespace Vadirivu::ToolKit {

// What a step does to its target. By default the target is what the motion is played on.
// clang-format off
NAMED_ENUM(MotionKind,
  // `value` is the end.
  FadeTo,  // of the canvas group; only x counts
  ScaleTo, SizeTo, MoveTo, LocalMoveTo, RotateTo, LocalRotateTo,
  TurnTo, LocalTurnTo,  // like the two before, but whole turns are kept
  JumpTo,
  // To `point`, wherever it is by then.
  MoveToPoint, JumpToPoint,
  // `value` is added, also to what else moves the target.
  ScaleBy, MoveBy, LocalMoveBy, RotateBy, LocalRotateBy,
  // They come back to where they began.
  PunchScale, PunchPosition, ShakePosition,
  // Back to how the view was when it was created.
  ScaleToInit, MoveToInit, RotateToInit,
  TakeTouches,  // from now on, or with `value` 0 let them through
  Wait, Play, Call, Place)
// clang-format on

/// When a step starts: after all before it, together with the last one, at `time`, or before all that is
/// there.
NAMED_ENUM(MotionOrder, Append, Join, Insert, Prepend)

/// Whether a step counts when the motion is played, when its end is applied at once, or both.
NAMED_ENUM(MotionUse, Always, Played, Applied)

/// What a motion is played on.
struct MotionTarget {
  Ref<Transform> transform;
  Ref<Transform> scaled;  // a view may scale something else
  Ref<Engine::Rectangle> rectangle;
  Ref<Engine::CanvasGroup> group;
  Vector3 initPosition{0}, initScale{1};
  Quaternion initRotation{1, 0, 0, 0};

  MotionTarget() = default;
  explicit MotionTarget(Transform& transform);
};

struct MotionStep {
  int id = 0;  // by which code finds it
  MotionKind kind = MotionKind::Wait;
  MotionOrder order = MotionOrder::Append;
  float time = 0;
  MotionUse use = MotionUse::Always;

  Vector3 value{0};         // one number stands for all three
  bool isMirrored = false;  // or its opposite, by chance
  float seconds = 0.25f, delay = 0;
  Engine::Ease ease = Engine::Ease::OutQuad;
  Engine::Curve curve;  // in place of the ease
  int loops = 1;
  Engine::LoopKind loopKind = Engine::LoopKind::Restart;
  bool isSpeedBased = false;  // then `seconds` is a speed, in units a second
  bool isUnscaled = false;

  int vibrato = 10;
  float elasticity = 1, randomness = 90;
  bool fadesOut = true;
  float power = 1;
  int jumps = 1;

  Engine::OptionalRef<Transform> target, point;
  Engine::OptionalRef<Engine::ParticleSystem> particles;
  std::function<void()> call;

  void VisitFields(Engine::FieldVisitor& visitor);
  Engine::Tween Start(const MotionTarget& on) const;
  void Apply(const MotionTarget& on) const;
};

class Motion {
 public:
  std::vector<MotionStep> steps;
  int loops = 1;  // an endless one starts where its last step ends, if that has an end of its own
  Engine::LoopKind loopKind = Engine::LoopKind::Restart;
  Engine::Ease ease = Engine::Ease::Linear;  // of the whole, on top of those of its steps
  bool isUnscaled = false;

  /// Steps at its beginning that take no time happen at once. An empty one ends in the next run of the
  /// tweens.
  Engine::Tween Start(const MotionTarget& on) const;
  /// Puts everything where it would end.
  void Apply(const MotionTarget& on) const;
  /// The first with this id.
  MotionStep* Find(int id);

  friend void Visit(Engine::FieldVisitor& visitor, Motion& motion);
};

/// Plays a motion on something, one at a time.
class SequenceAnimator : public IAnimator<> {
 public:
  Motion motion;
  Engine::OptionalRef<Transform> target;  // or else its own object
  bool playsOnEnable = false;             // whenever it comes to be seen, also when a view shows at once

  void Play() override;
  void PlayImmediately() override;
  void Stop() override { _sequence.Kill(); }
  void Reset() { Stop(); }
  bool IsPlaying() const override { return _sequence.IsPlaying(); }

  FIELDS(motion, target, playsOnEnable)

 protected:
  /// For points and calls that only code knows.
  virtual void SetupBeforePlay(Motion&) {}
  void OnEnable() override {
    if (playsOnEnable) Play();
  }
  void OnDisable() override {
    if (playsOnEnable) _sequence.Complete();
  }
  void OnDestroy() override { Stop(); }

 private:
  MotionTarget Target() const;
  Engine::Tween _sequence;
};

/// All of its movement is in its data.
class ShakeAnimator final : public SequenceAnimator {};

/// As the rectangle tells its place.
Engine::Tween AnchoredMoveTo(Engine::Rectangle& rectangle, Vector2 to, float seconds);

/// Waits until a tween has ended or was killed; at once when it is not alive.
Task<> AsyncWaitForCompletion(Engine::Tween tween, CancellationToken token = {});
/// A cancelled token kills the tween, and the wait ends as usual.
Task<> AsyncWaitForCompletionV2(Engine::Tween tween, CancellationToken token);

}  // namespace Vadirivu::ToolKit
