#pragma once

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/core/fields.h"
#include "engine/core/random.h"

namespace Vadirivu {

/// First in, first out; data can fill it. An empty one gives default items.
template <class T>
class ListedQueue {
 public:
  ListedQueue() = default;
  explicit ListedQueue(std::vector<T> elements) : _elements(std::move(elements)) {}

  const std::vector<T>& Elements() const { return _elements; }  // the head first
  int Count() const { return static_cast<int>(_elements.size()); }
  const T& operator[](int index) const { return _elements.at(static_cast<std::size_t>(index)); }
  bool Contains(const T& item) const { return std::ranges::count(_elements, item) > 0; }
  void Clear() { _elements.clear(); }

  void Enqueue(T item) { _elements.push_back(std::move(item)); }
  std::optional<T> TryPeek() const { return _elements.empty() ? std::nullopt : std::optional(_elements[0]); }
  std::optional<T> TryDequeue() {
    auto head = TryPeek();
    if (head) _elements.erase(_elements.begin());
    return head;
  }
  T Peek() const { return TryPeek().value_or(T{}); }
  T Dequeue() { return TryDequeue().value_or(T{}); }

  friend void Visit(Engine::FieldVisitor& visitor, ListedQueue& queue) { Visit(visitor, queue._elements); }

 private:
  std::vector<T> _elements;
};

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
    if (!InsideMatrix(row, column)) throw std::out_of_range("outside of the grid");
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
    return GetRandomNotUsed(0, -1, withholdsLastOnReset);
  }
  /// Only from a part of those that are left; up to the end when `maxIndexExclusive` is negative.
  T GetRandomNotUsed(int minIndex, int maxIndexExclusive, bool withholdsLastOnReset) {
    if (_notUsed.empty()) Reset(withholdsLastOnReset);
    int count = static_cast<int>(_notUsed.size());
    int end = maxIndexExclusive < 0 ? count : std::min(maxIndexExclusive, count);
    if (minIndex >= count) return {};
    T item = _notUsed[static_cast<std::size_t>(Engine::Random::Get().Int(minIndex, end))];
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
