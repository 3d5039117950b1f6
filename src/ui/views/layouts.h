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

/// Does it with some of many items, and may take its time.
template <class Item>
class VerticalLayoutSorter {
 public:
  float spaceBetween = 100, sortDuration = 0.3f;

  /// `filter` tells whether an item is taken, and what is moved for it.
  void Setup(std::function<std::vector<Item>()> items,
             std::function<std::pair<bool, Transform*>(const Item&)> filter) {
    _itemsToSort = std::move(items);
    _filterSortingBy = std::move(filter);
  }
  void SortImmediately() {
    ForEachTaken([](Transform& item, float y) {
      auto place = item.LocalPosition();
      item.SetLocalPosition({place.x, y, place.z});
    });
  }
  void Sort() {
    ForEachTaken([this](Transform& item, float y) {
      _tweens.push_back(Engine::LocalMoveTo(item, Engine::Axis::Y, y, sortDuration));
    });
  }

 private:
  template <class Place>
  void ForEachTaken(Place place) {
    for (auto& tween : _tweens) tween.Kill();
    _tweens.clear();
    float y = 0;
    for (auto& item : _itemsToSort())
      if (auto [isTaken, transform] = _filterSortingBy(item); isTaken)
        place(*transform, y), y += spaceBetween;
  }

  std::function<std::vector<Item>()> _itemsToSort;
  std::function<std::pair<bool, Transform*>(const Item&)> _filterSortingBy;
  std::vector<Engine::Tween> _tweens;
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
