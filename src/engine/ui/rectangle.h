#pragma once

#include <array>

#include "engine/scene/template.h"

namespace Engine {

/// A flat box, as its corners.
struct Area {
  Vector2 min{0}, max{0};
  Vector2 Size() const { return max - min; }
  Vector2 Center() const { return (min + max) * 0.5f; }
  bool Contains(const Vector2& point) const;
  Area Overlap(const Area& other) const;  // its size is never negative
  bool operator==(const Area&) const = default;
};

/// One of nine places of a box.
NAMED_ENUM(Align, Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight)
/// 0, 0.5 or 1 along each side, from the lower left.
Vector2 PointOf(Align align);

/// Which part of its parent an element holds on to. The pivot goes there too.
// clang-format off
NAMED_ENUM(Anchor,
  Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight,
  Fill, FillLeft, FillRight, FillTop, FillBottom,  // the whole parent, or the whole of one side
  FillWidth, FillHeight                           // from side to side through the middle
)
// clang-format on

/// Where an element of the UI lies in its parent's rectangle: it moves the `Transform` of its object.
///
///   "Rectangle": { "anchor": "TopRight", "position": [-40, -40], "size": [300, 120] }
///   "Rectangle": { "anchor": "Fill", "margins": [20, 20, 20, 100] }     // left, bottom, right, top
///
/// The anchors are two points of the parent, 0 to 1 from its lower left; they may lie apart, and then the
/// element grows with its parent. `AnchoredPosition` is where the pivot stands as seen from them, `SizeDelta`
/// how much larger than the span between them the element is. Moving the transform moves the rectangle: both
/// always agree.
class Rectangle final : public Component {
 public:
  const Vector2& AnchorMin() const { return _anchorMin; }
  const Vector2& AnchorMax() const { return _anchorMax; }
  const Vector2& Pivot() const { return _pivot; }
  Vector2 AnchoredPosition() const;
  const Vector2& SizeDelta() const { return _sizeDelta; }
  Vector2 OffsetMin() const;  // of the lower left corner from the lower left anchor
  Vector2 OffsetMax() const;

  /// In a direction that it fills, it fills everything.
  void SetAnchor(Anchor anchor);
  /// Keeps `AnchoredPosition` and `SizeDelta`, as the others do with what they don't name.
  void SetAnchors(const Vector2& min, const Vector2& max);
  void SetPivot(const Vector2& pivot);
  void SetAnchoredPosition(const Vector2& position);
  void SetSizeDelta(const Vector2& delta);
  void SetOffsetMin(const Vector2& offset);
  void SetOffsetMax(const Vector2& offset);

  Vector2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  /// Along its anchors as they are.
  void SetSize(const Vector2& size);
  void SetWidth(float width) { SetSize({width, Height()}); }
  void SetHeight(float height) { SetSize({Width(), height}); }

  /// As the object itself sees it: the pivot is at 0.
  Area Inside() const;
  /// Lower left, upper left, upper right, lower right, in the world.
  std::array<Vector3, 4> Corners() const;
  Vector3 Center() const;

  /// The rectangle of the object that holds this one, if there is one.
  Rectangle* Outer() const;

 private:
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);

  void OnCreate() override { Settle(); }
  void OnNewParent() override;
  void Follow() const;  // takes over what moved the transform
  void Settle() const;  // before the first look at it
  void Place() const;

  Vector2 _anchorMin{0.5f}, _anchorMax{0.5f}, _pivot{0.5f}, _sizeDelta{100};
  mutable Vector2 _position{0}, _size{0}, _placedPivot{0};
  mutable Vector2 _written{0};  // what this gave the transform
  mutable bool _isSettled = false;
};

}  // namespace Engine
