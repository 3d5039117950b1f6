#pragma once

#include "engine/ui/sprite.h"
#include "framework/module.h"

// The older game's own counters: gems, keys, and things that lie in its levels.
namespace Vadirivu::Older {

/// It outlives the levels, so subscribe with a token.
class Counter {
 public:
  Counter(std::string key, int most) : _key(std::move(key)), _most(most) {}

  /// Drops everything counted since the last save: the level begins anew.
  void Load();
  int Get() const { return _count; }
  int Unsaved() const;  // since the level began
  /// Raised with the old and the new number. The next save keeps it.
  Signal<int, int> Changed;
  void Set(int count);
  void Add(int count) { Set(_count + count); }
  /// The next save of anything keeps it.
  void Write() const;
  void Save() const;

 private:
  std::string _key;
  int _most, _count = 0;
};
Counter& Gems();
/// Never more than three.
Counter& Keys();

struct CollectionItem {
  std::string name;
  Engine::Sprite icon;
  FIELDS(name, icon)
};

/// Things that are found once each, in their order.
class Collection {
 public:
  static Collection& Get();
  const std::vector<CollectionItem>& Items() const { return _items; }
  bool IsFound(const std::string& name) const;
  const CollectionItem* FindMissing() const;

  /// It counts when the level is left; until then, the panel has something new.
  void Collect(const std::string& name);
  void Forget() { _collected.clear(); }
  const std::string& Unsaved() const { return _collected; }
  /// The next save of anything keeps it.
  void Write();
  Signal<> Collected;

 private:
  Collection();
  std::vector<CollectionItem> _items;
  std::string _collected;
};

}  // namespace Vadirivu::Older
