#include "framework/input.h"

#include "engine/input/input.h"

namespace Vadirivu {

using ToolKit::InputData;

IInput& FindInput(std::span<const InputObjectData> inputs, const InputData& data) {
  if (data.IsOverUI) return None<IInput>();
  ToolKit::IntersectInfo best;
  const InputObjectData* found = nullptr;
  for (auto& input : inputs) {
    if (!input.IsActive()) continue;
    auto hit = input.Collider->Intersect(data);
    if (!hit.IsHit || std::tie(hit.ForwardDistance, hit.PlaneDistance) >=
                          std::tie(best.ForwardDistance, best.PlaneDistance))
      continue;
    best = hit;
    found = &input;
  }
  return found ? *found->Input : None<IInput>();
}

void TouchLayer::Touch::End(bool isClick) const {
  isClick ? input->OnInputClick(data) : input->OnInputClickFailed(data);
  input->OnInputUp(data);
}

/// An input may do anything when it is touched, even clear this layer: so each touch is played as a copy, and looked up
/// again by its finger.
void TouchLayer::Process(std::span<const InputObjectData> inputs, std::span<const InputData> touches,
                         const std::function<bool(int)>& isWithheld) {
  auto phaseOf = [](int finger) {
    auto* touch = Engine::Input::Get().Find(finger);
    return touch ? touch->phase : Engine::TouchPhase::Cancelled;
  };
  auto find = [this](int finger) {
    return std::ranges::find(_touches, finger, [](auto& touch) { return touch.data.TouchID; });
  };

  for (auto& touch : std::vector(_touches))
    if (phaseOf(touch.data.TouchID) == Engine::TouchPhase::Cancelled ||
        (!touch.isBlocking && isWithheld(touch.data.TouchID))) {
      std::erase_if(_touches, [&](auto& other) { return other.data.TouchID == touch.data.TouchID; });
      touch.End(false);
    }

  for (auto& data : touches) {
    auto phase = phaseOf(data.TouchID);
    auto& input = FindInput(inputs, data);
    auto known = find(data.TouchID);
    if (known == _touches.end()) {
      if (phase != Engine::TouchPhase::Began || isWithheld(data.TouchID)) continue;
      Ref<IInput> hit = input;
      known = _touches.insert(known, {data, hit, static_cast<bool>(hit), input.IsBlocking()});
    }
    known->data = data;
    known->canClick = known->canClick && known->input == input;
    auto touch = *known;
    bool isUp = phase == Engine::TouchPhase::Ended;
    if (isUp) _touches.erase(known);
    if (phase == Engine::TouchPhase::Began) touch.input->OnInputDown(data);
    touch.input->OnInputDrag(data);
    if (isUp) touch.End(touch.canClick);
  }
}

bool TouchLayer::IsBlocking(int finger) const {
  return std::ranges::any_of(_touches,
                             [=](auto& touch) { return touch.isBlocking && touch.data.TouchID == finger; });
}

void TouchLayer::Clear() {
  for (auto& touch : std::exchange(_touches, {})) touch.End(false);
}

std::vector<InputData> CurrentTouches(const std::function<Engine::Ray(const Vector2&)>& rayThrough,
                                      const std::function<bool(const Vector2&)>& isOverUI) {
  std::vector<InputData> touches;
  for (auto& touch : Engine::Input::Get().Touches())
    if (touch.phase != Engine::TouchPhase::Cancelled)
      touches.push_back({touch.position, rayThrough(touch.position), touch.finger, isOverUI(touch.position)});
  return touches;
}

}  // namespace Vadirivu
