#pragma once

#include "idle/board.h"
#include "idle/goods.h"
#include "idle/person.h"

namespace Vadirivu::Idler {

NAMED_ENUM(BuildingState, Locked, Unlocked, Hidden)

class Building;

/// Reserves somebody a place at a building for as long as this lives.
class Standing {
 public:
  Standing(Building& building, Person& person, const Vector2& place);
  Standing(Standing&& other) noexcept;
  Standing& operator=(Standing&&) = delete;
  ~Standing();
  const Vector2& Place() const { return _place; }

 private:
  Ref<Building> _building;
  Ref<Person> _person;
  Vector2 _place;
};

/// A machine, a shelf, the register, the bin, or a post where staff is hired. Before it is bought, a sign
/// with its price stands there.
class Building final : public Engine::Component {
 public:
  int id = -1;
  BuildingType type = BuildingType::None;
  ProductType gives = ProductType::None, needs = ProductType::None;
  SiteData site;
  std::map<ProductHolderID, Holder> holders;
  bool isWorking = false;  // there will be more, though its output is empty
  Ref<Board> board;
  Engine::OptionalRef<Transform> press, usagePoint;

  /// Its own state is read from what was saved.
  void Setup(int id, const ShopData& data, Items& items, const Engine::Shared<Engine::Material>& paint,
             SceneObject& sign);

  BuildingState State() const { return _state; }
  bool IsUnlocked() const { return _state == BuildingState::Unlocked; }
  /// Whether it is in somebody's way.
  bool IsSolid() const { return type == BuildingType::None ? _state != BuildingState::Hidden : IsUnlocked(); }
  /// It lies there in cartons, as it can't be bought yet.
  bool IsPacked() const { return type != BuildingType::None && _state == BuildingState::Hidden; }
  /// Its sign appears: it can be bought.
  void Show();
  void Unlock();
  /// Removes a post that nobody needs any more.
  void Close();
  Signal<> Shown, Unlocked;

  // What it costs.
  CurrencyType Currency() const { return _price.currencyType; }
  int Price() const { return _price.currencyToUnlock; }
  int Paid() const { return _paid; }
  /// Booked at once; the sign counts each coin when it lands.
  void AddPaid(int amount);
  void Landed(int amount);
  /// Where money flies to.
  Transform& Sign() const { return _sign->transform; }
  /// The ring in which the player stands fills: in a moment he pays.
  void FillRing(float seconds);
  void EmptyRing();
  /// Of a post: the time until somebody can be hired again.
  void ShowCooldown(float passed, float all);

  Area Zone(ColliderID zone) const;
  /// Where the player pays, or hires.
  Area FirstZone() const { return site.zones.empty() ? Area() : Area(site.zones[0].second); }
  /// Whether the player takes or gives something there.
  bool IsUsedFrom(const Vector2& place) const;
  Vector2 Point(PointID point) const { return site.points.Get(point); }
  Vector2 Middle() const { return Area(site.body).middle; }
  Holder& HolderOf(ProductHolderID holder) { return holders.at(holder); }

  /// The place with the fewest customers.
  Standing Join(Person& customer);
  Standing JoinAt(Person& person, PointID point) { return {*this, person, Point(point)}; }
  int CustomersCount() const;

  // Writes to the saver; the caller has to `Save`.
  void Write() const;
  void WriteHolder(ProductHolderID holder) const;

 private:
  friend class Standing;
  void Furnish(const Engine::Shared<Engine::Material>& paint);
  void ReadHolders(Items& items);
  void ReadState();
  void Refresh(bool isAnimated);
  void ShowPrice();
  Board& PriceBoard() const;

  ListedDictionary<ProductHolderID, std::vector<Vector3>> places;
  Ref<SceneObject> unlocked;
  FIELDS(places, unlocked, board, press, usagePoint)

  Ref<SceneObject> _sign;
  BuildingState _state = BuildingState::Hidden;
  BuildingUnlockData _price;
  int _paid = 0, _flying = 0;
  bool _isClosed = false;
  struct Guest {
    const Person* person;
    Vector2 place;
  };
  std::vector<Guest> _guests;
};

}  // namespace Vadirivu::Idler
