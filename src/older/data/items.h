#pragma once

#include "older/data/levels.h"

namespace Vadirivu::Older {

struct Thing {
  std::string name;  // a text
  Engine::Sprite icon;
  int span = 0;  // it takes the bands of so many levels; 0: of more with each burst
  int gems = 0;  // fly out of it
  FIELDS(name, icon, span, gems)
};

/// A list of things that begins anew after its end; how many were taken is saved.
struct ItemPool {
  std::string key;
  std::vector<int> items;  // the numbers of things

  /// The next one, or -1.
  int First() const;
  int Take() const;
  FIELDS(key, items)
};

/// The things that burst, in the order of the row, and those that are sold out of turn.
struct ItemCatalogue {
  std::vector<Thing> things;
  Engine::ListedDictionary<std::string, ItemPool> pools;
  FIELDS(things, pools)

  const ItemPool& Pool(const std::string& name) const;
  const Thing& At(int item) const { return EntryAt(things, item); }
};

}  // namespace Vadirivu::Older
