/*
 * Keeps the shop filled with customers. Each one runs a coroutine that works through a shopping
 * list, shelf by shelf, and ends by raising `CustomerReady`. When `CustomerServed` comes back for
 * that person, a second coroutine walks him to an exit and a replacement is created at once,
 * without waiting for him to be gone. The lists come from fixed sequences first and from random
 * picks later, depending on the last unlocked shelf.
 */
#include "idle/shop.h"
#include "toolkit/containers.h"

namespace Vadirivu::Idler {

/// There are as many customers as the shop has shelves for. Each goes from shelf to shelf, pays and leaves;
/// then the next one comes.
class Customers final : public Controller {
  void OnInit() override {
    // The number of customers already passed serves as the index of the next list, so the fixed
    // sequence goes on where it stood.
    _listIndex = Shop().info->CustomersPassedFromCashRegister();
    if (auto* shelf = LastShelf()) {
      _shelf = shelf->buildingID;
      _shelfListIndex = Shop().info->GetCustomersPassedFromCashRegisterBeginWith(_shelf);
    }
    for (auto* door : {"CustomerDoor1EnterPointsRoot", "CustomerDoor2EnterPointsRoot"})
      _doors.AddRange(Shop().Points(door));
    _exits.AddRange(Shop().Points("CustomerDoor1ExitPointsRoot"));
    OpenLastDoor(Token()).Forget();

    int count = 0;
    for (auto& content : Shop().Numbers().dataContainer.contentUnlockQueue) {
      if (content.addCustomersCount == 0) continue;
      auto& building = Shop().Find(content.onBuildingUnlocked);
      if (building.IsUnlocked()) {
        // Customers of unlocked buildings are summed up and come one by one with a delay; those of
        // a locked building come together when it is unlocked. With additions of 1 and 2 and only
        // the first building unlocked, one comes now and two later.
        count += content.addCustomersCount;
      } else {
        building.Unlocked.Subscribe(Token(), [this, more = content.addCustomersCount] {
          for (int i = 0; i < more; ++i) Create();
        });
      }
    }
    CreateAll(count, Token()).Forget();
    Shop().CustomerServed.Subscribe(Token(), [this](Person& customer) {
      GoHome(customer, _runs.Start(&customer)).Forget();
      Create();
    });
  }

  Task<> OpenLastDoor(CancellationToken token) {
    auto& shelf = Shop().Find(BuildingType::Shelf, ProductType::BlueRubber);
    co_await WaitUntil([&] { return shelf.IsUnlocked(); }, std::move(token));
    _doors.AddRange(Shop().Points("CustomerDoor3EnterPointsRoot"));
  }
  Task<> CreateAll(int count, CancellationToken token) {
    for (int i = 0; i < count; ++i) {
      Create();
      co_await Delay(Shop().Numbers().customerControllerData.customersSpawnDelayOnLoad, token);
    }
  }

  void Create() {
    auto& customer = Shop().CreatePerson(CharacterType::Customer, _doors.GetRandomNotUsed(),
                                         Shop().Numbers().customerControllerData.customersSpawnAreaRadius);
    customer.board->SetIcon(BackgroundIconType::Customer);
    if (auto* look = _looks.GetRandomNotUsed()) customer.Wear(*look);
    Buy(customer, GetCustomerProductList(), _runs.Start(&customer)).Forget();
  }

  // `OnInit` already starts creating customers, who draw from `_looks`. The pointers lead into the
  // asset, so its dictionary must not change while they are in use.
  void BeforeOnInit() override {
    std::vector<const Look*> all;
    for (auto& [name, look] : looks->customers) all.push_back(&look);
    _looks = RandomList<const Look*>(all);
  }

  // The last unlocked entry in the order of the data wins, even across a gap: with A and C
  // unlocked but not B, it is C. With A locked the result is null, whatever else stands.
  const ProductListContent* LastShelf() const {
    const ProductListContent* last = nullptr;
    for (auto& content : Shop().Numbers().customerControllerData.productsListsPerBuildings) {
      if (Shop().Find(content.buildingID).IsUnlocked()) last = &content;
      if (!last) break;  // nobody wants anything before the first shelf stands
    }
    return last;
  }

  // Three stages: the general fixed lists, then the fixed lists of the last shelf, then random
  // ones of that shelf. An empty result is allowed: `Buy` then skips its loop and reports the
  // customer ready.
  std::vector<ProductListItem> GetCustomerProductList() {
    auto& fixed = Shop().Numbers().customerControllerData.fixedProductLists;
    auto at = [](auto& lists, int i) { return lists[static_cast<std::size_t>(i)].products; };
    if (_listIndex < std::ssize(fixed)) return at(fixed, _listIndex++);
    auto* shelf = LastShelf();
    if (!shelf) return fixed.empty() ? std::vector<ProductListItem>() : fixed.back().products;
    // A new last shelf starts its own fixed lists from the first; otherwise the old index would
    // skip some.
    if (std::exchange(_shelf, shelf->buildingID) != shelf->buildingID) _shelfListIndex = 0;
    if (_shelfListIndex < std::ssize(shelf->fixedProductLists))
      return at(shelf->fixedProductLists, _shelfListIndex++);
    if (shelf->productsLists.empty()) return {};
    return Random::Get().Pick(shelf->productsLists).products;
  }

  // The list is passed by value because the loop refers to its entries across many waits.
  Task<> Buy(Person& customer, std::vector<ProductListItem> list, CancellationToken token) {
    customer.board->Show();
    for (auto& [type, count] : list) {
      auto& shelf = Shop().Find(BuildingType::Shelf, type);
      // Holds the place for this pass of the loop only; it is given up before the next shelf is
      // joined.
      auto standing = shelf.Join(customer);
      customer.board->SetIcon(type);
      customer.board->SetProgress(0, count);
      customer.GoTo(standing.Place(), standing.Place() + Vector2(0, 1));
      co_await customer.WaitWhileMovingOrRotating(token);
      CancellationSource visit(token);
      Transport take{shelf.HolderOf(ProductHolderID::Main),
                     *customer.stack,
                     {type},
                     MoveType::ProductBuildingCustomer,
                     0.1f,
                     0.2f,
                     count,
                     true};
      // The captured references stay valid because the transport is awaited within this same pass.
      take.onTransported = [&, until = visit.Token()](Item& item) {
        Count(customer, item, count, until).Forget();
      };
      co_await RunTransport(*Shop().items, std::move(take), token);
      co_await NextFrame(token);
    }
    Shop().CustomerReady.Raise(customer);
  }
  /// Once it has landed.
  Task<> Count(Person& customer, Item& item, int most, CancellationToken token) {
    co_await WaitUntil([&item] { return !item.IsFlying(); }, std::move(token));
    // Progress is read after the wait, so items in the air together each add one instead of
    // overwriting each other.
    customer.board->SetProgress(customer.board->Progress() + 1, most);
  }

  Task<> GoHome(Person& customer, CancellationToken token) {
    auto exit = _exits.GetRandomNotUsed();
    customer.GoTo(exit, exit + Vector2(1, 0));
    co_await customer.WaitWhileMovingOrRotating(std::move(token));
    Shop().RemovePerson(customer);
  }

  struct Looks {
    ListedDictionary<std::string, Look> customers;
    FIELDS(customers)
  };
  Asset<Looks> looks;
  FIELDS(looks)

  RandomList<const Look*> _looks;
  RandomList<Vector2> _doors, _exits;
  int _listIndex = 0, _shelf = -1, _shelfListIndex = 0;
  Subscriptions<> _runs{Token()};
};
static const NamedComponent<Customers> customers("Idle.Customers");

}  // namespace Vadirivu::Idler
