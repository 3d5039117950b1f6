/*
 * Moves people about, animates their limbs and what they carry, and packs cartons. Setup has to
 * come first, as it creates the stack and sets the ways that the rest uses. GoTo only plans a way;
 * Tick then walks it, while the player is moved by Drive instead. Both lead to a place, a heading
 * and whether he moves, from which Animate poses the body and Sway bends the stack.
 */
#include "idle/person.h"

#include "engine/render/renderer.h"

namespace Vadirivu::Idler {

// Products lie in rows of three, from the bottom up: number 4 gets x = 0 and y = 0.05. There must
// be an open angle for each cover.
void Box::Setup(Items& items, int most) {
  std::vector<Vector3> places;
  for (int i = 0; i < most; ++i)
    places.emplace_back(0.13f * static_cast<float>(i % 3 - 1), 0.05f * static_cast<float>(i / 3), 0);
  products.emplace(items, *inside, std::move(places), most, HolderKind::Shelf);
  for (std::size_t i = 0; i < covers.size(); ++i) covers[i]->SetLocalEuler({0, 0, openAngles[i]});
}

Task<> Box::Appear(CancellationToken token) {
  auto& transform = Object().transform;
  transform.SetLocalScale(0);
  co_await Engine::ScaleTo(transform, 1, 0.25f).SetEase(Engine::Ease::OutBack).WaitForEnd(std::move(token));
}

Task<> Box::Close(CancellationToken token) {
  auto close = Engine::Sequence::New();
  for (auto& cover : covers)
    close.Join(Engine::LocalRotateTo(*cover, Vector3(0), 0.25f).SetEase(Engine::Ease::InOutSine));
  co_await close.SetTarget(*this).WaitForEnd(std::move(token));
}

Task<> Box::JumpTo(Transform& hands, CancellationToken token) {
  auto& transform = Object().transform;
  auto jump = Engine::JumpTo(transform, hands, 0.8f, 1, 0.3f);
  co_await jump.WaitForEnd(std::move(token));
  // The new parent is set without keeping the world position, so the local place and rotation are
  // cleared to make it sit exactly in the hands.
  Object().SetParent(hands.Object(), false);
  transform.SetLocalPosition(Vector3(0));
  transform.SetLocalRotation({1, 0, 0, 0});
}

static const NamedComponent<Box> box("Idle.Box");

void Person::Setup(const InData& data, Items& items, const Ways& ways) {
  type = data.type;
  _speed = data.speed;
  _rotateDuration = data.rotateDuration;
  _ways = &ways;
  stack.emplace(items, *stackRoot, std::vector<Vector3>(), data.stackSize, HolderKind::Stack);
  stack->Changed.Subscribe(Token(), [this] {
    if (!full) return;
    full->SetActive(stack->IsFull());
    PlaceFull();
  });
  // Switched off before the reference is dropped below, or a helper's sign would stay visible. The
  // subscription above asks for it at each change and then does nothing.
  if (full) full->SetActive(false);
  if (type != CharacterType::Player)
    full = {};  // nobody can do anything about a helper's, and it would cover signs
  if (rollers) rollers->SetActive(false);
  board->Hide();
}

void Person::Wear(const Engine::Shared<Engine::Material>& clothes) {
  for (auto* part : body->Object().All<Engine::MeshRenderer>())
    if (part->GetMesh()->SlotCount() > 1) part->SetSharedMaterial(clothes, 1);
}

void Person::Wear(const Look& look) {
  auto* part = body->Object().Find("Head");
  if (!part) return;  // his file is damaged
  auto& head = part->Get<Engine::MeshRenderer>();
  head.SetMesh(look.hair);
  head.SetSharedMaterial(look.hairColor, 0);
  Wear(look.clothes);
}

Vector2 Person::Place() const {
  auto& place = Object().transform.LocalPosition();
  return {place.x, place.z};
}
void Person::Warp(const Vector2& place) {
  Object().transform.SetLocalPosition({place.x, 0, place.y});
  _way.clear();
  _target = Vector2(1e9f);
  _turn = 0;
  _isMoving = false;
  // Moved along with him, so that Sway doesn't take the jump for an enormous speed and throw the
  // stack over.
  _lastPlace = place;
  _lean = _leaning = _lastSpeed = Vector2(0);
}

void Person::Face(const Vector2& direction) {
  LookAlong(direction);
  // The body looks along its negative z, so half a turn is taken off; Animate does the same.
  body->SetLocalEuler({0, _heading - 180, 0});
}

void Person::LookAlong(const Vector2& direction) {
  if (glm::length(direction) < 1e-4f) return;
  _heading = glm::degrees(std::atan2(direction.x, direction.y));
}

void Person::GoTo(const Vector2& place, const Vector2& lookAt) {
  _target = place;
  _lookAt = lookAt;
  _turn = 0;
  _way = _ways->Find(Place(), place);
  // Turned round so that Walk can take the next corner off the end, which is cheap in a vector.
  std::ranges::reverse(_way);
}

Task<> Person::WaitWhileMovingOrRotating(CancellationToken token) {
  co_await WaitUntil([this] { return !IsMovingOrRotate(); }, std::move(token));
}

void Person::Drive(const Vector2& direction, float deltaTime) {
  _isMoving = glm::length(direction) > 1e-2f;
  if (!_isMoving) return;
  auto place = _ways->Slide(Place(), Place() + direction * _speed * deltaTime);
  Object().transform.SetLocalPosition({place.x, 0, place.y});
  LookAlong(direction);
}

void Person::MultiplySpeed(float factor, const CancellationToken& until) {
  _speed *= factor;
  // Divides by the same factor instead of restoring an old value, so several changes can overlap
  // and end in any order. The factor must not be 0.
  until.OnCancel([self = Ref(*this), factor] {
    if (self) self->_speed /= factor;
  });
}

void Person::Walk(float deltaTime) {
  // What is left after a corner is used on the next stretch: with 0.3 to go and a corner at 0.1,
  // he walks 0.2 beyond it, so corners don't slow him down.
  float rest = _speed * deltaTime;
  auto place = Place();
  _isMoving = !_way.empty();
  while (rest > 0 && !_way.empty()) {
    auto way = _way.back() - place;
    float length = glm::length(way);
    if (length > rest) {
      place += way * (rest / length);
      LookAlong(way);
      break;
    }
    place = _way.back();
    rest -= length;
    _way.pop_back();
    if (!_way.empty()) continue;
    // Puts him exactly there and turns him.
    _turn = _rotateDuration;
    _turnFrom = _heading;
    auto look = _lookAt - place;
    float to = glm::length(look) < 1e-3f ? _heading : glm::degrees(std::atan2(look.x, look.y));
    // Takes the shorter way round: from 170 to -170 degrees the remainder is 20, so he turns to
    // 190 and not back through 0.
    _turnTo = _turnFrom + std::remainder(to - _turnFrom, 360.f);
  }
  Object().transform.SetLocalPosition({place.x, 0, place.y});
  if (_way.empty() && _turn > 0) {
    _turn = std::max(_turn - deltaTime, 0.f);
    _heading = glm::mix(_turnTo, _turnFrom, _turn / _rotateDuration);
  }
}

void Person::Tick(float deltaTime) {
  // Not for the player: he has no planned way, so Walk would reset the _isMoving that Drive has
  // set, and his feet would stand still.
  if (type != CharacterType::Player) Walk(deltaTime);
  Animate(deltaTime);
  if (deltaTime > 0) Sway(deltaTime);
}

/// Feet step, hands swing against them, or hold what he carries; standing, he breathes.
void Person::Animate(float deltaTime) {
  auto approach = [&](float& value, float to, float rate) {
    // The limit of 1 keeps a long frame from shooting past the goal.
    value += (to - value) * std::min(rate * deltaTime, 1.f);
  };
  bool rolls = rollers && rollers->IsActive();
  approach(_swing, _isMoving || _turn > 0 ? (rolls ? 0.4f : 1.f) : 0.f, 12);
  approach(_carrying, box || !stack->IsEmpty() ? 1.f : 0.f, 14);
  _step += deltaTime * (_isMoving ? _speed * (rolls ? 1.5f : 3.2f) : 2.2f);

  float swing = std::sin(_step) * _swing, lift = std::cos(_step);
  auto& root = *body;
  float bounce = _swing > 0.05f ? std::abs(std::cos(_step)) * 0.07f * _swing : std::sin(_step) * 0.012f;
  float turn = std::remainder(_heading - root.LocalEuler().y - 180, 360.f);
  root.SetLocalPosition({0, bounce + (rolls ? 0.12f : 0.f), 0});
  root.SetLocalEuler({0, root.LocalEuler().y + turn * std::min(14 * deltaTime, 1.f), swing * 3});
  // The bounce of the body is taken off again, so the feet stay on the floor while it bobs. The
  // max lifts one foot at a time.
  leftFoot->SetLocalPosition(
      {-0.13f, 0.08f - bounce + std::max(0.f, lift) * 0.1f * _swing, -0.03f - swing * 0.2f});
  rightFoot->SetLocalPosition(
      {0.13f, 0.08f - bounce + std::max(0.f, -lift) * 0.1f * _swing, -0.03f + swing * 0.2f});
  auto hand = [&](Transform& hand, float side) {
    Vector3 loose(side * 0.36f, 0.42f + std::abs(swing) * 0.04f, -0.04f + side * swing * 0.22f);
    hand.SetLocalPosition(glm::mix(loose, Vector3(side * 0.22f, 0.52f, -0.36f), _carrying));
  };
  hand(*leftHand, -1);
  hand(*rightHand, 1);
  if (full && full->IsActive()) PlaceFull();
}

/// A tower that he carries stays behind when he sets off, and swings on when he stops.
void Person::Sway(float deltaTime) {
  constexpr float stiffness = 90, damping = 7, pull = 0.35f, most = 0.22f;
  auto speed = (Place() - std::exchange(_lastPlace, Place())) / deltaTime;
  // A damped spring, pushed by changes of speed and not by speed itself: setting off at 3 pushes
  // the tower back by 1.05, steady walking lets it straighten up, and stopping throws it forward.
  _leaning -= (speed - std::exchange(_lastSpeed, speed)) * pull;
  bool wasStill = _lean == Vector2(0);
  _leaning -= (_lean * stiffness + _leaning * damping) * deltaTime;
  _lean += _leaning * deltaTime;
  if (glm::length(_lean) > most) _lean *= most / glm::length(_lean);
  if (glm::length(_lean) + glm::length(_leaning) < 0.004f) _lean = _leaning = Vector2(0);
  float height = stack->Height();
  // Skips a tower at rest, but not in the frame in which it comes to rest, so that the items are
  // put upright once more.
  if ((wasStill && _lean == Vector2(0)) || height <= 0) return;
  auto lean = glm::inverse(stackRoot->Rotation()) * Vector3(_lean.x, 0, _lean.y);
  for (auto* item : stack->All()) {
    if (item->IsFlying()) continue;
    // The shift grows with the square of the height: an item halfway up moves a quarter as far as
    // one at the full height. The tilt uses twice the part, which is the slope of that curve.
    float part = item->place.y / height;  // it bends, the more the higher
    item->object.transform.SetLocalPosition(item->place + lean * (part * item->place.y));
    item->object.transform.SetLocalRotation(Engine::FromTo({0, 1, 0}, Vector3(0, 1, 0) + lean * (2 * part)));
  }
}

/// Over the last thing on the stack, and never before his face.
void Person::PlaceFull() {
  auto place = body->LocalRotation() * stackRoot->LocalPosition();
  // Rises with the stack, but stays at 1.9 or higher even over a low one.
  full->transform.SetLocalPosition({place.x, std::max(place.y + stack->Height() + 0.4f, 1.9f), place.z});
}

static const NamedComponent<Person> person("Idle.Person");

}  // namespace Vadirivu::Idler
