#include "older/challenge/gesture.h"

#include <numbers>

#include "band_challenge/stage/input.h"
#include "engine/platform/screen.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Older {

constexpr float swipeLength = 0.3f;  // of the screen's height: the whole way
constexpr float deadZone = 5;        // pixels: less is a tap
constexpr double picksEvery = 1 / 8.0;

/// Also one that has come down before it counted.
static const Engine::Touch* FindFinger(int finger) {
  auto* touch = finger < 0 ? RubberChallenge::FindNewFinger() : Engine::Input::Get().Find(finger);
  return touch && touch->IsDown() ? touch : nullptr;
}

void Stroke::Update() {
  auto* touch = FindFinger(_finger);
  if (!touch) {
    if (std::exchange(_finger, -1) >= 0) _stage.DropRubber();
    return;
  }
  if (std::exchange(_finger, touch->finger) < 0) _from = touch->position;
  auto place = touch->position;
  if (!_stage.IsHolding()) {
    if (place.y < _from.y) _from = place;  // back to the dish, for the next one
    if (place.y - _from.y < deadZone) return;
    _stage.PickRubber(_stage.PointUnder(_from));
  }
  _stage.DragRubber(_stage.PointUnder(place));
  if (!_stage.IsHolding()) _from = place;  // it has snapped on
}

void Sweep::Update() {
  auto* touch = FindFinger(_finger);
  if (!touch) {
    if (std::exchange(_finger, -1) >= 0) Up();
    return;
  }
  if (std::exchange(_finger, touch->finger) < 0) Down(touch->position);
  _place = touch->position;
  _isSwipe |= glm::distance(_place, _start) > deadZone;
  if (!_isSwipe) return;

  _progress = std::clamp((_place.y - _start.y) / (swipeLength * Engine::Screen::Get().Size().y), 0.f, 1.f);
  _isOver = _isOver && _progress > 0.3f;  // back at the dish, the finger takes more
  if (_isOver) return;
  auto finger = _stage.PointUnder(_place);
  if (_progress < 0.3f) Pick(finger);
  Pull(finger);
  if (_progress > 0.95f) Stretch();
}

void Sweep::Down(const Vector2& place) {
  _isSwipe = _isOver = false;
  _start = _place = place;
  _progress = 0;
}

void Sweep::Up() {
  if (!_isSwipe) {
    _stage.PickRubber(_stage.PointUnder(_place));
    _stage.SetRubberProgress(1);
  } else {
    _progress > 0.65f ? Stretch() : LetGo();
  }
}

/// Never more than the thing still needs.
void Sweep::Pick(const Vector3& finger) {
  double now = Engine::FrameLoop::Get().Now();
  auto& item = _stage.GetItem();
  if (now < _nextPick || static_cast<int>(_taken.size()) >= item.RubbersNeed() - item.RubbersCount()) return;
  constexpr float reach = 0.75f;
  auto away = [&](const Ref<Rubber>& rubber) {
    auto way = rubber->Root().Position() - finger;
    return std::hypot(way.y, way.z) / _stage.Object().transform.Scale().y;
  };
  auto& lying = _stage.stack->Rubbers();
  auto nearest = std::ranges::min_element(lying, {}, away);
  if (nearest == lying.end() || away(*nearest) > reach) return;
  Ref<Rubber> rubber = *nearest;
  _stage.stack->TakeRubber(*rubber);
  rubber->Flash();
  _taken.push_back({rubber, rubber->Root().LocalScale(), now});
  _nextPick = now + picksEvery;
  Sound::PlaySound(SoundType::RubberPull);
  Haptics::Play(HapticType::LightImpact);
}

/// It swells when it is taken, and quivers for half a second.
static float Bounce(float age) {
  float left = std::max(0.f, 1 - 2 * age);
  return 1 + 0.5f * left * left * std::sin(5 * std::numbers::pi_v<float> * (1 - left));
}

/// They lag behind the finger, spread like a fan, and open on their way.
void Sweep::Pull(const Vector3& finger) {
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
    root.SetLocalPosition(
        glm::mix(root.LocalPosition(), glm::mix(held, table.PointFromWorld(open.Position), _progress), way));
    root.SetLocalRotation(
        glm::slerp(root.LocalRotation(), glm::inverse(table.Rotation()) * open.Rotation, way * opened));
    scale = glm::mix(scale, glm::mix(Vector3(1), open.Scale / table.Scale(), opened), way);
    root.SetLocalScale(scale * Bounce(static_cast<float>(Engine::FrameLoop::Get().Now() - since)));
    rubber->SetStretch(std::lerp(rubber->GetStretch(), opened, way));
  }
}

void Sweep::Stretch() {
  _isOver = true;
  Sound::StopSound(SoundType::RubberPull);
  for (auto& taken : std::exchange(_taken, {})) _stage.GetItem().AddRubber(*taken.rubber);
}
void Sweep::LetGo() {
  Sound::StopSound(SoundType::RubberPull);
  for (auto& taken : std::exchange(_taken, {}))
    if (taken.rubber) _stage.stack->PushRubber(*taken.rubber);
}

}  // namespace Vadirivu::Older
