/*
 * Works out where a UI box lies within its parent's box and writes that to the object's transform.
 * Place does the work: it takes in what has moved the transform, computes size and place from
 * anchors, pivot, position and size delta, and goes on to the children when they are affected.
 * Settle runs it for the first time, when a result is first needed. _written remembers the place
 * last given or seen, so a move from elsewhere shows up as a difference.
 */
#include "engine/ui/rectangle.h"

#include <algorithm>
#include <limits>

namespace Engine {

static const NamedComponent<Rectangle> rectangle("Rectangle");

bool Area::Contains(const Vector2& point) const {
  return point.x >= min.x && point.y >= min.y && point.x <= max.x && point.y <= max.y;
}
Area Area::Overlap(const Area& other) const {
  // Boxes that don't meet get size 0: for 0 to 10 and 20 to 30 it starts at 20, and the end is
  // raised from 10 to 20.
  auto from = glm::max(min, other.min);
  return {from, glm::max(from, glm::min(max, other.max))};
}

Vector2 PointOf(Align align) {
  static constexpr float across[] = {0.5f, 0, 1, 0.5f, 0.5f, 0, 1, 0, 1};
  static constexpr float up[] = {0.5f, 0.5f, 0.5f, 1, 0, 1, 1, 0, 0};
  auto place = static_cast<int>(align);
  return {across[place], up[place]};
}

Rectangle* Rectangle::Outer() const {
  auto* parent = Object().Parent();
  return parent ? parent->TryGet<Rectangle>() : nullptr;
}

void Rectangle::VisitFields(FieldVisitor& visitor) {
  // Infinity and -1 mark what hasn't been read. The anchor comes first, so that the fields after
  // it can change what it sets.
  constexpr float none = std::numeric_limits<float>::infinity();
  auto anchor = static_cast<Anchor>(-1);
  Vector4 margins(none);
  visitor.Fields("anchor", {anchor});
  if (anchor != static_cast<Anchor>(-1)) SetAnchor(anchor);
  visitor.Fields("anchorMin, anchorMax, pivot, position, size, margins",
                 {_anchorMin, _anchorMax, _pivot, _position, _sizeDelta, margins});
  for (int axis = 0; axis < 2 && margins.x != none; ++axis) {
    if (_anchorMin[axis] == _anchorMax[axis]) continue;  // it has a size of its own there
    // With Fill and the margins 20, 20, 20, 100 the vertical size delta is -20 - 100 = -120, and
    // the position 20 - 120 * 0.5 = -40.
    _sizeDelta[axis] = -margins[axis] - margins[axis + 2];
    _position[axis] = margins[axis] + _sizeDelta[axis] * _pivot[axis];
  }
  if (_isSettled) Place();
}

/// The transform may have been moved since: by a tween, by somebody who dragged it.
void Rectangle::Follow() const {
  auto* self = const_cast<Rectangle*>(this);
  Vector2 stands = self->Object().transform.LocalPosition();
  if (stands == _written) return;
  // Without an outer rectangle the transform alone says where it stands, and _position isn't used.
  if (Outer()) _position += stands - _written;
  _written = stands;
}

void Rectangle::Settle() const {
  if (!_isSettled) Place();
}

void Rectangle::Place() const {
  auto& transform = Object().transform;
  auto* outer = Outer();
  // Must come before the transform is written, or a move from elsewhere would be lost.
  Follow();
  auto size = _sizeDelta;
  if (outer) {
    auto inside = outer->Inside();  // which settles it first
    size += inside.Size() * (_anchorMax - _anchorMin);
    // In a parent of 1000 by 600 with a central pivot, TopRight at -40, -40 stands at -500 + 1000
    // - 40 = 460 and -300 + 600 - 40 = 260.
    Vector2 stands = inside.min + inside.Size() * glm::mix(_anchorMin, _anchorMax, _pivot) + _position;
    _written = stands;
    transform.SetLocalPosition({stands, transform.LocalPosition().z});
  }
  // Children depend on this size and pivot, so a mere move stops here. Flag and size are set
  // before the children ask for Inside(), which would otherwise start Place here again.
  if (std::exchange(_isSettled, true) && size == _size && _pivot == _placedPivot) return;
  _size = size;
  _placedPivot = _pivot;
  for (auto& child : Object().Children())
    if (auto* inner = child->TryGet<Rectangle>()) inner->Place();
}

/// It stays where it was put, with its anchors in the new parent.
void Rectangle::OnNewParent() {
  if (!_isSettled) return;
  Vector2 stands = Object().transform.LocalPosition();
  if (auto* outer = Outer()) {
    auto inside = outer->Inside();
    _position = stands - inside.min - inside.Size() * glm::mix(_anchorMin, _anchorMax, _pivot);
  }
  // Otherwise Place would take this for a move and add it to _position again.
  _written = stands;
  Place();
}

Vector2 Rectangle::AnchoredPosition() const {
  Settle();
  Follow();
  return Outer() ? _position : _written;
}
Vector2 Rectangle::OffsetMin() const {
  return AnchoredPosition() - _sizeDelta * _pivot;
}
Vector2 Rectangle::OffsetMax() const {
  return AnchoredPosition() + _sizeDelta * (1.f - _pivot);
}

void Rectangle::SetAnchor(Anchor anchor) {
  using enum Anchor;
  if (anchor <= BottomRight) {
    _anchorMin = _anchorMax = _pivot = PointOf(static_cast<Align>(anchor));
  } else {
    static constexpr Vector4 spans[] = {{0, 0, 1, 1}, {0, 0, 0, 1},       {1, 0, 1, 1},      {0, 1, 1, 1},
                                        {0, 0, 1, 0}, {0, 0.5f, 1, 0.5f}, {0.5f, 0, 0.5f, 1}};
    auto& span = spans[static_cast<int>(anchor) - static_cast<int>(Fill)];
    _anchorMin = {span.x, span.y};
    _anchorMax = {span.z, span.w};
    _pivot = (_anchorMin + _anchorMax) * 0.5f;
    // Clears the size only where the anchors lie apart: FillTop turns 300, 120 into 0, 120.
    _sizeDelta *= 1.f - (_anchorMax - _anchorMin);
  }
  if (_isSettled) Place();
}

void Rectangle::SetAnchors(const Vector2& min, const Vector2& max) {
  Settle();
  Follow();
  _anchorMin = min;
  _anchorMax = max;
  Place();
}
void Rectangle::SetPivot(const Vector2& pivot) {
  Settle();
  Follow();
  _pivot = pivot;
  Place();
}
void Rectangle::SetAnchoredPosition(const Vector2& position) {
  Settle();
  auto& transform = Object().transform;
  if (!Outer()) return transform.SetLocalPosition({position, transform.LocalPosition().z});
  // An earlier move is taken in before _position is replaced; later it would be added to the new
  // value.
  Follow();
  _position = position;
  Place();
}
void Rectangle::SetSizeDelta(const Vector2& delta) {
  Settle();
  Follow();
  _sizeDelta = delta;
  Place();
}
void Rectangle::SetOffsetMin(const Vector2& offset) {
  auto max = OffsetMax();
  _sizeDelta = max - offset;
  SetAnchoredPosition(offset + _sizeDelta * _pivot);
}
void Rectangle::SetOffsetMax(const Vector2& offset) {
  auto min = OffsetMin();
  _sizeDelta = offset - min;
  SetAnchoredPosition(min + _sizeDelta * _pivot);
}

Vector2 Rectangle::Size() const {
  Settle();
  return _size;
}
void Rectangle::SetSize(const Vector2& size) {
  auto* outer = Outer();
  // Takes off what the anchors already span: 300 wide in a parent of 1000, anchored from 0 to 1,
  // is a delta of -700.
  SetSizeDelta(outer ? size - outer->Size() * (_anchorMax - _anchorMin) : size);
}

Area Rectangle::Inside() const {
  auto size = Size();
  return {-size * _pivot, size * (1.f - _pivot)};
}
std::array<Vector3, 4> Rectangle::Corners() const {
  auto [min, max] = Inside();
  auto& toWorld = Object().transform.ToWorld();
  auto corner = [&](float x, float y) { return Vector3(toWorld * Vector4(x, y, 0, 1)); };
  return {corner(min.x, min.y), corner(min.x, max.y), corner(max.x, max.y), corner(max.x, min.y)};
}
Vector3 Rectangle::Center() const {
  return Object().transform.PointToWorld({Inside().Center(), 0});
}

}  // namespace Engine
