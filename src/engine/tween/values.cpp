/*
 * Makes the tweens that move a value: the functions pack a getter, a setter and an end or a path
 * into a `Motion` and hand it to `NewTween`. `Begin` notes where the value stands, `Apply` turns
 * progress into a value for the setter, and `Leave` puts right what a killed tween would leave
 * askew. The motions differ in what they hold on to: a fixed end, an end asked for anew, the sum
 * added so far, or a list of offsets.
 */
#include <algorithm>
#include <numbers>
#include <utility>

#include "engine/core/random.h"
#include "engine/tween/tween_state.h"

namespace Engine {

namespace {

Vector4 ToVector(const Color& color) {
  return {color.r, color.g, color.b, color.a};
}
float Length(float value) {
  return std::abs(value);
}
float Length(const auto& value) {
  return glm::length(value);
}

/// From what is there to an end.
template <class T>
struct To final : Motion {
  To(std::function<T()> get, std::function<void(T)> set, T to)
      : get(std::move(get)), set(std::move(set)), to(to) {}

  void Begin() override {
    from = get();
    change = to - from;
  }
  // At 1 it sets `to` itself, as `from + change` may miss it by a rounding error. Progress beyond
  // 1 goes past the end: from 0 to 10, 1.1 gives 11.
  void Apply(float progress) override { set(progress == 1 ? to : from + change * progress); }
  float Distance() override { return Length(to - get()); }

  std::function<T()> get;
  std::function<void(T)> set;
  T from{}, change{}, to;
};

/// To an end that may move.
template <class T>
struct ToMoving final : Motion {
  ToMoving(std::function<T()> get, std::function<void(T)> set, std::function<T()> to)
      : get(std::move(get)), set(std::move(set)), to(std::move(to)) {}

  void Begin() override { from = get(); }
  // The end is asked for at each step while `from` stays: from 0, half way to 10 gives 5, and if
  // the end has moved to 20 by 0.6, the next value is 12.
  void Apply(float progress) override { set(progress == 1 ? to() : from + (to() - from) * progress); }
  float Distance() override { return Length(to() - get()); }

  std::function<T()> get;
  std::function<void(T)> set;
  std::function<T()> to;
  T from{};
};

/// Adds only the difference since its last step.
struct By final : Motion {
  By(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 by)
      : get(std::move(get)), set(std::move(set)), by(by) {}

  // Other code may move the same value meanwhile, as it is read anew and only the missing part is
  // added: with `by` 10, a step from 0.3 to 0.5 adds 5 - 3 = 2.
  void Apply(float progress) override {
    set(get() + by * progress - added);
    added = by * progress;
  }
  float Distance() override { return glm::length(by); }

  std::function<Vector3()> get;
  std::function<void(Vector3)> set;
  Vector3 by, added{0};
};

/// Passes through offsets from where it began, and comes back to it, also when it is killed: the next one
/// would begin aside, and each of them would add to it.
struct Swing final : Motion {
  Swing(std::function<Vector3()> get, std::function<void(Vector3)> set, std::vector<Vector3> offsets)
      : get(std::move(get)), set(std::move(set)), offsets(std::move(offsets)) {}

  void Begin() override { from = get(); }
  void Apply(float progress) override {
    // An ease that goes outside 0 to 1 rests at `from`. Below, progress is less than 1, so `i + 1`
    // is still within the offsets.
    isAside = progress > 0 && progress < 1;
    if (!isAside) return set(from);
    float at = progress * static_cast<float>(offsets.size() - 1);
    auto i = static_cast<std::size_t>(at);
    // The cosine slows down at each offset, so the turns are smooth. With 5 offsets, 0.375 gives
    // `at` 1.5: half way from the second to the third.
    float t = (1 - std::cos((at - static_cast<float>(i)) * std::numbers::pi_v<float>)) / 2;
    set(from + offsets[i] + (offsets[i + 1] - offsets[i]) * t);
  }
  void Leave() override {
    // False until a step has moved it aside, so a tween killed before that doesn't set a `from`
    // that was never read.
    if (std::exchange(isAside, false)) set(from);
  }

  std::function<Vector3()> get;
  std::function<void(Vector3)> set;
  std::vector<Vector3> offsets;  // the first and the last are 0
  Vector3 from{0};
  bool isAside = false;
};

// Counts the stretches between offsets. With fewer than 2 there would be only the zeros at the
// ends. 10 a second for 0.35 seconds give 3.
int SwingsIn(float seconds, int vibrato) {
  return std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds));
}

}  // namespace

Tween TweenTo(std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
  return NewTween(std::make_unique<To<float>>(std::move(get), std::move(set), to), seconds);
}
Tween TweenTo(std::function<Vector2()> get, std::function<void(Vector2)> set, Vector2 to, float seconds) {
  return NewTween(std::make_unique<To<Vector2>>(std::move(get), std::move(set), to), seconds);
}
Tween TweenTo(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 to, float seconds) {
  return NewTween(std::make_unique<To<Vector3>>(std::move(get), std::move(set), to), seconds);
}
Tween TweenTo(std::function<Color()> get, std::function<void(Color)> set, Color to, float seconds) {
  // Moves as a `Vector4`, so alpha changes along with the rest, and a distance covers all four.
  return NewTween(
      std::make_unique<To<Vector4>>(
          [get = std::move(get)] { return ToVector(get()); },
          [set = std::move(set)](Vector4 value) { set({value.r, value.g, value.b, value.a}); }, ToVector(to)),
      seconds);
}
Tween TweenTo(std::function<Vector3()> get, std::function<void(Vector3)> set, std::function<Vector3()> to,
              float seconds) {
  return NewTween(std::make_unique<ToMoving<Vector3>>(std::move(get), std::move(set), std::move(to)),
                  seconds);
}
Tween TweenTo(std::function<float()> get, std::function<void(float)> set, std::function<float()> to,
              float seconds) {
  return NewTween(std::make_unique<ToMoving<float>>(std::move(get), std::move(set), std::move(to)), seconds);
}
Tween TweenFrom(float from, float to, float seconds, std::function<void(float)> set) {
  return TweenTo([from] { return from; }, std::move(set), to, seconds);
}
Tween TweenBy(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 by, float seconds) {
  return NewTween(std::make_unique<By>(std::move(get), std::move(set), by), seconds);
}

Tween Punch(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 punch, float seconds,
            int vibrato, float elasticity) {
  std::vector<Vector3> offsets{Vector3(0)};
  int swings = SwingsIn(seconds, vibrato);
  // Every second offset goes to the other side, scaled by the elasticity. With 4 swings and an
  // elasticity of 0.5 the factors are 1, -0.375 and 0.5, between the two zeros.
  for (int i = 0; i < swings - 1; ++i) {
    float fading = 1 - static_cast<float>(i) / static_cast<float>(swings);
    offsets.push_back(punch * fading * (i % 2 ? -std::clamp(elasticity, 0.f, 1.f) : 1.f));
  }
  offsets.push_back(Vector3(0));
  return NewTween(std::make_unique<Swing>(std::move(get), std::move(set), std::move(offsets)), seconds);
}

Tween Shake(std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 strength, float seconds,
            int vibrato, float randomness, bool fadesOut) {
  std::vector<Vector3> offsets{Vector3(0)};
  auto& random = Random::Get();
  auto direction = random.OnUnitSphere();
  int swings = SwingsIn(seconds, vibrato);
  for (int i = 0; i < swings - 1; ++i) {
    float fading = fadesOut ? 1 - static_cast<float>(i) / static_cast<float>(swings) : 1;
    // Multiplied axis by axis, so an axis with a strength of 0 stays still.
    offsets.push_back(direction * strength * fading);
    // To the other side, but not quite.
    auto turn = glm::angleAxis(glm::radians(random.Float(0, randomness)), random.OnUnitSphere());
    // With a `randomness` of 0 it goes straight back and forth.
    direction = turn * -direction;
  }
  offsets.push_back(Vector3(0));
  return NewTween(std::make_unique<Swing>(std::move(get), std::move(set), std::move(offsets)), seconds);
}

Tween DelayedCall(float seconds, std::function<void()> callback) {
  // Needs no `Motion`: the sequence waits for the interval and then reaches the callback.
  return Sequence::New().AppendInterval(seconds).Append(std::move(callback));
}

}  // namespace Engine
