#pragma once

#include "engine/tween/tween.h"
#include "framework/module.h"

namespace Vadirivu {

/// Lines some of many items up in a column, as `LayoutSorter` does with children, and may take its time.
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

}  // namespace Vadirivu
