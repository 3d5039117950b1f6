#include "older/challenge/sweep.h"

#include <numbers>

#include "engine/platform/screen.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Older {

constexpr float swipeLength = 0.3f;  // of the screen's height: the whole way
constexpr double picksEvery = 1 / 8.0;

/// It swells when it is taken, and quivers for half a second.
static float Bounce(float age) {
  float left = std::max(0.f, 1 - 2 * age);
  return 1 + 0.5f * left * left * std::sin(5 * std::numbers::pi_v<float> * (1 - left));
}

/// It sweeps over the dish: the bands below it come along, one after the other, and all of them are stretched at once.
class Sweep final : public RubberChallenge::InputManager {
 public:
  using InputManager::InputManager;
  ~Sweep() override {
    _progress = 0;
    SetUse(Use::Nothing);
  }

 private:
  bool Draw(const Engine::Touch& touch) override {
    if (!touch.hasMoved) return true;
    _progress = ProgressAt(touch, touch.position);
    PickAlong(touch);
    Pull(_gameplay.PointUnder(touch.position));
    if (_progress <= 0.95f) return true;
    Drop(false);
    return false;
  }
  void Drop(bool isQuick) override {
    Sound::StopSound(SoundType::RubberPull);
    for (auto& taken : std::exchange(_taken, {}))
      if (taken.rubber && _progress > (isQuick ? 0.05f : 0.65f) && !_gameplay.GetItem().IsReadyToCrush())
        _gameplay.GetItem().AddRubber(*taken.rubber);
      else if (taken.rubber)
        _gameplay.stack->PushRubber(*taken.rubber);
  }
  float Patience() const override { return _taken.empty() ? 0 : std::numeric_limits<float>::max(); }

  static float ProgressAt(const Engine::Touch& touch, const Vector2& place) {
    return std::clamp((place.y - touch.start.y) / (swipeLength * Engine::Screen::Get().Size().y), 0.f, 1.f);
  }
  /// All along its way: a slow phone sees a quick finger in two or three places only.
  void PickAlong(const Engine::Touch& touch) {
    auto& loop = Engine::FrameLoop::Get();
    int steps = std::max(1, static_cast<int>(std::lround(loop.Delta() * 60)));
    for (int i = steps - 1; i >= 0; --i) {
      float left = static_cast<float>(i) / static_cast<float>(steps);
      auto place = touch.position - touch.moved * left;
      if (_taken.empty() || ProgressAt(touch, place) < nearDish)
        Pick(_gameplay.PointUnder(place), loop.Now() - loop.Delta() * left, loop.Now() - touch.seconds);
    }
  }

  /// The first one comes from anywhere in the dish, so that no sweep is in vain. Never more than the thing still needs.
  void Pick(const Vector3& finger, double now, double came) {
    auto& item = _gameplay.GetItem();
    if (now < _nextPick || static_cast<int>(_taken.size()) >= item.RubbersNeed() - item.RubbersCount())
      return;
    constexpr float reach = 0.75f;
    auto away = [&](const Ref<RubberChallenge::Rubber>& rubber) {
      auto way = rubber->Root().Position() - finger;
      return std::hypot(way.y, way.z) / _gameplay.Object().transform.Scale().y;
    };
    auto& lying = _gameplay.stack->Rubbers();
    auto nearest = std::ranges::min_element(lying, {}, away);
    if (nearest == lying.end() || (!_taken.empty() && away(*nearest) > reach)) return;
    Ref rubber = *nearest;
    _gameplay.stack->TakeRubber(*rubber);
    rubber->Flash();
    _taken.push_back({rubber, rubber->Root().LocalScale(), now});
    _nextPick = (_taken.size() == 1 ? came : now) + picksEvery;  // the first one as if at once
    Sound::PlaySound(SoundType::RubberPull);
    Haptics::Play(HapticType::LightImpact);
  }

  /// They lag behind the finger, spread like a fan, and open on their way.
  void Pull(const Vector3& finger) {
    auto& table = _gameplay.Object().transform;
    auto& item = _gameplay.GetItem();
    float way = 1 - std::exp(-14 * Engine::FrameLoop::Get().Delta());
    float opened = std::clamp((_progress - 0.2f) * 5, 0.f, 1.f);
    for (std::size_t i = 0; i < _taken.size(); ++i) {
      auto open = item.GetOpenRubberData(item.RubbersCount() + static_cast<int>(i));
      float side = static_cast<float>(i) - static_cast<float>(_taken.size() - 1) / 2;
      auto held = table.PointFromWorld(finger) +
                  Vector3(-0.3f * static_cast<float>(i), 0.25f * std::abs(side), 0.35f * side);
      auto& [rubber, scale, since] = _taken[i];
      auto& root = rubber->Root();
      root.SetLocalPosition(glm::mix(root.LocalPosition(),
                                     glm::mix(held, table.PointFromWorld(open.Position), _progress), way));
      root.SetLocalRotation(
          glm::slerp(root.LocalRotation(), glm::inverse(table.Rotation()) * open.Rotation, way * opened));
      scale = glm::mix(scale, glm::mix(Vector3(1), open.Scale / table.Scale(), opened), way);
      root.SetLocalScale(scale * Bounce(static_cast<float>(Engine::FrameLoop::Get().Now() - since)));
      rubber->SetStretch(std::lerp(rubber->GetStretch(), opened, way));
    }
  }

  static constexpr float nearDish = 0.3f;
  struct Taken {
    Ref<RubberChallenge::Rubber> rubber;
    Vector3 scale;
    double since;
  };
  std::vector<Taken> _taken;
  float _progress = 0;  // 0 in the dish, 1 over the thing
  double _nextPick = 0;
};

std::unique_ptr<RubberChallenge::InputManager> MakeSweep(RubberChallenge::Gameplay& stage) {
  return std::make_unique<Sweep>(stage);
}

}  // namespace Vadirivu::Older
