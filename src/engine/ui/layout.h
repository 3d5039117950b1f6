#pragma once

#include "engine/ui/rectangle.h"

namespace Engine {

/// Takes part in the layout as long as it is live. All of it runs before touches are looked at and before the
/// UI is drawn, the deepest first, until nothing changes any more.
class LayoutPart : public Component {
 protected:
  friend void UpdateLayouts();
  friend void ArrangeNow(SceneObject& object);
  /// Whether anything has changed.
  virtual bool UpdateLayout() { return false; }
  void OnEnable() override;
  void OnDisable() override;
};

/// Puts the children of its object in order, whenever something about them has changed: their number, their
/// sizes, their order, or the room there is. In between, a child may be moved. Inactive children take no
/// room.
class LayoutGroup : public LayoutPart {
 public:
  Vector4 padding{0};           // left, bottom, right, top
  Align align = Align::Center;  // of the children that don't fill the room

  /// The room that its children need, with padding.
  Vector2 NaturalSize() const;
  /// At once, even when nothing has changed.
  void Arrange();

  FIELDS(padding, align)

 protected:
  struct Child {
    Rectangle* rectangle;
    Vector2 size;
    Vector2 place{0};  // of its lower left corner, from the upper left one of the block
    bool operator==(const Child&) const = default;
  };
  /// Gives the children their places and sizes, and returns the size of the whole block.
  virtual Vector2 Order(std::vector<Child>& /*children*/, const Vector2& /*room*/) const { return {0, 0}; }
  bool UpdateLayout() override;

 private:
  std::vector<Child> ActiveChildren() const;
  void Place(const std::vector<Child>& children) const;

  std::vector<Child> _last;
  Vector2 _lastRoom{0};
};

/// A row or a column.
class StackLayout : public LayoutGroup {
 public:
  bool isVertical = false;
  float spacing = 0;
  bool isReversed = false;
  bool stretches = false;  // children become as wide as the column, or as high as the row
  bool shares = false;     // children share its length evenly

  void VisitFields(FieldVisitor& visitor);

 protected:
  Vector2 Order(std::vector<Child>& children, const Vector2& room) const override;
};

/// Cells of one size, filled row by row from the upper left.
class GridLayout : public LayoutGroup {
 public:
  Vector2 cell{100}, spacing{0};
  int columns = 0;  // or else as many as fit

  void VisitFields(FieldVisitor& visitor);

 protected:
  Vector2 Order(std::vector<Child>& children, const Vector2& room) const override;
};

/// Makes a rectangle as large as the text, picture or layout on its object needs it.
class ContentFitter : public LayoutPart {
 public:
  bool fitsWidth = true, fitsHeight = true;
  Vector2 extra{0};
  FIELDS(fitsWidth, fitsHeight, extra)

 protected:
  bool UpdateLayout() override;
  virtual void OnWidthFitted() {}
};

/// On a child that a layout leaves where it is.
class IgnoreLayout final : public Component {};

/// The frame does this by itself.
void UpdateLayouts();
/// Lays out an object and all below it, active or not, without waiting: afterwards all sizes and places are
/// right.
void ArrangeNow(SceneObject& object);

}  // namespace Engine
