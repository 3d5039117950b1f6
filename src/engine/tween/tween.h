#pragma once

#include <concepts>
#include <functional>

#include "engine/core/task.h"
#include "engine/scene/scene.h"
#include "engine/tween/ease.h"

// Movement that runs by itself, in `Phase::Tweens`:
//
//   MoveTo(transform, {0, 2, 0}, 0.5f).SetEase(Ease::OutBack).SetDelay(0.1f).OnComplete([this] { Land(); });
//   co_await TweenTo([this] { return _fill; }, [this](float fill) { SetFill(fill); }, 1, 0.4f)
//       .SetTarget(*this)
//       .WaitForEnd(token);
//
//   auto show = Sequence::New();
//   show.Append(ScaleTo(transform, 1.2f, 0.2f)).Join(Blink());
//   show.AppendInterval(0.1f).Append(ScaleTo(transform, 1, 0.1f));

namespace Engine {

NAMED_ENUM(LoopKind, Restart, Yoyo, Incremental)

struct TweenState;

/// A handle: it may outlive its tween, which ends by itself. Then, or made without one, it does nothing and
/// is not alive.
///
/// A new tween touches nothing before the next run of the tweens, and is alive until then, even when it is
/// empty. It reads where it starts from when its own turn begins: after its delay, or when its sequence comes
/// to it.
class Tween {
 public:
  Tween() = default;
  explicit Tween(TweenState& state);

  /// Not killed yet. That includes waiting for its delay, being paused, and being kept at its end.
  bool IsAlive() const;
  /// Alive and on its way: also in its delay.
  bool IsPlaying() const;
  /// Alive, at its end. Only tweens that are kept stay so.
  bool IsComplete() const;
  bool operator==(const Tween&) const = default;

  // What follows counts from the next run on, and returns the tween.

  Tween& SetEase(Ease ease, float strength = 0, float period = 0);
  Tween& SetEase(const Curve& curve);
  /// Before the first loop only.
  Tween& SetDelay(float seconds);
  /// -1 repeats without end. A sequence plays an endless member once.
  Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart);
  /// The duration becomes a speed, in units or degrees per second.
  Tween& SetSpeedBased();
  /// Goes on in real time while the game stands still.
  Tween& SetUnscaled();
  /// Stays alive at its end, for another `Restart`.
  Tween& Keep();

  /// The object that it moves: the tween ends with it and can be found by it. Tweens of a transform have it.
  Tween& SetTarget(const Referable& target);
  /// Killed when the token is cancelled.
  Tween& Until(const CancellationToken& token);

  // Calling one of these again adds a callback; they are called in their order.

  Tween& OnStart(std::function<void()> callback);   // its turn begins
  Tween& OnUpdate(std::function<void()> callback);  // after each step
  Tween& OnComplete(std::function<void()> callback);
  Tween& OnKill(std::function<void()> callback);  // always comes, after a normal end too

  /// Ends it where it stands, but for punches and shakes: `OnComplete` does not come.
  void Kill();
  /// Jumps to its end, with all callbacks. An endless one is killed where it stands.
  void Complete();
  void Pause();
  void Play();
  /// From its start, delay included.
  void Restart();
  /// Ends when the loop that it is in has ended; `false` takes that back.
  void EndAfterLoop(bool ends = true);

  /// Ends at once when it is not alive, else in the update that finds it ended or killed.
  Task<> WaitForEnd(CancellationToken token = {}) const;

  /// Of one loop, in seconds.
  float Duration() const;

 protected:
  friend class Sequence;
  TweenState* Alive() const;

  TweenState* _state = nullptr;
  std::uint32_t _life = 0;
};

/// A tween that belongs to somebody: another one in its place ends it, and so does the end of its owner.
///
///   OwnedTween _hide{Token()};
///   _hide = ScaleTo(*root, 0, 0.2f);
///
/// The token is that of the feature, whose memory may outlast it.
class OwnedTween : public Tween {
 public:
  explicit OwnedTween(const CancellationToken& owner = {});
  OwnedTween(const OwnedTween&) = delete;
  ~OwnedTween();
  OwnedTween& operator=(const OwnedTween&) = delete;
  OwnedTween& operator=(const Tween& tween);

 private:
  CancellationToken _owner;
  int _ownerId = 0;
};

/// Plays tweens, pauses and callbacks in their places. An ease on it bends its clock: members and callbacks
/// come at eased times. What it holds belongs to it and is no longer killed, paused or found alone.
class Sequence : public Tween {
 public:
  Sequence() = default;
  static Sequence New();

  Sequence& Append(Tween tween);  // after all that is there
  Sequence& Join(Tween tween);    // together with the last one that was appended or joined
  Sequence& Insert(float time, Tween tween);
  Sequence& Prepend(Tween tween);  // all others come later by its length
  Sequence& AppendInterval(float seconds);
  Sequence& PrependInterval(float seconds);
  Sequence& Append(std::function<void()> callback);
  Sequence& Insert(float time, std::function<void()> callback);

 private:
  using Tween::Tween;
};

// By target. Members of sequences are left alone.

void KillTweens(const Referable& target, bool completes = false);
/// For tests, which must not disturb each other.
void KillAllTweens();

// Values. Those that touch a component want `SetTarget`.

Tween TweenTo(std::function<float()> get, std::function<void(float)> set, float to, float seconds);
Tween TweenTo(std::function<Vector2()> get, std::function<void(Vector2)> set, Vector2 to, float seconds);
Tween TweenTo(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 to, float seconds);
Tween TweenTo(std::function<Color()> get, std::function<void(Color)> set, Color to, float seconds);
/// Of a plain field: `TweenTo(*canvas, &CanvasGroup::alpha, 1, 0.3f)`. It dies with the object that has it.
template <std::derived_from<Referable> T, class Base, class Value>
Tween TweenTo(T& target, Value Base::* field, std::type_identity_t<Value> to, float seconds) {
  std::function<Value()> get = [&target, field] { return target.*field; };
  std::function<void(Value)> set = [&target, field](Value value) { target.*field = value; };
  return TweenTo(std::move(get), std::move(set), to, seconds).SetTarget(target);
}
/// The end is read again in each step.
Tween TweenTo(std::function<Vector3()> get, std::function<void(Vector3)> set, std::function<Vector3()> to,
              float seconds);
Tween TweenTo(std::function<float()> get, std::function<void(float)> set, std::function<float()> to,
              float seconds);
/// From a fixed start.
Tween TweenFrom(float from, float to, float seconds, std::function<void(float)> set);
/// Adds its steps to what is there, so that several act together.
Tween TweenBy(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 by, float seconds);
/// Swings back to where it began: `vibrato` times; with elasticity 0 it never swings to the other side. With a
/// target it is back at once when it is killed, and so is a shake.
Tween Punch(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 punch, float seconds,
            int vibrato = 10, float elasticity = 1);
/// `randomness` in degrees: how far the direction turns from one step to the next.
Tween Shake(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 strength, float seconds,
            int vibrato = 10, float randomness = 90, bool fadesOut = true);
/// Calls back after a while: `DelayedCall(0.5f, [] {...}).SetUnscaled()`.
Tween DelayedCall(float seconds, std::function<void()> callback);

// Transforms. The local forms move it as its parent sees it.

NAMED_ENUM(Axis, X, Y, Z)

Tween MoveTo(Transform& transform, Vector3 to, float seconds);
/// To where the other then is.
Tween MoveTo(Transform& transform, Transform& to, float seconds);
Tween MoveTo(Transform& transform, Axis axis, float to, float seconds);
Tween LocalMoveTo(Transform& transform, Vector3 to, float seconds);
Tween LocalMoveTo(Transform& transform, Axis axis, float to, float seconds);

/// The shortest way.
Tween RotateTo(Transform& transform, Quaternion to, float seconds);
Tween RotateTo(Transform& transform, Vector3 degrees, float seconds);
Tween LocalRotateTo(Transform& transform, Quaternion to, float seconds);
Tween LocalRotateTo(Transform& transform, Vector3 degrees, float seconds);
/// Each angle from where it stands to the end: whole turns are kept.
Tween TurnTo(Transform& transform, Vector3 degrees, float seconds);
Tween LocalTurnTo(Transform& transform, Vector3 degrees, float seconds);

Tween ScaleTo(Transform& transform, Vector3 to, float seconds);
Tween ScaleTo(Transform& transform, float to, float seconds);
Tween ScaleTo(Transform& transform, Axis axis, float to, float seconds);

// These add their steps to whatever else moves the transform.

Tween MoveBy(Transform& transform, Vector3 by, float seconds);
Tween LocalMoveBy(Transform& transform, Vector3 by, float seconds);
/// About the axes of the world, whole turns included.
Tween RotateBy(Transform& transform, Vector3 degrees, float seconds);
/// About its own axes.
Tween LocalRotateBy(Transform& transform, Vector3 degrees, float seconds);
Tween ScaleBy(Transform& transform, Vector3 by, float seconds);

Tween PunchPosition(Transform& transform, Vector3 punch, float seconds, int vibrato = 10,
                    float elasticity = 1);
Tween PunchRotation(Transform& transform, Vector3 degrees, float seconds, int vibrato = 10,
                    float elasticity = 1);
Tween PunchScale(Transform& transform, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween ShakePosition(Transform& transform, Vector3 strength, float seconds, int vibrato = 10,
                    float randomness = 90, bool fadesOut = true);
Tween ShakeRotation(Transform& transform, Vector3 degrees, float seconds, int vibrato = 10,
                    float randomness = 90, bool fadesOut = true);

/// In arcs, `height` up along y.
Tween JumpTo(Transform& transform, Vector3 to, float height, int jumps, float seconds);
Tween JumpTo(Transform& transform, Transform& to, float height, int jumps, float seconds);
Tween LocalJumpTo(Transform& transform, Vector3 to, float height, int jumps, float seconds);

/// From where it is through all points, at an even speed.
NAMED_ENUM(PathKind, Straight, CatmullRom)
Tween FollowPath(Transform& transform, std::vector<Vector3> points, float seconds,
                 PathKind kind = PathKind::Straight, int samplesPerSegment = 10);

}  // namespace Engine
