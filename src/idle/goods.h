#pragma once

#include "engine/tween/tween.h"
#include "idle/data.h"

// Everything that is made, carried, sold or paid with. An item lies in a holder, or flies there: it belongs
// to the holder from the moment it takes off.
//
//   shop.items.Create(ProductType::Duck, above);
//   shelf.Add(item, MoveType::ProductCharacterBuilding);
//   co_await WaitUntil([&] { return !item.IsFlying(); }, token);

namespace Vadirivu::Idler {

NAMED_ENUM(MoveType, FallDown, ProductSpawn, Warp, MoneyCashRegisterPlayer, MoneyPlayerBuilding,
           MoneyCustomerCashRegister, ProductCharacterBuilding, ProductBuildingCharacter,
           ProductCharacterTrashBin, ProductIntoFactory, ProductOutOfFactory, ProductCustomerBox,
           ProductBuildingCustomer)

struct MoveStyle {
  float seconds = 0.3f;
  float height = 0;  // of its arc
  Vector3 turn{0};   // degrees on the way
  float middleScale = 1, endScale = 1;
  Engine::Ease ease = Engine::Ease::InOutSine;
  bool grows = false;  // out of nothing, where it shall lie
  FIELDS(seconds, height, turn, middleScale, endScale, ease, grows)
};

struct ItemLook {
  Engine::Shared<Engine::Mesh> mesh;
  std::vector<Engine::Shared<Engine::Material>> materials;
  float height = 0.1f;  // in a stack
  FIELDS(mesh, materials, height)
};

struct ItemStyles {
  ListedDictionary<ProductType, ItemLook> looks;
  ListedDictionary<MoveType, MoveStyle> moves;
  FIELDS(looks, moves)
};

class Holder;

struct Item {
  SceneObject& object;
  ProductType type{};
  float height = 0;
  Holder* holder = nullptr;
  bool isReserved = false;  // somebody waits to take it
  bool isInUse = false;     // else it lies in the store

  bool IsFlying() const { return style != nullptr; }

  // Its flight.
  const MoveStyle* style = nullptr;
  Transform* target = nullptr;
  Vector3 place{0}, from{0};
  Quaternion fromTurn{1, 0, 0, 0};
  float time = 0;
};

/// All items of a visit. Returned ones are used again.
class Items final : public Engine::Component {
 public:
  bool HasLook(ProductType type) const { return styles->looks.Find(type); }
  /// At a place in the world.
  Item& Create(ProductType type, const Vector3& place);
  void Return(Item& item);
  /// To a place in the space of the target, whose child it becomes and with which it moves.
  void Fly(Item& item, Transform& target, const Vector3& place, MoveType move);
  /// Then it is gone.
  Task<> FlyAway(Item& item, Transform& target, MoveType move, CancellationToken token);
  void Tick(float deltaTime);

  int CountInUse() const;

 private:
  void Land(Item& item);

  Asset<ItemStyles> styles;
  FIELDS(styles)

  std::vector<std::unique_ptr<Item>> _all;
  std::vector<Item*> _flying;
  std::map<ProductType, std::vector<Item*>> _store;
};

enum class HolderKind {
  Shelf,  // each item has a place of its own
  Stack,  // one on the other: they fall when one below goes
  Pile    // takes everything; only so many are seen
};

/// Where items lie. The highest place is emptied first.
class Holder {
 public:
  Holder(Items& items, Transform& root, std::vector<Vector3> places, int most, HolderKind kind)
      : _items(items), _root(root), _places(std::move(places)), _most(most), _kind(kind) {
    if (kind == HolderKind::Shelf) _most = std::min(most, static_cast<int>(_places.size()));
  }
  Holder(const Holder&) = delete;

  int Count() const { return static_cast<int>(_arrived.size()) + unseen; }
  int MaxItems() const { return _most; }
  void SetMaxItems(int most);
  bool IsEmpty() const { return Count() == 0; }
  bool IsFull() const { return Count() >= _most; }
  int Room() const { return _most - Count(); }
  /// Of a stack: from its ground to its top.
  float Height() const { return PlaceOf(static_cast<int>(_slots.size())).y; }
  bool IsFullForSeconds(float seconds) const;

  /// As they came.
  const std::vector<Item*>& All() const { return _arrived; }
  /// By their places; nothing where none lies.
  const std::vector<Item*>& Slots() const { return _slots; }
  bool Has(const Item& item) const { return item.holder == this; }
  /// The first kind of the list that there is, from above. Without kinds, any.
  Item* Find(const std::vector<ProductType>& types, bool withReserved = false) const;

  /// False when it is full; then nothing changes.
  bool Add(Item& item, MoveType move);
  /// The other items make room for it.
  bool Insert(Item& item, int slot, MoveType move);
  void Remove(Item& item);
  /// All go back to the store.
  void Clear();

  Signal<> Changed;
  /// Of a pile: so many more than are drawn.
  int unseen = 0;

 private:
  Vector3 PlaceOf(int slot) const;
  void Put(Item& item, int slot, MoveType move);
  void Tell();

  Items& _items;
  Transform& _root;
  std::vector<Vector3> _places;
  int _most;
  HolderKind _kind;
  std::vector<Item*> _arrived, _slots;
  double _changedAt = 0;
};

// How items get from one holder to another. Each runs until its token is cancelled, or `most` are there.

struct Transport {
  Holder &giver, &getter;
  std::vector<ProductType> types;  // none is any
  MoveType move{};
  float delayAfterTransport = 0, delayAfterRemove = 0;
  int most = std::numeric_limits<int>::max();
  bool waitsForLast = false;
  std::function<bool()> pauses;              // may be missing
  std::function<void(Item&)> onTransported;  // may be missing
};
Task<> RunTransport(Items& items, Transport transport, CancellationToken token);

}  // namespace Vadirivu::Idler
