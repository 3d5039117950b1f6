#include "band_challenge/item/item.h"
#include "engine/core/random.h"

namespace Vadirivu::Older {

using Engine::Random;

// In units of the thing, and seconds.
constexpr float leastHeight = 0.03f, mostHeight = 0.065f, aside = 0.025f;
constexpr float acceleration = 0.35f, topSpeed = 0.11f, near = 0.01f;

/// A thing that waits isn't quite at rest: it goes up and down, ever less the tighter it is squeezed.
class Sway final : public Engine::Component {
  void OnCreate() override {
    Engine::EachFrame(Phase::Update, Token(), [this] {
      auto& thing = Object().Get<RubberChallenge::Item>();
      Move(1 - std::clamp(thing.Pressed(), 0.f, 1.f), Engine::FrameLoop::Get().Delta());
      thing.SetOffset(_offset);
    });
  }
  void Move(float part, float delta) {
    auto target = _target * part;
    if (glm::dot(_offset, Engine::Normalized(_target)) >= glm::length(target) - near)
      return void(_target = NextTarget());
    _speed += Engine::Normalized(target - _offset) * acceleration * delta;
    if (float speed = glm::length(_speed); speed > topSpeed) _speed *= topSpeed / speed;
    _offset += _speed * delta;
  }
  /// Below its place and above it in turn, also from one thing to the next.
  static Vector3 NextTarget() {
    static float side = 1;
    side = -side;
    return {0, side * Random::Get().Float(leastHeight, mostHeight), Random::Get().Float(-aside, aside)};
  }

  Vector3 _offset{0}, _speed{0}, _target{NextTarget()};
};
static const NamedComponent<Sway> sway("Older.Sway");

}  // namespace Vadirivu::Older
