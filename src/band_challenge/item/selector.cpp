/*
 * Scrolls a row of things by moving the parent they share, and keeps track of the chosen one. Drag
 * moves the row at once and keeps a smoothed speed, from which Release works out a target for
 * SetPosition to glide to. Select sets the index and Place moves the row, so the index is already
 * new while the glide still runs. A drag kills that glide first, or both would write the position.
 */
#include "band_challenge/item/selector.h"

#include <cmath>

#include "stage/camera/camera.h"

namespace Vadirivu::RubberChallenge {

void ItemSelector::AddItem(Item& item) {
  item.Object().SetParent(Object(), false);
  item.Root().SetLocalPosition(betweenVector * static_cast<float>(_items.size()));
  _items.push_back(item);
}

Item& ItemSelector::GetSelectedItem() const {
  return _current < 0 || _items.empty() ? None<Item>() : *_items[static_cast<std::size_t>(_current)];
}

int ItemSelector::ThingsAway(const Vector2& screenPoint) const {
  auto away = [&](const Ref<Item>& item) {
    return std::abs(MainCamera().WorldToScreenPoint(item->Root().Position()).x - screenPoint.x);
  };
  return static_cast<int>(std::ranges::min_element(_items, {}, away) - _items.begin()) - _current;
}

void ItemSelector::Select(float position) {
  _current = _items.empty() ? -1 : static_cast<int>(std::nearbyint(std::clamp(position, 0.f, Last())));
}

void ItemSelector::Place(float position) {
  _position = std::clamp(position, -smoothAreaSize, Last() + smoothAreaSize);
  float inside = std::clamp(_position, 0.f, Last()), beyond = _position - inside;
  float part = std::abs(beyond) / smoothAreaSize;
  // Past an end the row follows fully at first, then ever less: with 0.6 of room, 0.3 beyond shows
  // as 0.225, and 0.6 as 0.3.
  float shown = inside + 0.5f * smoothAreaSize * std::copysign(part * (2 - part), beyond);
  Object().transform.SetLocalPosition(-betweenVector * shown);
}

void ItemSelector::SetPosition(float position) {
  Select(position);
  _speed = 0;
  _snap = Engine::TweenTo([this] { return _position; }, [this](float value) { Place(value); },
                          std::clamp(position, 0.f, Last()), 0.4f)
              .SetEase(Engine::Ease::OutBack)
              .OnComplete([this] { GetSelectedItem().Bounce(); });
  PositionChanged.Raise();
}

void ItemSelector::SetPositionImmediatly(float position) {
  _snap.Kill();
  Select(position);
  Place(position);
}

void ItemSelector::Drag(float distance) {
  float moved = distance / -glm::length(betweenVector);
  _isHeld = true;
  // Half the old speed and half the new, so that one uneven frame doesn't decide the fling. The
  // floor prevents a division by zero.
  _speed = std::lerp(_speed, moved / std::max(Engine::FrameLoop::Get().UnscaledDelta(), 0.001f), 0.5f);
  SetPositionImmediatly(_position + moved);
}

void ItemSelector::Release() {
  if (!std::exchange(_isHeld, false)) return;
  constexpr float fling = 5;  // things a second
  bool isBeyond = _position < 0 || _position > Last();
  // At 1.2 with a speed of 4 it aims for 1.92, and so rests at thing 2.
  SetPosition(isBeyond && std::abs(_speed) > fling ? home : std::round(_position + _speed * 0.18f));
}

void ItemSelector::OnActivate() {
  Object().SetActive(true);
}
void ItemSelector::OnDeactivate() {
  _snap.Kill();
  Object().SetActive(false);
}

static const NamedComponent<ItemSelector> selector("BandChallenge.ItemSelector");

}  // namespace Vadirivu::RubberChallenge
