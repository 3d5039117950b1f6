#pragma once

#include <algorithm>
#include <ranges>
#include <span>
#include <string>
#include <vector>

#include "engine/core/random.h"

// Algorithms that the standard library lacks. Lists hold things with `GetID`, or pointers or `Ref`s to them.

namespace Vadirivu {

template <class Item>
int IdOf(const Item& item) {
  if constexpr (std::integral<Item>) {
    return static_cast<int>(item);
  } else if constexpr (requires { item->GetID(); }) {
    return item->GetID();
  } else {
    return item.GetID();
  }
}

/// The first one with this id, or null.
template <std::ranges::range List>
auto* FindById(List& list, int id) {
  auto found = std::ranges::find(list, id, [](auto& item) { return IdOf(item); });
  return found == std::ranges::end(list) ? nullptr : &*found;
}
/// One for each id, in their order; null where there is none.
template <std::ranges::range List>
auto FindByIds(List& list, std::span<const int> ids) {
  std::vector<decltype(FindById(list, 0))> found;
  for (int id : ids) found.push_back(FindById(list, id));
  return found;
}
template <std::ranges::range List>
bool ContainsId(List& list, int id) {
  return FindById(list, id) != nullptr;
}
/// -1 when there is none.
template <std::ranges::range List>
int FindIndexById(List& list, int id) {
  auto* found = FindById(list, id);
  return found ? static_cast<int>(found - std::ranges::data(list)) : -1;
}
template <class List>
bool RemoveById(List& list, int id) {
  auto* found = FindById(list, id);
  if (found) list.erase(list.begin() + (found - list.data()));
  return found;
}

/// The smallest id from 0 on that none of them has.
int FindNewId(std::span<const int> ids);
template <std::ranges::range List>
int FindNewId(const List& list) {
  std::vector<int> ids;
  for (auto& item : list) ids.push_back(IdOf(item));
  return FindNewId(std::span<const int>(ids));
}
/// -1 of an empty list.
template <std::ranges::range List>
int FindMinId(const List& list) {
  auto ids = list | std::views::transform([](auto& item) { return IdOf(item); });
  return ids.empty() ? -1 : std::ranges::min(ids);
}
/// "Level4" when there are "Level1" and "Level3"; with a blank between, "Level 4".
std::string FindDefaultName(std::span<const std::string> names, const std::string& prefix,
                            const std::string& between = "");

/// Lists of records are read into again and again: the last ones stay, new ones come at the end.
template <class T>
void ResizeFromTop(std::vector<T>& list, std::size_t count) {
  if (list.size() > count) list.erase(list.begin(), list.end() - static_cast<std::ptrdiff_t>(count));
  list.resize(count);
}

/// Some of them, or all, in random order.
template <class T>
std::vector<T> GetRandomRange(std::vector<T> list, std::size_t count) {
  Engine::Random::Get().Shuffle(list);
  list.resize(std::min(count, list.size()));
  return list;
}

/// One that is not excluded. When nothing else is left, an excluded one; of an empty list, a default one.
template <class T>
T ReturnRandom(const std::vector<T>& list, const std::vector<T>& itemsToExclude = {}) {
  std::vector<T> allowed;
  std::ranges::copy_if(list, std::back_inserter(allowed),
                       [&](auto& item) { return !std::ranges::count(itemsToExclude, item); });
  auto& from = allowed.empty() ? list : allowed;
  return from.empty() ? T{} : Engine::Random::Get().Pick(from);
}

/// The index of a random one: twice the weight, twice the chance. Only an empty list gives -1.
int PickWeighted(std::span<const float> weights);
/// The same for items with a `ReturnChance`. The list must not be empty.
template <std::ranges::range List>
auto& PickWeighted(List& items) {
  std::vector<float> weights;
  for (auto& item : items) weights.push_back(item.ReturnChance);
  return items[static_cast<std::size_t>(PickWeighted(std::span<const float>(weights)))];
}

/// Puts an item into the first free place of a list of pointers or `Ref`s; without one the list grows by
/// `growth`.
template <class T>
void AddOrPopulate(std::vector<T>& list, T item, std::size_t growth = 10) {
  auto free = std::ranges::find_if(list, [](auto& place) { return !place; });
  auto index = free - list.begin();
  if (free == list.end()) list.resize(list.size() + growth);
  list[static_cast<std::size_t>(index)] = std::move(item);
}

/// Puts an item behind the one at this index. Without one, a default item comes at the end.
template <class T>
void AddAt(std::vector<T>& list, T item, std::size_t index) {
  bool isThere = index < list.size();
  list.insert(isThere ? list.begin() + static_cast<std::ptrdiff_t>(index) + 1 : list.end(),
              isThere ? std::move(item) : T{});
}
/// Takes out all that the other list has, too.
template <class T>
void RemoveList(std::vector<T>& list, const std::vector<T>& removeList) {
  std::erase_if(list, [&](auto& item) { return std::ranges::count(removeList, item) > 0; });
}
/// Takes an item out and gives it.
template <class T>
T RemoveAtAndGet(std::vector<T>& list, std::size_t index) {
  T item = std::move(list.at(index));
  list.erase(list.begin() + static_cast<std::ptrdiff_t>(index));
  return item;
}

}  // namespace Vadirivu
