/*
 * Keeps counts and finds in memory, ahead of what the preferences hold. A counter stands at 0
 * until Load; Write only hands its number to the preferences, while Save also puts them on the
 * disk. Collection holds back one collected name until Write marks it as found.
 */
#include "older/data/counters.h"

#include "older/data/options.h"

namespace Vadirivu::Older {

using Engine::Preferences;

void Counter::Load() {
  Set(Preferences::Get().Int(_key));
}
int Counter::Unsaved() const {
  return _count - Preferences::Get().Int(_key);
}
void Counter::Set(int count) {
  // The clamped number is what counts: adding 5 to 2 keys gives 3, and adding to a full counter
  // raises nothing.
  int before = std::exchange(_count, std::clamp(count, 0, _most));
  if (before != _count) Changed.Raise(before, _count);
}
void Counter::Write() const {
  Preferences::Get().Set(_key, _count);
}
void Counter::Save() const {
  Keep(_key, _count);
}

Counter& Gems() {
  static Counter gems("OLDER_GEM_COUNT", std::numeric_limits<int>::max());
  return gems;
}
Counter& Keys() {
  static Counter keys("KEY_COUNT", 3);
  return keys;
}

static std::string KeyOf(const std::string& name) {
  return "ITEM_COLLECTION_STATUS_" + name;
}

Collection::Collection() {
  Engine::ReadData("older/collection.json", _items);
}
Collection& Collection::Get() {
  static Collection collection;
  return collection;
}
bool Collection::IsFound(const std::string& name) const {
  return Preferences::Get().Int(KeyOf(name)) != 0;
}
const CollectionItem* Collection::FindMissing() const {
  auto found = std::ranges::find_if(_items, [this](auto& item) { return !IsFound(item.name); });
  return found == _items.end() ? nullptr : &*found;
}
void Collection::Collect(const std::string& name) {
  _collected = name;
  Collected.Raise();
}
void Collection::Write() {
  // The exchange empties the name, so a second Write does nothing.
  if (!_collected.empty()) Preferences::Get().Set(KeyOf(std::exchange(_collected, "")), 1);
}

}  // namespace Vadirivu::Older
