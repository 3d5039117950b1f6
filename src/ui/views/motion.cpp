/*
 * Turns steps described in data into tweens, or puts objects straight where those steps would
 * leave them. `Visit` reads a motion, `Motion::Start` gathers the tweens of its steps into one
 * sequence, and `Motion::Apply` sets the end states without playing. Both go through the table
 * `ways`, which pairs the animation of each kind with its end state. A `MotionTarget` carries what
 * is moved along with its pose at that moment, and `SequenceAnimator` keeps one running sequence
 * for its object.
 */
#include "ui/views/motion.h"

#include "engine/render/particles.h"

namespace Vadirivu::ToolKit {

using Engine::Sequence, Engine::Tween;

static const NamedComponent<SequenceAnimator> animator("SequenceAnimator");
static const NamedComponent<ShakeAnimator> shake("ShakeAnimator");

// The pose is recorded here, so the kinds that return to "init" go back to what the target was
// when this object was made, not to what its data said.
MotionTarget::MotionTarget(Transform& transform)
    : transform(transform),
      scaled(transform),
      initPosition(transform.LocalPosition()),
      initScale(transform.LocalScale()),
      initRotation(transform.LocalRotation()) {
  // Both parts are optional. If one is missing its reference stays empty, and fading or resizing
  // such a target makes no tween.
  if (auto* found = transform.Object().TryGet<Engine::Rectangle>()) rectangle = *found;
  if (auto* found = transform.Object().TryGet<Engine::CanvasGroup>()) group = *found;
}

/// `1.2` stands for `[1.2, 1.2, 1.2]`, and `[0, 50]` lies in the plane of the UI.
struct ScaleOrVector {
  // A reference, so that reading writes straight into the step's own value.
  Vector3& value;
};
static void Visit(Engine::FieldVisitor& visitor, ScaleOrVector& field) {
  visitor.Link(&field.value, [](Engine::DataReader& reader, void* link) {
    auto& value = *static_cast<Vector3*>(link);
    auto* data = reader.Given();
    // Data that doesn't mention the value leaves it as it was.
    if (!data) return;
    using Kind = Engine::Data::Kind;
    auto isNumber = [](auto& item) { return item.kind == Kind::Number || item.kind == Kind::Integer; };
    if (isNumber(*data)) {
      value = Vector3(static_cast<float>(data->number));
    } else if (data->kind == Kind::List && data->items.size() >= 2 && data->items.size() <= 3 &&
               std::ranges::all_of(data->items, isNumber)) {
      // Cleared first, so a list of two gives a z of 0 instead of keeping an older one.
      value = Vector3(0);
      for (std::size_t i = 0; i < data->items.size(); ++i)
        value[static_cast<int>(i)] = static_cast<float>(data->items[i].number);
    } else {
      reader.Expected("a number, or a list of 2 or 3");
    }
  });
}

void MotionStep::VisitFields(Engine::FieldVisitor& visitor) {
  // Wraps `value` only to choose the reading above, which also takes a single number.
  ScaleOrVector number{value};
  visitor.Fields(
      "id, kind, order, time, use, value, isMirrored, seconds, delay, ease, curve, loops, loopKind, "
      "isSpeedBased",
      {id, kind, order, time, use, number, isMirrored, seconds, delay, ease, curve, loops, loopKind,
       isSpeedBased});
  visitor.Fields(
      "isUnscaled, vibrato, elasticity, randomness, fadesOut, power, jumps, target, point, particles",
      {isUnscaled, vibrato, elasticity, randomness, fadesOut, power, jumps, target, point, particles});
  // What was meant for a part that is damaged must not befall the whole.
  auto* reader = dynamic_cast<Engine::DataReader*>(&visitor);
  // Only a step whose data names a target is checked. One without it means the object the motion
  // is started on, and an empty target is right there.
  if (reader && reader->RecordData()->Find("target"))
    reader->Afterwards([this] {
      // As a wait it still takes its `seconds`, so the steps behind it keep their time.
      if (!target) kind = MotionKind::Wait;
    });
}

// Both functions hold their own copy of the reference, since the `MotionTarget` it came from may
// be gone while the tween runs.
static Tween Fade(const Ref<Engine::CanvasGroup>& group, float to, float seconds) {
  return Engine::TweenTo([group] { return group->alpha; }, [group](float alpha) { group->alpha = alpha; }, to,
                         seconds)
      .SetTarget(*group);
}
static Tween Resize(const Ref<Engine::Rectangle>& sized, Vector2 to, float seconds) {
  return Engine::TweenTo([sized] { return sized->SizeDelta(); },
                         [sized](Vector2 size) { sized->SetSizeDelta(size); }, to, seconds)
      .SetTarget(*sized);
}

using Step = const MotionStep&;
using On = const MotionTarget&;

/// How a step of one kind moves its target, and how it puts it where it would end. No tween for what the target
/// doesn't have.
struct Way {
  MotionKind kind;
  Tween (*make)(Step step, On on);
  void (*apply)(Step step, On on);
};

// Makes the table's entry for kinds that end exactly at `step.value`. The tween function and the
// setter are template arguments, so the lambdas capture nothing and can become the plain function
// pointers that `Way` holds.
template <Tween (*tween)(Transform&, Vector3, float), void (Transform::*set)(const Vector3&)>
static constexpr Way ToValue(MotionKind kind) {
  return {kind, [](Step step, On on) { return tween(*on.transform, step.value, step.seconds); },
          [](Step step, On on) { ((*on.transform).*set)(step.value); }};
}

/// Points and calls may be filled in until this step begins.
static Engine::Sequence ApplyLater(Step step, On on) {
  // Captures copies of both: the step passed in is a local of the loop in `Motion::Start` and is
  // gone when the sequence gets here.
  return Sequence::New().Append([step, on] { step.Apply(on); });
}

static constexpr Way ways[] = {
    ToValue<Engine::MoveTo, &Transform::SetPosition>(MotionKind::MoveTo),
    ToValue<Engine::LocalMoveTo, &Transform::SetLocalPosition>(MotionKind::LocalMoveTo),
    ToValue<Engine::RotateTo, &Transform::SetEuler>(MotionKind::RotateTo),
    ToValue<Engine::LocalRotateTo, &Transform::SetLocalEuler>(MotionKind::LocalRotateTo),
    ToValue<Engine::TurnTo, &Transform::SetEuler>(MotionKind::TurnTo),
    ToValue<Engine::LocalTurnTo, &Transform::SetLocalEuler>(MotionKind::LocalTurnTo),
    {MotionKind::FadeTo,
     [](Step step, On on) { return on.group ? Fade(on.group, step.value.x, step.seconds) : Tween(); },
     [](Step step, On on) {
       if (on.group) on.group->alpha = step.value.x;
     }},
    {MotionKind::ScaleTo, [](Step step, On on) { return ScaleTo(*on.scaled, step.value, step.seconds); },
     [](Step step, On on) { on.scaled->SetLocalScale(step.value); }},
    {MotionKind::SizeTo,
     [](Step step, On on) { return on.rectangle ? Resize(on.rectangle, step.value, step.seconds) : Tween(); },
     [](Step step, On on) {
       if (on.rectangle) on.rectangle->SetSizeDelta(step.value);
     }},
    {MotionKind::JumpTo,
     [](Step step, On on) { return JumpTo(*on.transform, step.value, step.power, step.jumps, step.seconds); },
     [](Step step, On on) { on.transform->SetPosition(step.value); }},
    {MotionKind::MoveToPoint,
     [](Step step, On on) { return MoveTo(*on.transform, *step.point, step.seconds); },
     [](Step step, On on) { on.transform->SetPosition(step.point->Position()); }},
    {MotionKind::JumpToPoint,
     [](Step step, On on) {
       return JumpTo(*on.transform, *step.point, step.power, step.jumps, step.seconds);
     },
     [](Step step, On on) { on.transform->SetPosition(step.point->Position()); }},
    {MotionKind::ScaleBy, [](Step step, On on) { return ScaleBy(*on.scaled, step.value, step.seconds); },
     [](Step step, On on) { on.scaled->SetLocalScale(on.initScale + step.value); }},
    {MotionKind::MoveBy, [](Step step, On on) { return MoveBy(*on.transform, step.value, step.seconds); },
     [](Step step, On on) { on.transform->SetPosition(on.transform->Position() + step.value); }},
    {MotionKind::LocalMoveBy,
     [](Step step, On on) { return LocalMoveBy(*on.transform, step.value, step.seconds); },
     [](Step step, On on) { on.transform->SetLocalPosition(on.transform->LocalPosition() + step.value); }},
    {MotionKind::RotateBy, [](Step step, On on) { return RotateBy(*on.transform, step.value, step.seconds); },
     [](Step step, On on) {
       // Multiplied from the left, the turn is about the axes of the world.
       on.transform->SetRotation(Engine::FromEuler(step.value) * on.transform->Rotation());
     }},
    {MotionKind::LocalRotateBy,
     [](Step step, On on) { return LocalRotateBy(*on.transform, step.value, step.seconds); },
     [](Step step, On on) {
       // Multiplied from the right, it is about the object's own axes, as they stand after its
       // present rotation.
       on.transform->SetLocalRotation(on.transform->LocalRotation() * Engine::FromEuler(step.value));
     }},
    {MotionKind::PunchScale,
     [](Step step, On on) {
       // This kind comes to rest at a scale of 1, not at `initScale`; `MotionStep::Start` applies
       // the same end when the tween is killed.
       return PunchScale(*on.scaled, step.value, step.seconds, step.vibrato, step.elasticity);
     },
     [](Step, On on) { on.scaled->SetLocalScale(1); }},
    {MotionKind::PunchPosition,
     [](Step step, On on) {
       // A punch swings back to where it began, so there is no end state to apply.
       return PunchPosition(*on.transform, step.value, step.seconds, step.vibrato, step.elasticity);
     },
     [](Step, On) {}},
    {MotionKind::ShakePosition,
     [](Step step, On on) {
       return ShakePosition(*on.transform, step.value, step.seconds, step.vibrato, step.randomness,
                            step.fadesOut);
     },
     [](Step, On) {}},
    {MotionKind::ScaleToInit,
     [](Step step, On on) { return ScaleTo(*on.scaled, on.initScale, step.seconds); },
     [](Step, On on) { on.scaled->SetLocalScale(on.initScale); }},
    {MotionKind::MoveToInit,
     [](Step step, On on) { return LocalMoveTo(*on.transform, on.initPosition, step.seconds); },
     [](Step, On on) { on.transform->SetLocalPosition(on.initPosition); }},
    {MotionKind::RotateToInit,
     [](Step step, On on) { return LocalRotateTo(*on.transform, on.initRotation, step.seconds); },
     [](Step, On on) { on.transform->SetLocalRotation(on.initRotation); }},
    {MotionKind::TakeTouches,
     [](Step step, On on) {
       // Takes effect while the motion is being started, even if it is listed behind steps that
       // take time. The empty tween keeps it out of the sequence. The target must have a
       // `CanvasGroup`.
       step.Apply(on);
       return Tween();
     },
     [](Step step, On on) { on.group->takesTouches = step.value.x != 0; }},
    {MotionKind::Wait, [](Step step, On) -> Tween { return Sequence::New().AppendInterval(step.seconds); },
     [](Step, On) {}},
    {MotionKind::Play,
     [](Step step, On on) -> Tween { return ApplyLater(step, on).AppendInterval(step.seconds); },
     [](Step step, On) { step.particles->Play(); }},
    {MotionKind::Call, [](Step step, On on) -> Tween { return ApplyLater(step, on); },
     [](Step step, On) {
       // A call that nobody has filled in is passed over.
       if (step.call) step.call();
     }},
    {MotionKind::Place, [](Step step, On on) -> Tween { return ApplyLater(step, on); },
     [](Step step, On on) {
       // Local values are copied, so the target lands on the point only if both have parents in
       // the same pose.
       on.transform->SetLocalPosition(step.point->LocalPosition());
       on.transform->SetLocalRotation(step.point->LocalRotation());
       on.transform->SetLocalScale(step.point->LocalScale());
     }},
};
// Counts entries up to the last kind. Whoever adds a kind behind `Place` must add its entry and
// name the new last kind here.
static_assert(std::size(ways) == static_cast<std::size_t>(MotionKind::Place) + 1);  // each kind has one

// The search result is used without a test, so a kind that has no entry must not occur.
static const Way& WayOf(MotionKind kind) {
  return *std::ranges::find(ways, kind, &Way::kind);
}

Tween MotionStep::Start(const MotionTarget& on) const {
  // A step with its own target ignores the one passed in, and that target's initial pose is
  // recorded now, as the motion starts.
  auto tween = WayOf(kind).make(*this, target ? MotionTarget(*target) : on);
  // Nothing to move, so there is nothing to set up; `Motion::Start` leaves such a tween out.
  if (!tween.IsAlive()) return tween;
  // A curve, if there is one, takes the place of the named ease.
  curve.IsEmpty() ? tween.SetEase(ease) : tween.SetEase(curve);
  if (delay > 0) tween.SetDelay(delay);
  if (loops != 1) tween.SetLoops(loops, loopKind);
  // From here on `seconds` counts as a speed, in units per second.
  if (isSpeedBased) tween.SetSpeedBased();
  if (isUnscaled) tween.SetUnscaled();
  // However it ends, a punch leaves no dent.
  if (kind == MotionKind::PunchScale) tween.OnKill([step = *this, on] { step.Apply(on); });
  return tween;
}

void MotionStep::Apply(const MotionTarget& on) const {
  if (target) {
    auto step = *this;
    // Without clearing the target in the copy, the call below would come back to this branch
    // without end.
    step.target = {};
    return step.Apply(MotionTarget(*target));
  }
  WayOf(kind).apply(*this, on);
}

// Builds the whole sequence at once. Steps marked as only applied are left out, and those without
// duration at the very beginning are carried out before it returns.
Tween Motion::Start(const MotionTarget& on) const {
  auto sequence = Sequence::New();
  bool hasBegun = false;
  // An endless motion is first put where its last step leads, so that the first round sets out
  // from the place where a round ends. The comparison relies on the order of `MotionKind`: the
  // kinds up to `JumpToPoint` are the ones with an end that can be set beforehand.
  if (loops < 0 && !steps.empty() && steps.back().kind <= MotionKind::JumpToPoint) steps.back().Apply(on);
  for (auto step : steps) {
    if (step.use == MotionUse::Applied) continue;
    // Flipped at random for this run only, as the loop works on a copy of the step.
    if (step.isMirrored && Random::Get().Int(0, 2) == 0) step.value = -step.value;
    // With durations of 0, 0.3 and 0, the first step is applied at once, so its effect doesn't
    // wait for the sequence to run. The third goes into the sequence, or it would come before the
    // second. A leading call therefore runs inside `Start`.
    if (!hasBegun && step.seconds <= 0 && step.delay <= 0) {
      step.Apply(on);
      continue;
    }
    auto tween = step.Start(on);
    if (!tween.IsAlive()) continue;
    // Set only for a tween that is alive: an instant step behind one without effect still counts
    // as leading.
    hasBegun = true;
    if (step.order == MotionOrder::Append) sequence.Append(tween);
    if (step.order == MotionOrder::Join) sequence.Join(tween);
    // The only order that uses `time`.
    if (step.order == MotionOrder::Insert) sequence.Insert(step.time, tween);
    if (step.order == MotionOrder::Prepend) sequence.Prepend(tween);
  }
  if (loops != 1) sequence.SetLoops(loops, loopKind);
  // Shapes the course of the whole, on top of the ease that each step has. Linear would change
  // nothing.
  if (ease != Engine::Ease::Linear) sequence.SetEase(ease);
  if (isUnscaled) sequence.SetUnscaled();
  return sequence;
}

void Motion::Apply(const MotionTarget& on) const {
  // Goes by the place in the list alone. Order, time, delay and mirroring play no part, and where
  // two steps set the same thing the later one wins.
  for (auto& step : steps)
    if (step.use != MotionUse::Played) step.Apply(on);
}

// Gives the first step with this id, or null. The pointer leads into `steps` and is good only
// until that list changes.
MotionStep* Motion::Find(int id) {
  auto found = std::ranges::find(steps, id, &MotionStep::id);
  return found == steps.end() ? nullptr : &*found;
}

// Stands for the form in braces. It refers to the motion, so the fields can be read by name after
// `Visit` has decided which form it has before it.
struct LoopedMotion {
  Motion& motion;
  void VisitFields(Engine::FieldVisitor& visitor) {
    visitor.Fields("steps, loops, loopKind, ease, isUnscaled",
                   {motion.steps, motion.loops, motion.loopKind, motion.ease, motion.isUnscaled});
  }
};

/// Such steps belong to the object that reads them. All others are read once for all.
static bool NameThings(const Engine::Data& steps) {
  // Looks at the given steps themselves, and a single one that names an object is enough.
  return std::ranges::any_of(steps.items, [](auto& step) {
    return step.Find("target") || step.Find("point") || step.Find("particles");
  });
}

/// A list of steps, or braces that say more of the whole; or the file that holds either.
void Visit(Engine::FieldVisitor& visitor, Motion& motion) {
  visitor.Link(&motion, [](Engine::DataReader& reader, void* link) {
    auto* data = reader.Given();
    if (!data) return;
    auto& motion = *static_cast<Motion*>(link);
    if (data->kind == Engine::Data::Kind::Text) {
      auto& file = Engine::LoadData(data->text);
      // Sharing needs a plain list without such names, and a motion that has no steps yet. The
      // motion gets a copy of the shared steps, so changing one through `Find` doesn't touch other
      // motions.
      if (file.kind == Engine::Data::Kind::List && motion.steps.empty() && !NameThings(file)) {
        Engine::Asset<std::vector<MotionStep>> shared;
        reader.Read(*data, shared);
        motion.steps = *shared;
        return;
      }
      // Otherwise the file's content is read as if it stood here in place of its name.
      data = &file;
    }
    LoopedMotion whole{motion};
    if (data->kind == Engine::Data::Kind::List) {
      reader.Read(*data, motion.steps);
    } else {
      reader.Read(*data, whole);
    }
  });
}

// Made anew for each play, so "init" means the pose at the start of that play.
MotionTarget SequenceAnimator::Target() const {
  return MotionTarget(target ? *target : Object().transform);
}

void SequenceAnimator::Play() {
  // Stopped before the pose is recorded, or the old sequence would go on moving the object against
  // the new one.
  _sequence.Kill();
  // Has to come before `Start`, which copies the steps; what is changed in them afterwards misses
  // this play.
  SetupBeforePlay(motion);
  _sequence = motion.Start(Target());
}

void SequenceAnimator::PlayImmediately() {
  _sequence.Kill();
  SetupBeforePlay(motion);
  // Steps marked as only played are left out here, while those marked as only applied count.
  motion.Apply(Target());
}

Task<> AsyncWaitForCompletion(Tween tween, CancellationToken token) {
  return tween.WaitForEnd(token);
}
Task<> AsyncWaitForCompletionV2(Tween tween, CancellationToken token) {
  // Here the token is bound to the tween itself, whereas the function above gives it to the wait.
  return tween.Until(token).WaitForEnd();
}

Tween AnchoredMoveTo(Engine::Rectangle& rectangle, Vector2 to, float seconds) {
  // The functions hold a plain reference, so the rectangle must exist for as long as the tween
  // runs.
  return Engine::TweenTo([&rectangle] { return rectangle.AnchoredPosition(); },
                         [&rectangle](Vector2 place) { rectangle.SetAnchoredPosition(place); }, to, seconds)
      .SetTarget(rectangle);
}

}  // namespace Vadirivu::ToolKit
