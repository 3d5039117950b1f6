/*
 * Moves a thing and the bands on it. Each band that joins becomes an entry with two values, way
 * for its path and grip for its closing, and one Arrange turns these into its pose. The value
 * _pressed says how far the thing is squeezed, which also shifts the bands that have landed. The
 * other Arrange lays the summed offsets and the stretch on the view and the bands alike, so that
 * they stay together. Reset ends the tweens and takes the bands off.
 */
#include "band_challenge/item/item.h"

#include "services/sound/sounds.h"

namespace Vadirivu::RubberChallenge {

using Engine::Ease, Engine::Sequence, Engine::TweenFrom;

void Item::OnCreate() {
  _glow.SetActive(false);
  crushed->SetActive(false);
  for (auto* body : crushed->All<Engine::Body>())
    _pieces.push_back({body->Object().transform,
                       {body->Object().transform.LocalPosition(), body->Object().transform.LocalRotation()}});
  // SetPressed reads a rest pose for each part, so these must be recorded before its first call.
  for (auto& part : parts) _partsAtRest.push_back({part.place->LocalPosition(), part.place->LocalRotation()});
  SetPressed(0);
}

const RubberData& Item::Place(int index) const {
  static const RubberData missing;  // its data is damaged
  if (!view->GetMesh()) return missing;
  // Made at the first request. BandPlaces keeps references to the mesh and the belt, so both have
  // to outlive it.
  if (!_places) _places.emplace(*view->GetMesh(), *belt);
  return _places->At(index);
}

/// Where a band is wide open before it slips over: as the thing sees it.
static constexpr float belowThing = -2.1f;

static Pose ToWorld(const Transform& parent, const Pose& pose) {
  return {parent.PointToWorld(pose.Position), parent.Rotation() * pose.Rotation, parent.Scale() * pose.Scale};
}

Pose Item::GetTargetRubberData(int index) const {
  return ToWorld(*bands, Mix(Place(index).Start, Place(index).End, _pressed));
}
Pose Item::GetOpenRubberData(int index) const {
  auto& place = Place(index).Start;
  return ToWorld(*bands, {place.Position, place.Rotation, Vector3(1)});
}

Task<> Item::AsyncAddRubber(Rubber& rubber) {
  auto token = _untilReset.Token();
  rubber.SetPhysics(false);
  rubber.Object().SetParent(bands->Object());
  auto& root = rubber.Root();
  // An index, as further bands may join while the tweens run, and a reference into the list need
  // not survive that.
  auto place = _rubbers.size();
  _rubbers.push_back(
      {rubber, {root.LocalPosition(), root.LocalRotation(), root.LocalScale()}, rubber.GetStretch()});
  ++_flying;
  OnStartAddRubber.Raise(rubber);

  // Bands from farther away take a little longer.
  float distance = glm::distance(root.LocalPosition(), Place(static_cast<int>(place)).Start.Position);
  auto set = [this, place](float Held::* part) {
    return [this, place, part](float value) {
      _rubbers[place].*part = value;
      Arrange(_rubbers[place], static_cast<int>(place));
    };
  };
  auto snap = Sequence::New();
  snap.Append(
      TweenFrom(0, 1, std::clamp(distance * 0.08f, 0.08f, 0.3f), set(&Held::way)).SetEase(Ease::InOutSine));
  auto grip = TweenFrom(0, 1, 0.45f, set(&Held::grip));
  snap.Append(Springy(grip));
  rubber.Play(snap);
  // The band counts as landed once it has closed halfway, not at the end of the spring, so sound
  // and squeeze come with the grip.
  co_await WaitUntil([this, place] { return _rubbers[place].grip > 0.5f; }, token);

  --_flying;
  Sound::PlaySound(SoundType::RedadeRubber);
  Haptics::Play(landing);
  rubber.Flash();
  Press();
  Shake();
  OnCompleteAddRubber.Raise(rubber);
}

void Item::AddRubberImmediate(Rubber& rubber) {
  rubber.SetPhysics(false);
  rubber.Stop();
  rubber.Object().SetParent(bands->Object());
  // With way and grip at 1 the band counts as landed, so the SetPressed that follows puts it in
  // its place. It must be in the list by then.
  _rubbers.push_back({rubber, {}, 1, 1, 1});
  SetPressed(std::min(Progress(), 1.f));
  Shake();
}

/// It opens below the thing and then slips over it: straight from the dish it would cut through both.
void Item::Arrange(const Held& held, int index) const {
  auto& place = Place(index);
  auto tight = Mix(place.Start, place.End, _pressed);
  Pose open{place.Start.Position, tight.Rotation, Vector3(1)};
  Pose pose;
  if (held.way < 1) {
    auto& from = held.from.Position;
    // The point that bends the path: at the height of the start, but kept between belowThing and
    // the open place. With the open place at 0.3, a start at -5 gives -2.1, and one at 2 gives
    // 0.3.
    Vector3 below(0, std::clamp(from.y, std::min(belowThing, open.Position.y), open.Position.y), 0);
    pose = Mix(held.from, open, std::min(held.way * 2, 1.f));
    pose.Position =
        glm::mix(glm::mix(from, below, held.way), glm::mix(below, open.Position, held.way), held.way);
  } else {
    pose = Mix(open, tight, held.grip);
    pose.Scale = glm::mix(open.Scale, tight.Scale, held.grip);  // beyond it, too
  }
  auto& root = held.rubber->Root();
  root.SetLocalPosition(pose.Position);
  root.SetLocalRotation(pose.Rotation);
  root.SetLocalScale(pose.Scale);
  held.rubber->SetStretch(std::lerp(held.fromStretch, 1.f, std::min(held.way * 2, 1.f)));
}

void Item::SetPressed(float pressed) {
  _pressed = std::clamp(pressed, 0.f, 1.25f);  // beyond 1 it holds for a moment only
  view->weights = {_pressed};
  for (std::size_t i = 0; i < parts.size(); ++i) {
    auto& [place, position, rotation] = parts[i];
    auto pose = Mix(_partsAtRest[i], {position, Engine::FromEuler(rotation)}, Pressed());
    place->SetLocalPosition(pose.Position);
    place->SetLocalRotation(pose.Rotation);
  }
  // The pose of a landed band depends on _pressed, so each of them is laid anew. Bands still on
  // their way are placed by their own tween.
  for (std::size_t i = 0; i < _rubbers.size(); ++i)
    if (_rubbers[i].way >= 1) Arrange(_rubbers[i], static_cast<int>(i));
}

void Item::Arrange() {
  // Kept apart and added here, so that a shake, a jump and a held offset can act together without
  // overwriting each other.
  auto offset = _shakeOffset + _jumpOffset + _heldOffset;
  for (auto* part : {&view->Object().transform, &*bands}) {
    part->SetLocalPosition(offset);
    part->SetLocalScale(_stretched);
  }
}

/// Each band squeezes it a little too much at first: the farther it gives way, the more.
void Item::Press() {
  float target = std::min(Progress(), 1.f);
  float step = std::clamp((target - _pressed - 0.005f) / 0.495f, 0.f, 1.f);
  float strength = std::lerp(0.05f, 0.15f, step);
  // From 0.2 to a target of 0.3 the strength is about 0.07: it goes to 0.37 and back to 0.3. From
  // 0.5 to 0.6 the sum passes 1, so it peaks at 0.6 and rests at 0.53. A full thing rests at 1.
  float rest = strength + target + _pressed >= 1 && target < 1 ? target - strength : target;
  auto to = [this](float end, float seconds) {
    return Engine::TweenTo([this] { return _pressed; }, [this](float value) { SetPressed(value); }, end,
                           seconds);
  };
  auto press = Sequence::New();
  press.Append(to(rest + strength, 0.09f));
  press.Append(to(rest, 0.3f).SetEase(Ease::OutBack, 3));
  press.AppendInterval(0.25f);
  _press = press;
}

/// Without end, and harder the fuller it is.
void Item::Shake() {
  _shake = Engine::Shake([this] { return _shakeOffset; },
                         [this](Vector3 offset) {
                           _shakeOffset = offset;
                           Arrange();
                         },
                         Vector3(0.028f * std::min(Progress(), 1.f)), 5, 70, 90, false)
               .SetLoops(-1);
}

void Item::SetOffset(const Vector3& offset) {
  _heldOffset = offset;
  Arrange();
}

void Item::Move(float y) {
  _move = Engine::MoveBy(Root(), {0, y * Root().Scale().y, 0}, 0.45f).SetEase(Ease::OutQuart);
}

void Item::Jump() {
  StopJump();
  float height = std::lerp(0.25f, 0.4f, Random::Get().Float()),
        lean = std::lerp(3.f, 6.f, Random::Get().Float());
  // Read after StopJump: each frame of the hop writes rest * turn, so a lean taken in here would
  // stay in all of these rotations.
  auto rest = view->Object().transform.LocalRotation();
  auto stretch = [this](Vector3 value) {
    _stretched = value;
    Arrange();
  };
  auto current = [this] { return _stretched; };
  auto hop = Sequence::New();
  hop.Append(Engine::TweenTo(current, stretch, Vector3(1.07f, 0.88f, 1.07f), 0.12f).SetEase(Ease::OutSine));
  hop.Append(Engine::TweenTo(current, stretch, Vector3(0.96f, 1.08f, 0.96f), 0.1f).SetEase(Ease::OutSine));
  hop.Insert(0.12f, TweenFrom(0, 1, 0.36f, [=, this](float t) {
                      // A parabola: 0 at both ends, and the full height at t = 0.5, where 4 * 0.5
                      // * 0.5 is 1. The lean fades with 1 - t, so the thing lands in its rest
                      // rotation.
                      _jumpOffset = {0, height * 4 * t * (1 - t), 0};
                      Arrange();
                      auto turn = Engine::FromEuler({0, 0, lean * std::sin(t * 12) * (1 - t)});
                      for (auto* part : {&view->Object().transform, &*bands})
                        part->SetLocalRotation(rest * turn);
                    }).SetEase(Ease::Linear));
  hop.Insert(0.48f, Engine::TweenTo(current, stretch, Vector3(1.06f, 0.9f, 1.06f), 0.06f));
  auto settle = Engine::TweenTo(current, stretch, Vector3(1), 0.5f);
  hop.Insert(0.54f, Springy(settle));
  _jump = hop;
}

void Item::Bounce() {
  _bounce.Complete();
  _bounce = Engine::Punch([this] { return _stretched; },
                          [this](Vector3 value) {
                            _stretched = value;
                            Arrange();
                          },
                          Vector3(0.12f), 0.4f, 6, 0.8f);
}

void Item::Strain(float seconds) {
  // The press and the shake write _pressed and _shakeOffset, which the strain now sets itself.
  _press.Kill();
  _shake.Kill();
  _glow.Set(0);
  _glow.SetActive(true);
  _strain = TweenFrom(0, 1, seconds, [this, from = _pressed](float t) {
              _glow.Set(t * t * 0.6f);
              _shakeOffset = Random::Get().InsideUnitSphere() * (0.05f + 0.2f * t);
              _stretched = Vector3(1 + 0.18f * t * t);
              // Goes on from the present squeeze up to the limit of SetPressed: from 1, it is at
              // 1.125 after half the time.
              SetPressed(from + (1.25f - from) * t);
              Arrange();
            }).SetEase(Ease::Linear);
}

void Item::Relax(float by) {
  for (auto* tween : {&_press, &_strain}) tween->Kill();
  SetPressed(_pressed - by);
}

void Item::Reset() {
  // Comes first, as waiting calls of AsyncAddRubber look into _rubbers, which is emptied below.
  _untilReset.Restart();
  for (auto* tween : {&_move, &_press, &_shake, &_jump, &_bounce, &_strain}) tween->Kill();
  _flying = 0;
  for (auto& held : _rubbers) held.rubber->Object().Destroy();
  _rubbers.clear();
  _shakeOffset = _jumpOffset = _heldOffset = {}, _stretched = Vector3(1);
  _glow.SetActive(false);
  Arrange();
  SetPressed(0);
  view->Object().SetActive(true);
  crushed->SetActive(false);
  PutPiecesBack();
}

void Item::PutPiecesBack() {
  for (auto& [piece, pose] : _pieces) {
    // Taken from the physics first, which could otherwise go on moving the piece while it is put
    // back.
    piece->Object().Get<Engine::Body>().SetKinematic(true);
    piece->SetLocalPosition(pose.Position);
    piece->SetLocalRotation(pose.Rotation);
  }
}

static const NamedComponent<Item> item("BandChallenge.Item");

}  // namespace Vadirivu::RubberChallenge
