#include "older/challenge/gesture.h"

#include <numbers>

#include "band_challenge/stage/input.h"
#include "engine/platform/screen.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Older {

constexpr float swipeLength = 0.3f;  // of the screen's height: the whole way
constexpr double picksEvery = 1 / 8.0;

/// Also a finger that has come down before it counted.
void Gesture::Update() {
  auto* touch = Engine::Input::Get().Find(_finger);
  if (_finger >= 0 && !(touch && touch->IsDown())) {  // another thumb may come in the same frame
    _finger = -1;
    Up();
    if (_isTap && touch && touch->phase == Engine::TouchPhase::Ended) Send(touch->position);
  }
  if (_finger < 0) {
    touch = RubberChallenge::FindNewFinger();
  } else if (auto* beside = _isTap ? RubberChallenge::FindFingerBeside(_finger) : nullptr) {
    Up();
    touch = beside, _finger = -1;
  }
  if (!touch) return;
  if (std::exchange(_finger, touch->finger) < 0) {
    _isTap = true;
    Down(touch->position - touch->moved);
  }
  _isTap = !touch->hasMoved;
  Move(*touch);
}

void Gesture::Send(const Vector2& place) {
  _stage.PickRubber(_stage.PointUnder(place));
  _stage.SetRubberProgress(1);
}

/// It draws one band after the other upwards.
class Stroke final : public Gesture {
 public:
  using Gesture::Gesture;
  ~Stroke() override { _stage.DropRubber(); }

 private:
  void Down(const Vector2& place) override { _from = place; }
  void Up() override { _stage.DropRubber(); }
  void Move(const Engine::Touch& touch) override {
    auto& place = touch.position;
    if (!_stage.IsHolding()) {
      if (place.y < _from.y) _from = place;  // back to the dish, for the next one
      if (!touch.IsGoing() || place.y <= _from.y) return;
      _stage.PickRubber(_stage.PointUnder(_from));
    }
    _stage.DragRubber(_stage.PointUnder(place));
    if (!_stage.IsHolding()) _from = place;  // it has snapped on
  }

  Vector2 _from{0};
};

/// It swells when it is taken, and quivers for half a second.
static float Bounce(float age) {
  float left = std::max(0.f, 1 - 2 * age);
  return 1 + 0.5f * left * left * std::sin(5 * std::numbers::pi_v<float> * (1 - left));
}

/// It sweeps over the dish: the bands below it come along, one after the other, and all of them are stretched at once.
class Sweep final : public Gesture {
 public:
  using Gesture::Gesture;
  ~Sweep() override { LetGo(); }

 private:
  void Move(const Engine::Touch& touch) override {
    auto last = std::exchange(_place, touch.position);
    if (!touch.hasMoved) return;

    _progress = ProgressAt(_place);
    _isOver = _isOver && _progress > nearDish;  // back there, the finger takes more
    if (_isOver) return;
    PickBetween(last, _place);
    Pull(_stage.PointUnder(_place));
    if (_progress > 0.95f) Stretch();
  }

  float ProgressAt(const Vector2& place) const {
    return std::clamp((place.y - _start.y) / (swipeLength * Engine::Screen::Get().Size().y), 0.f, 1.f);
  }
  /// All along its way: a slow phone sees a quick finger in two or three places only.
  void PickBetween(const Vector2& from, const Vector2& to) {
    auto& loop = Engine::FrameLoop::Get();
    int steps = std::max(1, static_cast<int>(std::lround(loop.Delta() * 60)));
    for (int i = 1; i <= steps; ++i) {
      float part = static_cast<float>(i) / static_cast<float>(steps);
      auto place = glm::mix(from, to, part);
      if (ProgressAt(place) < nearDish)
        Pick(_stage.PointUnder(place), loop.Now() - loop.Delta() * (1 - part));
    }
  }

  void Down(const Vector2& place) override {
    _isOver = false;
    _start = _place = place;
    _came = Engine::FrameLoop::Get().Now();
    _progress = 0;
  }

  void Up() override { _progress > 0.65f ? Stretch() : LetGo(); }

  /// The first one comes from anywhere in the dish, so that no sweep is in vain. Never more than the thing still needs.
  void Pick(const Vector3& finger, double now) {
    auto& item = _stage.GetItem();
    if (now < _nextPick || static_cast<int>(_taken.size()) >= item.RubbersNeed() - item.RubbersCount())
      return;
    constexpr float reach = 0.75f;
    auto away = [&](const Ref<RubberChallenge::Rubber>& rubber) {
      auto way = rubber->Root().Position() - finger;
      return std::hypot(way.y, way.z) / _stage.Object().transform.Scale().y;
    };
    auto& lying = _stage.stack->Rubbers();
    auto nearest = std::ranges::min_element(lying, {}, away);
    if (nearest == lying.end() || (!_taken.empty() && away(*nearest) > reach)) return;
    Ref rubber = *nearest;
    _stage.stack->TakeRubber(*rubber);
    rubber->Flash();
    _taken.push_back({rubber, rubber->Root().LocalScale(), now});
    _nextPick = (_taken.size() == 1 ? _came : now) + picksEvery;  // the first one as if at once
    Sound::PlaySound(SoundType::RubberPull);
    Haptics::Play(HapticType::LightImpact);
  }

  /// They lag behind the finger, spread like a fan, and open on their way.
  void Pull(const Vector3& finger) {
    auto& table = _stage.Object().transform;
    auto& item = _stage.GetItem();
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

  void Stretch() {
    _isOver = true;
    Sound::StopSound(SoundType::RubberPull);
    for (auto& taken : std::exchange(_taken, {})) _stage.GetItem().AddRubber(*taken.rubber);
  }
  void LetGo() {
    Sound::StopSound(SoundType::RubberPull);
    for (auto& taken : std::exchange(_taken, {}))
      if (taken.rubber) _stage.stack->PushRubber(*taken.rubber);
  }

  static constexpr float nearDish = 0.3f;
  struct Taken {
    Ref<RubberChallenge::Rubber> rubber;
    Vector3 scale;
    double since;
  };
  std::vector<Taken> _taken;
  bool _isOver = false;
  Vector2 _start{0}, _place{0};
  float _progress = 0;  // 0 in the dish, 1 over the thing
  double _came = 0, _nextPick = 0;
};

std::unique_ptr<Gesture> Gesture::Make(RubberChallenge::Gameplay& stage, bool sweeps) {
  if (sweeps) return std::make_unique<Sweep>(stage);
  return std::make_unique<Stroke>(stage);
}

}  // namespace Vadirivu::Older
