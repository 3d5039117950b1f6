/*
 * Keeps a pool of items, flies them to their places and moves them from holder to holder. Items
 * owns each item it makes and stores returned ones by type, so a pointer to an item stays valid
 * while it changes hands. A holder lists an item as it takes off; Fly sets up the flight, Tick
 * moves it and Land clears its style, which is how waiting tasks see that it has arrived.
 * RunTransport joins these: it reserves an item, waits until it lies still, then calls Remove on
 * one holder and Add on the other.
 */
#include "idle/goods.h"

#include "engine/core/at_end.h"
#include "engine/render/renderer.h"

namespace Vadirivu::Idler {

Item& Items::Create(ProductType type, const Vector3& place) {
  auto& store = _store[type];
  if (store.empty()) {
    auto& object = Object().AddChild("Item");
    auto& renderer = object.Add<Engine::MeshRenderer>();
    if (auto* look = styles->looks.Find(type)) {
      renderer.SetMesh(look->mesh);
      renderer.SetSharedMaterials(look->materials);
      _all.push_back(std::make_unique<Item>(Item{object, type, look->height}));
    } else {
      Engine::TellDamage("idle/items.json has no look for " + NameOf(type));
      _all.push_back(std::make_unique<Item>(Item{object, type}));
    }
    store.push_back(_all.back().get());
  }
  auto& item = *store.back();
  store.pop_back();
  item.isInUse = true;
  item.object.SetParent(Object());
  // A used item still has the turn and scale of its last flight, so the whole pose is set anew.
  item.object.transform.SetPosition(place);
  item.object.transform.SetLocalRotation({1, 0, 0, 0});
  item.object.transform.SetLocalScale(1);
  item.object.SetActive(true);
  return item;
}

void Items::Return(Item& item) {
  // A second Return of the same item ends here; otherwise it would lie in the store twice and
  // Create would give it to two users.
  if (!std::exchange(item.isInUse, false)) return;
  if (item.holder) item.holder->Remove(item);
  std::erase(_flying, &item);
  item.style = nullptr;
  item.isReserved = false;
  item.object.SetParent(Object());
  item.object.SetActive(false);
  _store[item.type].push_back(&item);
}

void Items::Fly(Item& item, Transform& target, const Vector3& place, MoveType move) {
  static const MoveStyle atOnce{0};
  auto* style = styles->moves.Find(move);
  if (!style) Engine::TellDamage("not existing move animator on product: " + NameOf(move));
  if (!item.IsFlying()) _flying.push_back(&item);
  // A missing style becomes one of zero seconds, which lands within this call.
  item.style = style ? style : &atOnce;
  item.target = &target;
  item.place = place;
  item.time = 0;
  auto& transform = item.object.transform;
  item.from = item.style->grows ? target.PointToWorld(place) : transform.Position();
  item.fromTurn = transform.Rotation();
  // IsFlying is false again when the call returns, and Tick never has to divide by zero seconds.
  if (item.style->seconds <= 0) {
    std::erase(_flying, &item);
    return Land(item);
  }
  // Its carrier may go away or turn.
  if (item.object.Parent() != &Object()) item.object.SetParent(Object());
  if (item.style->grows) {
    transform.SetPosition(item.from);
    transform.SetLocalScale(0);
  }
}

int Items::CountInUse() const {
  return static_cast<int>(std::ranges::count_if(_all, [](auto& item) { return item->isInUse; }));
}

void Items::Land(Item& item) {
  auto& style = *std::exchange(item.style, nullptr);
  auto& transform = item.object.transform;
  item.object.SetParent(item.target->Object(), false);
  transform.SetLocalPosition(item.place);
  transform.SetLocalRotation({1, 0, 0, 0});
  transform.SetLocalScale(style.endScale);
}

void Items::Tick(float deltaTime) {
  // Items land after the loop, since erasing from _flying inside it would break the iteration.
  std::vector<Item*> landed;
  for (auto* item : _flying) {
    auto& style = *item->style;
    auto& transform = item->object.transform;
    float t = (item->time += deltaTime) / style.seconds;
    if (t >= 1) {
      landed.push_back(item);
      continue;
    }
    float eased = Engine::Eased(style.ease, t);
    if (style.grows) {
      transform.SetLocalScale(Engine::Eased(Engine::Ease::OutBack, t));
      continue;
    }
    auto to = item->target->PointToWorld(item->place);
    auto place = glm::mix(item->from, to, eased);
    // A parabola, zero at both ends and full in the middle: with height 2 and t 0.25 it adds 2 * 4
    // * 0.25 * 0.75 = 1.5.
    place.y += style.height * 4 * t * (1 - t);
    transform.SetPosition(place);
    transform.SetRotation(glm::slerp(item->fromTurn, item->target->Rotation(), eased) *
                          Engine::FromEuler(style.turn * eased));
    transform.SetLocalScale(t < 0.5f ? glm::mix(1.f, style.middleScale, t * 2)
                                     : glm::mix(style.middleScale, style.endScale, t * 2 - 1));
  }
  for (auto* item : landed) {
    std::erase(_flying, item);
    Land(*item);
  }
}

static const NamedComponent<Items> items("Idle.Items");

Task<> Items::FlyAway(Item& item, Transform& target, MoveType move, CancellationToken token) {
  Fly(item, target, Vector3(0), move);
  co_await WaitUntil([&item] { return !item.IsFlying(); }, token);
  Return(item);
}

void Holder::SetMaxItems(int most) {
  _most = most;
  // Not Tell: a new limit moves no item, so the time that IsFullForSeconds counts from stays as it
  // was.
  Changed.Raise();
}

bool Holder::IsFullForSeconds(float seconds) const {
  return IsFull() && _changedAt + seconds < Engine::FrameLoop::Get().Now();
}

// The order of types counts before height: for {A, B}, an A at the bottom is chosen over a B on
// top.
Item* Holder::Find(const std::vector<ProductType>& types, bool withReserved) const {
  auto find = [&](const ProductType* type) -> Item* {
    for (auto item = _slots.rbegin(); item != _slots.rend(); ++item)
      if (*item && (withReserved || !(*item)->isReserved) && (!type || (*item)->type == *type)) return *item;
    return nullptr;
  };
  if (types.empty()) return find(nullptr);
  for (auto& type : types)
    if (auto* item = find(&type)) return item;
  return nullptr;
}

Vector3 Holder::PlaceOf(int slot) const {
  auto index = static_cast<std::size_t>(slot);
  if (_kind == HolderKind::Shelf) return _places[index];
  // Layers over the same places: with 3 places, slot 7 is place 1 in layer 2, so two item heights
  // up. All layers use the height of the item in slot 0.
  if (_kind == HolderKind::Pile) {
    auto place = _places[index % _places.size()];
    float height = _slots.empty() || !_slots[0] ? 0.07f : _slots[0]->height;
    return place + Vector3(0, height * static_cast<float>(index / _places.size()), 0);
  }
  Vector3 place(0);
  for (std::size_t i = 0; i < index; ++i)
    if (_slots[i]) place.y += _slots[i]->height;
  return place;
}

// Leaves the slot and the holder that the item came from as they are; callers must clear those
// themselves.
void Holder::Put(Item& item, int slot, MoveType move) {
  if (_slots.size() <= static_cast<std::size_t>(slot)) _slots.resize(static_cast<std::size_t>(slot) + 1);
  _slots[static_cast<std::size_t>(slot)] = &item;
  item.holder = this;
  _items.Fly(item, _root, PlaceOf(slot), move);
}

void Holder::Tell() {
  _changedAt = Engine::FrameLoop::Get().Now();
  Changed.Raise();
}

bool Holder::Add(Item& item, MoveType move) {
  if (IsFull()) {
    LogError("you try add {} to full {}", NameOf(item.type),
             _kind == HolderKind::Stack ? "stack" : "product holder");
    return false;
  }
  constexpr std::size_t mostSeen = 110;
  // With 110 items drawn the pile only counts: the item goes back to the store, yet Add gives
  // true.
  if (_kind == HolderKind::Pile && _arrived.size() >= mostSeen) {
    ++unseen;
    _items.Return(item);
    Tell();
    return true;
  }
  auto free = std::ranges::find(_slots, nullptr);
  _arrived.push_back(&item);
  Put(item, static_cast<int>(free - _slots.begin()), move);
  Tell();
  return true;
}

bool Holder::Insert(Item& item, int slot, MoveType move) {
  if (IsFull()) {
    LogError("you cant move item from this slot because holder is full");
    return false;
  }
  if (_kind == HolderKind::Shelf) slot = std::min(slot, static_cast<int>(_places.size()) - 1);
  auto index = static_cast<std::size_t>(slot);
  if (_slots.size() <= index) _slots.resize(index + 1);
  auto hole = index;
  if (_slots[index]) {  // up to the first free place; when that lies below, down to the next one
    hole = static_cast<std::size_t>(std::ranges::find(_slots, nullptr) - _slots.begin());
    if (hole == _slots.size()) _slots.push_back(nullptr);
    if (hole < index)
      for (hole = index; _slots[hole];) --hole;
  }
  // Neighbours step toward the hole, the nearest first, so none is overwritten. With A, B, C and a
  // new item for slot 0, C goes to 3, B to 2 and A to 1. With slot 0 empty, B and C above it and a
  // new item for slot 2, B goes to 0 and C to 1.
  for (; hole != index; hole += hole > index ? -1 : 1) {
    auto* moved = _slots[hole > index ? hole - 1 : hole + 1];
    Put(*moved, static_cast<int>(hole), MoveType::FallDown);
  }
  _slots[index] = nullptr;
  _arrived.push_back(&item);
  Put(item, slot, move);
  Tell();
  return true;
}

// Does not stop a flight: a removed item still flies to its old place until Fly sends it elsewhere
// or Return takes it.
void Holder::Remove(Item& item) {
  if (item.holder != this) {
    LogError("product holder doesnt contain this product, so it cant be removed");
    return;
  }
  item.holder = nullptr;
  item.isReserved = false;
  std::erase(_arrived, &item);
  auto hole = std::ranges::find(_slots, &item);
  if (hole != _slots.end()) *hole = nullptr;
  if (_kind == HolderKind::Stack) {
    // Taken before the erase, which makes the iterator invalid. When B leaves A, B, C, first is 1
    // and C falls there.
    auto first = static_cast<std::size_t>(hole - _slots.begin());
    std::erase(_slots, nullptr);
    for (std::size_t i = first; i < _slots.size(); ++i)
      Put(*_slots[i], static_cast<int>(i), MoveType::FallDown);
  }
  while (!_slots.empty() && !_slots.back()) _slots.pop_back();
  Tell();
}

void Holder::Clear() {
  // Return calls Remove, which shortens _arrived, and so the loop ends.
  unseen = 0;
  while (!_arrived.empty()) _items.Return(*_arrived.back());
}

Task<> RunTransport(Items&, Transport way, CancellationToken token) {
  // Bound by position, not by name: after is delayAfterTransport and afterRemove is
  // delayAfterRemove. The fields of Transport must keep their order.
  auto& [giver, getter, types, move, after, afterRemove, most, waitsForLast, pauses, onTransported] = way;
  auto canGo = [&] {
    return !giver.IsEmpty() && !getter.IsFull() && !(pauses && pauses()) && giver.Find(types) != nullptr;
  };
  for (int moved = 0; moved < most;) {
    if (!canGo()) co_await WaitUntil(canGo, token);
    auto& item = *giver.Find(types);
    {
      // Find passes over reserved items, so two transports with the same giver wait for different
      // ones. The block ends before Remove, so an item given up by continue is free again.
      item.isReserved = true;
      Engine::AtEnd letGo([&item, holder = item.holder] {
        if (item.holder == holder) item.isReserved = false;  // else it was taken
      });
      if (item.IsFlying()) co_await WaitUntil([&] { return !item.IsFlying() || !giver.Has(item); }, token);
      if (afterRemove > 0) co_await Delay(afterRemove, token);
      if (!giver.Has(item)) continue;  // somebody else has taken it
      if (getter.IsFull()) continue;
    }
    // Remove comes first, because it refuses an item whose holder is already another one.
    giver.Remove(item);
    getter.Add(item, move);
    if (onTransported) onTransported(item);
    if (++moved == most) {
      if (waitsForLast) co_await WaitUntil([&] { return !item.IsFlying(); }, token);
      break;
    }
    if (after <= 0.02f) {
      co_await NextFrame(token);
    } else {
      co_await Delay(after, token);
    }
  }
}

}  // namespace Vadirivu::Idler
