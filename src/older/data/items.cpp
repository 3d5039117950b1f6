#include "older/data/items.h"

#include "engine/platform/preferences.h"

namespace Vadirivu::Older {

int ItemPool::First() const {
  if (items.empty()) return -1;
  auto taken = static_cast<std::size_t>(std::max(0, Engine::Preferences::Get().Int(key)));
  return items[taken % items.size()];
}
int ItemPool::Take() const {
  int first = First();
  if (first < 0) return first;
  auto& stored = Engine::Preferences::Get();
  stored.Set(key, (stored.Int(key) + 1) % static_cast<int>(items.size()));
  stored.Save();
  return first;
}

const ItemPool& ItemCatalogue::Pool(const std::string& name) const {
  static const ItemPool empty;
  auto* found = pools.Find(name);
  return found ? *found : empty;
}
const Thing& ItemCatalogue::At(int item) const {
  static const Thing none;
  return item < 0 || item >= std::ssize(things) ? none : things[static_cast<std::size_t>(item)];
}

}  // namespace Vadirivu::Older
