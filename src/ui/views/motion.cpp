#include "ui/views/motion.h"

#include "engine/render/particles.h"

namespace Vadirivu::ToolKit {

using Engine::Sequence, Engine::Tween;

static const NamedComponent<SequenceAnimator> animator("SequenceAnimator");
static const NamedComponent<ShakeAnimator> shake("ShakeAnimator");

MotionTarget::MotionTarget(Transform& transform)
    : transform(transform),
      scaled(transform),
      initPosition(transform.LocalPosition()),
      initScale(transform.LocalScale()),
      initRotation(transform.LocalRotation()) {
  if (auto* found = transform.Object().TryGet<Engine::Rectangle>()) rectangle = *found;
  if (auto* found = transform.Object().TryGet<Engine::CanvasGroup>()) group = *found;
}

/// `1.2` stands for `[1.2, 1.2, 1.2]`, and `[0, 50]` lies in the plane of the UI.
struct ScaleOrVector {
  Vector3& value;
};
static void Visit(Engine::FieldVisitor& visitor, ScaleOrVector& field) {
  visitor.Link(&field.value, [](Engine::DataReader& reader, void* link) {
    auto& value = *static_cast<Vector3*>(link);
    auto* data = reader.Given();
    if (!data) return;
    using Kind = Engine::Data::Kind;
    auto isNumber = [](auto& item) { return item.kind == Kind::Number || item.kind == Kind::Integer; };
    if (isNumber(*data)) {
      value = Vector3(static_cast<float>(data->number));
    } else if (data->kind == Kind::List && data->items.size() >= 2 && data->items.size() <= 3 &&
               std::ranges::all_of(data->items, isNumber)) {
      value = Vector3(0);
      for (std::size_t i = 0; i < data->items.size(); ++i)
        value[static_cast<int>(i)] = static_cast<float>(data->items[i].number);
    } else {
      reader.Expected("a number, or a list of 2 or 3");
    }
  });
}

void MotionStep::VisitFields(Engine::FieldVisitor& visitor) {
  ScaleOrVector number{value};
  visitor.Fields(
      "id, kind, order, time, use, value, isMirrored, seconds, delay, ease, curve, loops, loopKind, "
      "isSpeedBased",
      {id, kind, order, time, use, number, isMirrored, seconds, delay, ease, curve, loops, loopKind,
       isSpeedBased});
  visitor.Fields(
      "isUnscaled, vibrato, elasticity, randomness, fadesOut, power, jumps, target, point, particles",
      {isUnscaled, vibrato, elasticity, randomness, fadesOut, power, jumps, target, point, particles});
}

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

/// Nothing for what the target doesn't have.
Tween MotionStep::Make(const MotionTarget& on) const {
  using namespace Engine;
  auto& moved = *on.transform;
  switch (kind) {
    case MotionKind::FadeTo:
      return on.group ? Fade(on.group, value.x, seconds) : Tween();
    case MotionKind::ScaleTo:
      return ScaleTo(*on.scaled, value, seconds);
    case MotionKind::SizeTo:
      return on.rectangle ? Resize(on.rectangle, value, seconds) : Tween();
    case MotionKind::MoveTo:
      return MoveTo(moved, value, seconds);
    case MotionKind::LocalMoveTo:
      return LocalMoveTo(moved, value, seconds);
    case MotionKind::RotateTo:
      return RotateTo(moved, value, seconds);
    case MotionKind::LocalRotateTo:
      return LocalRotateTo(moved, value, seconds);
    case MotionKind::TurnTo:
      return TurnTo(moved, value, seconds);
    case MotionKind::LocalTurnTo:
      return LocalTurnTo(moved, value, seconds);
    case MotionKind::ScaleBy:
      return ScaleBy(*on.scaled, value, seconds);
    case MotionKind::MoveBy:
      return MoveBy(moved, value, seconds);
    case MotionKind::LocalMoveBy:
      return LocalMoveBy(moved, value, seconds);
    case MotionKind::RotateBy:
      return RotateBy(moved, value, seconds);
    case MotionKind::LocalRotateBy:
      return LocalRotateBy(moved, value, seconds);
    case MotionKind::MoveToPoint:
      return MoveTo(moved, *point, seconds);
    case MotionKind::JumpToPoint:
      return JumpTo(moved, *point, power, jumps, seconds);
    case MotionKind::JumpTo:
      return JumpTo(moved, value, power, jumps, seconds);
    case MotionKind::PunchScale:
      return PunchScale(*on.scaled, value, seconds, vibrato, elasticity);
    case MotionKind::PunchPosition:
      return PunchPosition(moved, value, seconds, vibrato, elasticity);
    case MotionKind::ShakePosition:
      return ShakePosition(moved, value, seconds, vibrato, randomness, fadesOut);
    case MotionKind::ScaleToInit:
      return ScaleTo(*on.scaled, on.initScale, seconds);
    case MotionKind::MoveToInit:
      return LocalMoveTo(moved, on.initPosition, seconds);
    case MotionKind::RotateToInit:
      return LocalRotateTo(moved, on.initRotation, seconds);
    case MotionKind::Wait:
      return Sequence::New().AppendInterval(seconds);
    case MotionKind::TakeTouches:
      Apply(on);
      return {};
    case MotionKind::Play:
    case MotionKind::Call:
    case MotionKind::Place: {
      auto sequence = Sequence::New();
      // Points and calls may be filled in until it comes to this.
      sequence.Append([step = *this, on] { step.Apply(on); });
      if (kind == MotionKind::Play) sequence.AppendInterval(seconds);
      return sequence;
    }
  }
  return {};
}

Tween MotionStep::Start(const MotionTarget& on) const {
  auto tween = Make(target ? MotionTarget(*target) : on);
  if (!tween.IsAlive()) return tween;
  curve.IsEmpty() ? tween.SetEase(ease) : tween.SetEase(curve);
  if (delay > 0) tween.SetDelay(delay);
  if (loops != 1) tween.SetLoops(loops, loopKind);
  if (isSpeedBased) tween.SetSpeedBased();
  if (isUnscaled) tween.SetUnscaled();
  // However it ends, a punch leaves no dent.
  if (kind == MotionKind::PunchScale) tween.OnKill([step = *this, on] { step.Apply(on); });
  return tween;
}

void MotionStep::Apply(const MotionTarget& on) const {
  if (target) {
    auto step = *this;
    step.target = {};
    return step.Apply(MotionTarget(*target));
  }
  auto& moved = *on.transform;
  switch (kind) {
    case MotionKind::FadeTo:
      if (on.group) on.group->alpha = value.x;
      break;
    case MotionKind::ScaleTo:
      on.scaled->SetLocalScale(value);
      break;
    case MotionKind::SizeTo:
      if (on.rectangle) on.rectangle->SetSizeDelta(value);
      break;
    case MotionKind::MoveTo:
    case MotionKind::JumpTo:
      moved.SetPosition(value);
      break;
    case MotionKind::LocalMoveTo:
      moved.SetLocalPosition(value);
      break;
    case MotionKind::RotateTo:
    case MotionKind::TurnTo:
      moved.SetEuler(value);
      break;
    case MotionKind::LocalRotateTo:
    case MotionKind::LocalTurnTo:
      moved.SetLocalEuler(value);
      break;
    case MotionKind::ScaleBy:
      on.scaled->SetLocalScale(on.initScale + value);
      break;
    case MotionKind::MoveBy:
      moved.SetPosition(moved.Position() + value);
      break;
    case MotionKind::LocalMoveBy:
      moved.SetLocalPosition(moved.LocalPosition() + value);
      break;
    case MotionKind::RotateBy:
      moved.SetRotation(Engine::FromEuler(value) * moved.Rotation());
      break;
    case MotionKind::LocalRotateBy:
      moved.SetLocalRotation(moved.LocalRotation() * Engine::FromEuler(value));
      break;
    case MotionKind::MoveToPoint:
    case MotionKind::JumpToPoint:
      moved.SetPosition(point->Position());
      break;
    case MotionKind::PunchScale:
      on.scaled->SetLocalScale(1);
      break;
    case MotionKind::ScaleToInit:
      on.scaled->SetLocalScale(on.initScale);
      break;
    case MotionKind::MoveToInit:
      moved.SetLocalPosition(on.initPosition);
      break;
    case MotionKind::RotateToInit:
      moved.SetLocalRotation(on.initRotation);
      break;
    case MotionKind::TakeTouches:
      on.group->takesTouches = value.x != 0;
      break;
    case MotionKind::Play:
      particles->Play();
      break;
    case MotionKind::Call:
      if (call) call();
      break;
    case MotionKind::Place:
      moved.SetLocalPosition(point->LocalPosition());
      moved.SetLocalRotation(point->LocalRotation());
      moved.SetLocalScale(point->LocalScale());
      break;
    case MotionKind::PunchPosition:
    case MotionKind::ShakePosition:
    case MotionKind::Wait:
      break;
  }
}

Tween Motion::Start(const MotionTarget& on) const {
  auto sequence = Sequence::New();
  bool hasBegun = false;
  if (loops < 0 && !steps.empty() && steps.back().kind <= MotionKind::JumpToPoint) steps.back().Apply(on);
  for (auto step : steps) {
    if (step.use == MotionUse::Applied) continue;
    if (step.isMirrored && Random::Get().Int(0, 2) == 0) step.value = -step.value;
    if (!hasBegun && step.seconds <= 0 && step.delay <= 0) {
      step.Apply(on);
      continue;
    }
    auto tween = step.Start(on);
    if (!tween.IsAlive()) continue;
    hasBegun = true;
    if (step.order == MotionOrder::Append) sequence.Append(tween);
    if (step.order == MotionOrder::Join) sequence.Join(tween);
    if (step.order == MotionOrder::Insert) sequence.Insert(step.time, tween);
    if (step.order == MotionOrder::Prepend) sequence.Prepend(tween);
  }
  if (loops != 1) sequence.SetLoops(loops, loopKind);
  if (ease != Engine::Ease::Linear) sequence.SetEase(ease);
  if (isUnscaled) sequence.SetUnscaled();
  return sequence;
}

void Motion::Apply(const MotionTarget& on) const {
  for (auto& step : steps)
    if (step.use != MotionUse::Played) step.Apply(on);
}

MotionStep* Motion::Find(int id) {
  auto found = std::ranges::find(steps, id, &MotionStep::id);
  return found == steps.end() ? nullptr : &*found;
}

struct LoopedMotion {
  Motion& motion;
  void VisitFields(Engine::FieldVisitor& visitor) {
    visitor.Fields("steps, loops, loopKind, ease, isUnscaled",
                   {motion.steps, motion.loops, motion.loopKind, motion.ease, motion.isUnscaled});
  }
};

/// A list of steps, or braces that say more of the whole; or the file that holds either.
void Visit(Engine::FieldVisitor& visitor, Motion& motion) {
  visitor.Link(&motion, [](Engine::DataReader& reader, void* link) {
    auto* data = reader.Given();
    if (!data) return;
    if (data->kind == Engine::Data::Kind::Text) data = &Engine::LoadData(data->text);
    auto& motion = *static_cast<Motion*>(link);
    LoopedMotion whole{motion};
    if (data->kind == Engine::Data::Kind::List) {
      reader.Read(*data, motion.steps);
    } else {
      reader.Read(*data, whole);
    }
  });
}

MotionTarget SequenceAnimator::Target() const {
  return MotionTarget(target ? *target : Object().transform);
}

void SequenceAnimator::Play() {
  _sequence.Kill();
  SetupBeforePlay(motion);
  _sequence = motion.Start(Target());
}

void SequenceAnimator::PlayImmediately() {
  _sequence.Kill();
  SetupBeforePlay(motion);
  motion.Apply(Target());
}

Task<> AsyncWaitForCompletion(Tween tween, CancellationToken token) {
  return tween.WaitForEnd(token);
}
Task<> AsyncWaitForCompletionV2(Tween tween, CancellationToken token) {
  return tween.Until(token).WaitForEnd();
}

Tween AnchoredMoveTo(Engine::Rectangle& rectangle, Vector2 to, float seconds) {
  return Engine::TweenTo([&rectangle] { return rectangle.AnchoredPosition(); },
                         [&rectangle](Vector2 place) { rectangle.SetAnchoredPosition(place); }, to, seconds)
      .SetTarget(rectangle);
}

}  // namespace Vadirivu::ToolKit
