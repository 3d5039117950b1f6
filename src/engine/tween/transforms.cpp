/*
 * Builds the tweens that move, turn and scale a Transform. Plain changes pair a getter with a
 * setter and go to TweenTo, TweenBy, Punch or Shake; the shortest turn, added turns, jumps and
 * paths have Motions of their own, handed to NewTween. A tween calls Begin when its turn comes, to
 * read the start, and then Apply with the eased progress, which may leave 0 to 1. Distance may
 * come before Begin, as it turns a speed into a duration. The transform is held by reference, so
 * each tween gets it as its target and ends with it.
 */
#include <algorithm>

#include "engine/tween/tween_state.h"

namespace Engine {

namespace {

// How a tween sees one value of a transform. It never runs once the transform is gone.

using Get = std::function<Vector3()>;
using Set = std::function<void(Vector3)>;

Get Position(Transform& transform) {
  return [&transform] { return transform.Position(); };
}
Set SetPosition(Transform& transform) {
  return [&transform](Vector3 value) { transform.SetPosition(value); };
}
Get LocalPosition(Transform& transform) {
  return [&transform] { return transform.LocalPosition(); };
}
Set SetLocalPosition(Transform& transform) {
  return [&transform](Vector3 value) { transform.SetLocalPosition(value); };
}
Get Scale(Transform& transform) {
  return [&transform] { return transform.LocalScale(); };
}
Set SetScale(Transform& transform) {
  return [&transform](Vector3 value) { transform.SetLocalScale(value); };
}
/// Read back as 0 to 360, hardly nothing may be nearly a whole turn.
Vector3 WithoutWholeTurns(Vector3 degrees) {
  // 359.995 becomes -0.005, so a turn to 90 goes forward by 90 and not back by 270. 359.5 stays:
  // that is taken for a real angle.
  for (int i = 0; i < 3; ++i)
    if (degrees[i] > 359.99f) degrees[i] -= 360;
  return degrees;
}
Get Euler(Transform& transform) {
  return [&transform] { return WithoutWholeTurns(transform.Euler()); };
}
Set SetEuler(Transform& transform) {
  return [&transform](Vector3 value) { transform.SetEuler(value); };
}
Get LocalEuler(Transform& transform) {
  return [&transform] { return WithoutWholeTurns(transform.LocalEuler()); };
}
Set SetLocalEuler(Transform& transform) {
  return [&transform](Vector3 value) { transform.SetLocalEuler(value); };
}

/// One axis alone, so that others may move the rest.
Tween AxisTo(Transform& transform, Get get, Set set, Axis axis, float to, float seconds) {
  int i = static_cast<int>(axis);
  return TweenTo([get, i] { return get()[i]; },
                 [get, set, i](float value) {
                   // Read afresh at each step: with (1, 2, 3) and a y of 5 it writes (1, 5, 3). A
                   // vector kept from the start would undo what moves the other two axes.
                   auto all = get();
                   all[i] = value;
                   set(all);
                 },
                 to, seconds)
      .SetTarget(transform);
}

/// The shortest way from one rotation to another.
struct Rotate final : Motion {
  Rotate(Transform& transform, bool isLocal, Quaternion to)
      : transform(transform), isLocal(isLocal), to(to) {}

  Quaternion Now() const { return isLocal ? transform.LocalRotation() : transform.Rotation(); }
  void Begin() override { from = Now(); }
  void Apply(float progress) override {
    // slerp takes the nearer way round and goes on past `to` when an ease overshoots. At exactly 1
    // the end is written as given, without rounding.
    auto now = progress == 1 ? to : glm::slerp(from, to, progress);
    isLocal ? transform.SetLocalRotation(now) : transform.SetRotation(now);
  }
  // Asks Now and not `from`, because a speed becomes a duration before Begin has run.
  float Distance() override {
    // This is the cosine of half the angle: 0.7071 gives 45 and so 90 degrees. A quaternion and
    // its negative are the same rotation, so the sign is dropped; rounding can lift the value just
    // over 1, where acos gives no number.
    float cosine = glm::dot(Now(), to);
    return glm::degrees(2 * std::acos(std::min(std::abs(cosine), 1.f)));
  }

  Transform& transform;
  bool isLocal;
  Quaternion from{1, 0, 0, 0}, to;
};

/// Adds turns to whatever else turns it.
struct AddRotation final : Motion {
  AddRotation(Transform& transform, bool isLocal, Vector3 by)
      : transform(transform), isLocal(isLocal), by(by) {}

  // Takes off the turn that the last step added and puts on the whole turn up to now: with 90
  // degrees about y, going from 0.4 to 0.5 nets 9 degrees. Progress 0 takes its own part off
  // again, which a restart relies on.
  void Apply(float progress) override {
    auto now = FromEuler(by * progress), before = glm::inverse(added);
    // On the right it turns about the transform's own axes, on the left about those of the world.
    // `before` stands next to the rotation in both, so that it cancels `added` first.
    if (isLocal) {
      transform.SetLocalRotation(transform.LocalRotation() * before * now);
    } else {
      transform.SetRotation(now * before * transform.Rotation());
    }
    added = now;
  }
  // Whole turns count: (0, 720, 0) at a speed of 360 takes 2 seconds.
  float Distance() override { return glm::length(by); }

  Transform& transform;
  bool isLocal;
  Vector3 by;
  Quaternion added{1, 0, 0, 0};
};

// Goes straight from start to end with equal arcs on top. `to` is asked at each step, so an end
// that moves is followed.
struct Jump final : Motion {
  Jump(Get get, Set set, std::function<Vector3()> to, float height, int jumps)
      : get(std::move(get)),
        set(std::move(set)),
        to(std::move(to)),
        height(height),
        jumps(std::max(jumps, 1)) {}

  void Begin() override { from = get(); }
  void Apply(float progress) override {
    // The fraction is the place within the current arc. With 2 jumps, progress 0.25 gives 0.5, the
    // top, where 4 * 0.5 * 0.5 = 1 times the height is added; progress 0.5 gives 1, whose fraction
    // 0 is the landing between the two.
    float jump = progress * static_cast<float>(jumps);
    jump -= std::floor(jump);
    auto end = to();
    set(progress == 1 ? end : from + (end - from) * progress + Vector3(0, height * 4 * jump * (1 - jump), 0));
  }

  Get get;
  Set set;
  std::function<Vector3()> to;
  float height;
  int jumps;
  Vector3 from{0};
};

// Runs along a list of samples by length and not by corner, so the speed stays even however far
// apart the points lie.
struct Follow final : Motion {
  Follow(Get get, Set set, std::vector<Vector3> points, PathKind kind, int samples)
      : get(std::move(get)),
        set(std::move(set)),
        points(std::move(points)),
        kind(kind),
        samples(std::max(samples, 1)) {}

  // Builds `way` anew from where the transform is now, so it may run more than once. Without
  // points it holds the start alone, and Apply stays there.
  void Begin() override {
    way.clear();
    auto corners = points;
    corners.insert(corners.begin(), get());
    // Past either end this gives the end corner again, as a curved segment needs a neighbour on
    // both sides.
    auto at = [&](std::ptrdiff_t i) {
      return corners[static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(i, 0, std::ssize(corners) - 1))];
    };
    way.push_back({corners.front(), 0});
    for (std::ptrdiff_t i = 0; i + 1 < std::ssize(corners); ++i) {
      // A straight segment needs its end alone. With 3 corners and 10 samples a curve gets 1 + 2 *
      // 10 = 21 entries.
      int count = kind == PathKind::Straight ? 1 : samples;
      for (int k = 1; k <= count; ++k) {
        float t = static_cast<float>(k) / static_cast<float>(count);
        auto a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        // Catmull-Rom from b to c, shaped by a and d. At t = 1 the bracket comes to 2 * (c - b),
        // and half of it added to b is c: the curve passes through the corners.
        auto point = kind == PathKind::Straight
                         ? c
                         : b + ((c - a) * t + (a * 2.f - b * 5.f + c * 4.f - d) * t * t +
                                (b * 3.f - a - c * 3.f + d) * t * t * t) *
                                   0.5f;
        way.push_back({point, way.back().length + glm::distance(way.back().point, point)});
      }
    }
  }
  void Apply(float progress) override {
    float length = way.back().length * progress;
    // The first sample beyond the wanted length. With lengths 0, 4 and 10, progress 0.7 asks for 7
    // and lands halfway between the last two. Samples on one spot share a length and are passed
    // over, so the division below does not get 0.
    auto next = std::ranges::upper_bound(way, length, {}, &Sample::length);
    // An ease that overshoots stops at the ends of the path, as there is nothing to follow beyond
    // them.
    if (next == way.end()) return set(way.back().point);
    if (next == way.begin()) return set(way.front().point);
    auto last = next - 1;
    set(last->point +
        (next->point - last->point) * ((length - last->length) / (next->length - last->length)));
  }
  // Needs the way before the tween has begun. Begin builds it again later, as the start may have
  // moved by then.
  float Distance() override {
    Begin();
    return way.back().length;
  }

  struct Sample {
    Vector3 point;
    float length;  // of the way up to here
  };
  Get get;
  Set set;
  std::vector<Vector3> points;
  PathKind kind;
  int samples;
  std::vector<Sample> way;
};

}  // namespace

Tween MoveTo(Transform& transform, Vector3 to, float seconds) {
  return TweenTo(Position(transform), SetPosition(transform), to, seconds).SetTarget(transform);
}
// The target is the one that moves: KillTweens finds this tween by `transform`, not by `to`.
Tween MoveTo(Transform& transform, Transform& to, float seconds) {
  return TweenTo(
             Position(transform), SetPosition(transform), [to = Ref(to)] { return to->Position(); }, seconds)
      .SetTarget(transform);
}
Tween MoveTo(Transform& transform, Axis axis, float to, float seconds) {
  return AxisTo(transform, Position(transform), SetPosition(transform), axis, to, seconds);
}
Tween LocalMoveTo(Transform& transform, Vector3 to, float seconds) {
  return TweenTo(LocalPosition(transform), SetLocalPosition(transform), to, seconds).SetTarget(transform);
}
Tween LocalMoveTo(Transform& transform, Axis axis, float to, float seconds) {
  return AxisTo(transform, LocalPosition(transform), SetLocalPosition(transform), axis, to, seconds);
}

Tween RotateTo(Transform& transform, Quaternion to, float seconds) {
  return NewTween(std::make_unique<Rotate>(transform, false, to), seconds, transform);
}
// As a rotation 270 degrees is the same as -90, so from 0 this turns 90 the other way.
Tween RotateTo(Transform& transform, Vector3 degrees, float seconds) {
  return RotateTo(transform, FromEuler(degrees), seconds);
}
Tween LocalRotateTo(Transform& transform, Quaternion to, float seconds) {
  return NewTween(std::make_unique<Rotate>(transform, true, to), seconds, transform);
}
Tween LocalRotateTo(Transform& transform, Vector3 degrees, float seconds) {
  return LocalRotateTo(transform, FromEuler(degrees), seconds);
}
// Goes through the angles themselves: from 350 to 10 it turns back by 340 degrees, where RotateTo
// takes 20.
Tween TurnTo(Transform& transform, Vector3 degrees, float seconds) {
  return TweenTo(Euler(transform), SetEuler(transform), degrees, seconds).SetTarget(transform);
}
Tween LocalTurnTo(Transform& transform, Vector3 degrees, float seconds) {
  return TweenTo(LocalEuler(transform), SetLocalEuler(transform), degrees, seconds).SetTarget(transform);
}

Tween ScaleTo(Transform& transform, Vector3 to, float seconds) {
  return TweenTo(Scale(transform), SetScale(transform), to, seconds).SetTarget(transform);
}
Tween ScaleTo(Transform& transform, float to, float seconds) {
  return ScaleTo(transform, Vector3(to), seconds);
}
Tween ScaleTo(Transform& transform, Axis axis, float to, float seconds) {
  return AxisTo(transform, Scale(transform), SetScale(transform), axis, to, seconds);
}

Tween MoveBy(Transform& transform, Vector3 by, float seconds) {
  return TweenBy(Position(transform), SetPosition(transform), by, seconds).SetTarget(transform);
}
Tween LocalMoveBy(Transform& transform, Vector3 by, float seconds) {
  return TweenBy(LocalPosition(transform), SetLocalPosition(transform), by, seconds).SetTarget(transform);
}
Tween RotateBy(Transform& transform, Vector3 degrees, float seconds) {
  return NewTween(std::make_unique<AddRotation>(transform, false, degrees), seconds, transform);
}
Tween LocalRotateBy(Transform& transform, Vector3 degrees, float seconds) {
  return NewTween(std::make_unique<AddRotation>(transform, true, degrees), seconds, transform);
}
Tween ScaleBy(Transform& transform, Vector3 by, float seconds) {
  return TweenBy(Scale(transform), SetScale(transform), by, seconds).SetTarget(transform);
}

// Punches and shakes work on local values, so a parent may move meanwhile without being pulled
// against.
Tween PunchPosition(Transform& transform, Vector3 punch, float seconds, int vibrato, float elasticity) {
  return Punch(LocalPosition(transform), SetLocalPosition(transform), punch, seconds, vibrato, elasticity)
      .SetTarget(transform);
}
Tween PunchRotation(Transform& transform, Vector3 degrees, float seconds, int vibrato, float elasticity) {
  return Punch(LocalEuler(transform), SetLocalEuler(transform), degrees, seconds, vibrato, elasticity)
      .SetTarget(transform);
}
Tween PunchScale(Transform& transform, Vector3 punch, float seconds, int vibrato, float elasticity) {
  return Punch(Scale(transform), SetScale(transform), punch, seconds, vibrato, elasticity)
      .SetTarget(transform);
}
Tween ShakePosition(Transform& transform, Vector3 strength, float seconds, int vibrato, float randomness,
                    bool fadesOut) {
  return Shake(LocalPosition(transform), SetLocalPosition(transform), strength, seconds, vibrato, randomness,
               fadesOut)
      .SetTarget(transform);
}
Tween ShakeRotation(Transform& transform, Vector3 degrees, float seconds, int vibrato, float randomness,
                    bool fadesOut) {
  return Shake(LocalEuler(transform), SetLocalEuler(transform), degrees, seconds, vibrato, randomness,
               fadesOut)
      .SetTarget(transform);
}

Tween JumpTo(Transform& transform, Vector3 to, float height, int jumps, float seconds) {
  return NewTween(std::make_unique<Jump>(
                      Position(transform), SetPosition(transform), [to] { return to; }, height, jumps),
                  seconds, transform);
}
Tween JumpTo(Transform& transform, Transform& to, float height, int jumps, float seconds) {
  return NewTween(std::make_unique<Jump>(
                      Position(transform), SetPosition(transform), [to = Ref(to)] { return to->Position(); },
                      height, jumps),
                  seconds, transform);
}
// The arc rises along the y of the parent here, not of the world.
Tween LocalJumpTo(Transform& transform, Vector3 to, float height, int jumps, float seconds) {
  return NewTween(
      std::make_unique<Jump>(
          LocalPosition(transform), SetLocalPosition(transform), [to] { return to; }, height, jumps),
      seconds, transform);
}

// The start is not among `points`: Follow reads it when the tween begins. `samplesPerSegment` does
// nothing on straight paths, and below 1 it counts as 1.
Tween FollowPath(Transform& transform, std::vector<Vector3> points, float seconds, PathKind kind,
                 int samplesPerSegment) {
  return NewTween(std::make_unique<Follow>(Position(transform), SetPosition(transform), std::move(points),
                                           kind, samplesPerSegment),
                  seconds, transform);
}

}  // namespace Engine
