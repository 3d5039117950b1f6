#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/layout.h"
#include "framework/module.h"

namespace Vadirivu {

/// A row that becomes a column by a flag.
using HorizontalAndVerticalLayoutGroup = Engine::StackLayout;

/// Lines its children up at even steps: a row about its middle, a column from its origin.
class LayoutSorter : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  bool isVertical = false;
  float spaceBetween = 100;
  void SortImmediately(bool withInactive = false);
  FIELDS(isVertical, spaceBetween)
};

/// Makes the content of a scroll view as large as some rectangles together, once after all that asked for it
/// in a frame.
class ScrollContentFitter : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Signal<> OnFitCalled;  // raise it
  FIELDS(rect, contentTransforms, offset, alignBothSides, isVertical)

 protected:
  void OnCreate() override;

 private:
  void Fit(int axis);

  Ref<Engine::Rectangle> rect;
  std::vector<Ref<Engine::Rectangle>> contentTransforms;
  Vector2 offset{0};
  bool alignBothSides = false, isVertical = true;
  bool _isFitCalled = false;
};

/// Fits a rectangle to its content and scales it, so that it is always drawn as wide.
class UIRectScaler : public Engine::ContentFitter {
 public:
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnWidthFitted() override;

 private:
  float _targetWidth = 100;
};

}  // namespace Vadirivu
