#pragma once

#include "engine/ui/sprite.h"
#include "framework/module.h"

// What the older game counts by itself: gems, keys, and things that lie in its levels.
namespace Vadirivu::Older {

/// Stays when a level goes, so whoever listens gives a token.
class Counter {
 public:
  Counter(std::string key, int most) : _key(std::move(key)), _most(most) {}

  /// What was counted since the last save is lost: the level begins anew.
  void Load();
  int Get() const { return _count; }
  /// Before and after. The next save keeps it.
  Signal<int, int> Changed;
  void Set(int count);
  void Add(int count) { Set(_count + count); }
  bool Pay(int price);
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
  void Save();
  Signal<> Collected;

 private:
  Collection();
  std::vector<CollectionItem> _items;
  std::string _collected;
};

}  // namespace Vadirivu::Older
