/*
 * Hands out the numbers of a pool in turn, with the position kept in the preferences under the
 * pool's key.
 */
#include "older/data/items.h"

#include "older/data/options.h"

namespace Vadirivu::Older {

int ItemPool::First() const {
  if (items.empty()) return -1;
  auto taken = static_cast<std::size_t>(std::max(0, Engine::Preferences::Get().Int(key)));
  // The remainder also covers a list that has become shorter: a saved 5 with three items gives
  // items[2].
  return items[taken % items.size()];
}
int ItemPool::Take() const {
  int first = First();
  if (first < 0) return first;
  Keep(key, (Engine::Preferences::Get().Int(key) + 1) % static_cast<int>(items.size()));
  return first;
}

const ItemPool& ItemCatalogue::Pool(const std::string& name) const {
  static const ItemPool empty;
  auto* found = pools.Find(name);
  return found ? *found : empty;
}
}  // namespace Vadirivu::Older
