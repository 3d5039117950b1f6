/*
 * Turns the fingers of a frame into calls on the inputs under them. CurrentTouches reads them from
 * the engine; TouchLayer::Process takes such a list, finds an input for a finger that comes down
 * through FindInput, and remembers the pair in _touches. From then on the calls go to the
 * remembered input, in the order down, drag, click or failed click, up.
 */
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
    // Compared as pairs: (5, 1) beats (5, 2). A hit that leaves both distances at their maximum
    // isn't taken.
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

/// An input may do anything when it is touched, even clear this layer or register others: so each is called
/// with a copy, from no list, and those of this frame are looked for in a list of their own.
void TouchLayer::Process(std::span<const InputObjectData> registered, std::span<const TouchFrameData> touches,
                         const std::function<bool(int)>& isWithheld) {
  std::vector<InputObjectData> inputs;
  if (!touches.empty()) inputs.assign(registered.begin(), registered.end());
  auto hasFinger = [](int finger) { return [=](auto& touch) { return touch.data.TouchID == finger; }; };
  auto isThere = [=](int finger) {
    return std::ranges::any_of(touches, [=](auto& touch) { return touch.InputData.TouchID == finger; });
  };

  for (auto& touch : std::vector(_touches)) {
    int finger = touch.data.TouchID;
    // A finger ends here when it is gone from the frame or withheld by another layer; the latter
    // doesn't affect one whose own input blocks.
    if (isThere(finger) && (touch.isBlocking || !isWithheld(finger))) continue;
    std::erase_if(_touches, hasFinger(finger));
    touch.End(false);
  }

  for (auto& [data, isDown, isUp, aim] : touches) {
    auto meant = data;
    if (aim) meant.WorldRay = *aim;
    auto& input = FindInput(inputs, meant);
    auto known = std::ranges::find_if(_touches, hasFinger(data.TouchID));
    if (known == _touches.end()) {
      // A finger first met halfway, as after Clear(), is ignored until it comes down again.
      if (!isDown || isWithheld(data.TouchID)) continue;
      Ref<IInput> hit = input;
      known = _touches.insert(known, {data, hit, static_cast<bool>(hit), input.IsBlocking()});
    }
    known->data = data;
    // Once lost, a click doesn't come back. Sliding within the same input keeps it; leaving the
    // input costs it only when HasMoved is set, and a palm costs it at once.
    known->canClick = known->canClick && !data.IsPalm && (known->input == input || !data.HasMoved);
    // The calls below may change _touches and so invalidate known, hence the copy and the erasing
    // before them.
    auto touch = *known;
    if (isUp) _touches.erase(known);
    if (isDown) touch.input->OnInputDown(data);
    touch.input->OnInputDrag(data);
    if (isUp) touch.End(touch.canClick);
  }
}

bool TouchLayer::IsBlocking(int finger) const {
  return std::ranges::any_of(_touches,
                             [=](auto& touch) { return touch.isBlocking && touch.data.TouchID == finger; });
}

void TouchLayer::Clear() {
  // The list is emptied first, so an input that calls back finds no fingers here.
  for (auto& touch : std::exchange(_touches, {})) touch.End(false);
}

std::vector<TouchFrameData> CurrentTouches(const std::function<Engine::Ray(const Vector2&)>& rayThrough,
                                           const std::function<bool(const Vector2&)>& isOverUI) {
  using Engine::TouchPhase;
  std::vector<TouchFrameData> touches;
  // A cancelled finger is dropped, so Process misses it and ends it without a click.
  for (auto& touch : Engine::Input::Get().Touches())
    if (touch.phase != TouchPhase::Cancelled)
      touches.push_back({{touch.position, rayThrough(touch.position), touch.finger, isOverUI(touch.position),
                          touch.hasMoved, touch.IsPalm(), touch.IsGoing(), touch.IsResting()},
                         touch.phase == TouchPhase::Began,
                         touch.phase == TouchPhase::Ended});
  return touches;
}

}  // namespace Vadirivu
