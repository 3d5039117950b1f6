#pragma once

#include "engine/ui/canvas.h"

namespace Engine {

/// Puts the children of its object in order, whenever something about them has changed: their number, their sizes, their
/// order, or the room there is. In between, a child may be moved. Inactive children take no room.
class LayoutGroup : public Component {
 public:
  Vector4 padding{0};  // left, bottom, right, top
  float spacing = 0;
  Align align = Align::Center;  // of the children that don't fill the room

  /// The room that its children need, with padding.
  virtual Vector2 NaturalSize() const { return {0, 0}; }
  /// At once, even when nothing has changed.
  void Arrange();

  FIELDS(padding, spacing, align)

 protected:
  friend class Canvas;
  struct Child {
    Rectangle* rectangle;
    Vector2 size;          // as it wants to be
    Vector2 center{0};     // from the lower left of the group; filled in by `Order`
    bool operator==(const Child&) const = default;
  };
  std::vector<Child> ActiveChildren() const;
  virtual void Order(std::vector<Child>& /*children*/, const Vector2& /*room*/) const {}

 private:
  void ArrangeChanged();
  std::vector<Child> _last;
  Vector2 _lastRoom{-1};
};

/// A row or a column.
class StackLayout : public LayoutGroup {
 public:
  bool IsVertical() const { return _isVertical; }
  void SetVertical(bool isVertical) { _isVertical = isVertical; }
  bool stretches = false;  // children become as wide as a column, as high as a row
  bool isReversed = false;

  Vector2 NaturalSize() const override;

 protected:
  void Order(std::vector<Child>& children, const Vector2& room) const override;
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);

 private:
  bool _isVertical = false;
};

/// Cells of one size, filled row by row from the upper left.
class GridLayout final : public LayoutGroup {
 public:
  Vector2 cell{100};
  Vector2 gap{0};
  int columns = 0;  // as many as fit

  Vector2 NaturalSize() const override;

 protected:
  void Order(std::vector<Child>& children, const Vector2& room) const override;
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);

 private:
  int Columns(float width) const;
};

/// Makes a rectangle as large as the text, picture or layout on its object needs it.
class ContentFitter : public Component {
 public:
  bool fitsWidth = true, fitsHeight = true;
  Vector2 extra{0};
  void Fit();
  FIELDS(fitsWidth, fitsHeight, extra)

 protected:
  virtual void OnWidthFitted() {}
};

/// On a child of a layout that is to be left where it is.
class IgnoreLayout final : public Component {};

/// Lays out an object and all below it, without waiting for the frame: afterwards all sizes and places are right.
void ArrangeNow(SceneObject& object);

}  // namespace Engine
