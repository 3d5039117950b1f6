#pragma once

#include <cassert>
#include <deque>
#include <optional>

#include "engine/core/fields.h"
#include "engine/core/random.h"

namespace Vadirivu {

/// A grid of fixed size. `begin` to `end` are its cells, row by row.
template <class T>
class MatrixArray {
 public:
  MatrixArray(int rowCount, int columnCount)
      : _rowCount(rowCount),
        _columnCount(columnCount),
        _cells(static_cast<std::size_t>(rowCount * columnCount)) {}

  int RowCount() const { return _rowCount; }
  int ColumnCount() const { return _columnCount; }
  bool InsideMatrix(int row, int column) const {
    return row >= 0 && row < _rowCount && column >= 0 && column < _columnCount;
  }
  T& At(int row, int column) {
    assert(InsideMatrix(row, column));
    return _cells[static_cast<std::size_t>(row * _columnCount + column)];
  }
  const T& At(int row, int column) const { return const_cast<MatrixArray*>(this)->At(row, column); }

  auto begin() { return _cells.begin(); }
  auto end() { return _cells.end(); }
  auto begin() const { return _cells.begin(); }
  auto end() const { return _cells.end(); }

 private:
  int _rowCount, _columnCount;
  std::vector<T> _cells;
};

/// A bag of items that come out in random order, each once before any comes again:
///
///   RandomList<Skin> skins{all};
///   auto skin = skins.GetRandomNotUsed(true);   // not the last one of the bag before
///
/// An empty bag gives a default item.
template <class T>
class RandomList {
 public:
  RandomList() = default;
  explicit RandomList(std::vector<T> items) : _notUsed(std::move(items)) {}

  void AddRange(const std::vector<T>& items) { _notUsed.insert(_notUsed.end(), items.begin(), items.end()); }
  const std::vector<T>& NotUsedItems() const { return _notUsed; }
  const std::optional<T>& LastUsedItem() const { return _lastUsed; }

  /// If only the withheld item is left, it comes all the same.
  T GetRandomNotUsed(bool withholdsLastOnReset = true) {
    if (_notUsed.empty()) Reset(withholdsLastOnReset);
    if (_notUsed.empty()) Reset(false);
    if (_notUsed.empty()) return {};
    T item = Engine::Random::Get().Pick(_notUsed);
    MarkAsUsed(item);
    return item;
  }

  void MarkAsUsed(const T& item) {
    T used = item;  // it may lie in the list
    Remove(used);
    _used.push_back(used);
    _lastUsed = used;
  }
  template <std::predicate<T> Condition>
  void MarkAsUsedBy(Condition condition) {
    for (auto i = _notUsed.size(); i-- > 0;)
      if (condition(_notUsed[i])) MarkAsUsed(_notUsed[i]);
  }

  /// Puts the used items back; those that data gave it, when none was used yet.
  void Reset(bool withholdsLast) {
    auto& back = _used.empty() ? _items : _used;
    _notUsed.insert(_notUsed.end(), back.begin(), back.end());
    _used.clear();
    if (withholdsLast && _lastUsed && Remove(*_lastUsed)) _used.push_back(*_lastUsed);
  }

  friend void Visit(Engine::FieldVisitor& visitor, RandomList& list) { Visit(visitor, list._items); }

 private:
  bool Remove(const T& item) {
    auto found = std::ranges::find(_notUsed, item);
    if (found == _notUsed.end()) return false;
    _notUsed.erase(found);
    return true;
  }

  std::vector<T> _items, _notUsed, _used;
  std::optional<T> _lastUsed;
};

}  // namespace Vadirivu
