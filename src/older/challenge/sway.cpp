#include "older/challenge/sway.h"

#include "engine/core/random.h"

namespace Vadirivu::Older {

using Engine::Random;

// In units of the thing, and seconds.
constexpr float leastHeight = 0.03f, mostHeight = 0.065f, aside = 0.025f;
constexpr float acceleration = 0.35f, topSpeed = 0.11f, near = 0.01f;

/// Below its place and above it in turn, also from one thing to the next.
Vector3 Sway::NextTarget() {
  static float side = 1;
  side = -side;
  return {0, side * Random::Get().Float(leastHeight, mostHeight), Random::Get().Float(-aside, aside)};
}

void Sway::OnCreate() {
  Engine::EachFrame(Phase::Update, Token(), [this] {
    auto& thing = Object().Get<RubberChallenge::Item>();
    thing.SetOffset(Move(thing.Pressed(), Engine::FrameLoop::Get().Delta()));
  });
}

const Vector3& Sway::Move(float squeezed, float delta) {
  auto target = _target * (1 - std::clamp(squeezed, 0.f, 1.f));
  if (glm::dot(_offset, Engine::Normalized(_target)) >= glm::length(target) - near) {
    _target = NextTarget();
    return _offset;
  }
  _speed += Engine::Normalized(target - _offset) * acceleration * delta;
  if (float speed = glm::length(_speed); speed > topSpeed) _speed *= topSpeed / speed;
  return _offset += _speed * delta;
}

}  // namespace Vadirivu::Older
