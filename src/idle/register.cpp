/*
 * Serves customers at the cash register in an endless loop, one at a time. CustomerReady adds a
 * person to _line; MoveUp copies the front of _line into _places and sends off whoever got a new
 * place. Serve waits for somebody in the first place, packs his goods into a box, starts the
 * payment and raises CustomerServed. Both lists are shared, so _line is changed first and MoveUp
 * called right after.
 */
#include "idle/shop.h"

namespace Vadirivu::Idler {

/// Customers stand in line. While somebody stands behind the counter, one after the other is served.
class CashRegister final : public Controller {
  void OnInit() override {
    _register = Shop().Find(BuildingType::CashRegister, ProductType::Money);
    // At least one place, because Serve reads _places[0] even for a building without customer
    // sites; MoveUp then uses its middle.
    _places.resize(std::max<std::size_t>(_register->site.customers.size(), 1));
    Shop().CustomerReady.Subscribe(Token(), [this](Person& customer) {
      _line.push_back(customer);
      customer.board->SetIcon(OtherIconType::Computer);
      customer.board->HideText();
      MoveUp();
    });
    Serve(Token()).Forget();
  }

  /// Each customer moves up one place. Those who found no place get the next free one.
  void MoveUp() {
    for (std::size_t i = 0; i < _places.size(); ++i) {
      auto customer = i < _line.size() ? _line[i] : Ref<Person>();
      // Comparing with the old occupant keeps people from being sent again to where they are. When
      // A leaves the line A, B, C, B goes from place 1 to 0 and C from 2 to 1.
      if (customer && !(_places[i] == customer)) {
        auto place =
            i < _register->site.customers.size() ? _register->site.customers[i] : _register->Middle();
        customer->GoTo(place, place + Vector2(i == 0 ? 0 : 0.5f, 1));
      }
      _places[i] = customer;
    }
  }

  bool IsStaffed() const {
    auto zone = _register->Zone(ColliderID::Main);
    return std::ranges::any_of(Shop().people, [&](auto& person) {
      return CanBeCashier(person->type) && zone.Meets(person->Place(), Ways::radius);
    });
  }

  Task<> Serve(CancellationToken token) {
    for (;;) {
      co_await WaitUntil([this] { return _places[0] && _register->IsUnlocked(); }, token);
      auto& customer = *_places[0];
      co_await customer.WaitWhileMovingOrRotating(token);
      co_await WaitUntil([this] { return IsStaffed(); }, token);
      auto spot = _register->Point(PointID::BoxSpawnPoint);
      auto& box = Shop().CreateBox(Shop().ToWorld(spot, 0.9f));
      // Until this is cleared, Shop::Close finds here the goods that have already left the
      // customer's stack.
      Shop().unpaid = box;
      Haptics::Play(HapticType::MediumImpact);
      Sound::PlaySound(SoundType::IdlerBoxSpawn);
      co_await box.Appear(token);
      co_await Pack(customer, box, token);
      co_await Delay(0.5f, token);
      co_await box.Close(token);
      co_await Delay(0.2f, token);
      customer.box = box;
      co_await box.JumpTo(*customer.hold, token);
      Pay(box, token).Forget();
      Shop().unpaid = {};
      co_await Delay(0.3f, token);
      // He has to leave _line before MoveUp, which would otherwise keep him in the first place.
      std::erase_if(_line, [&](auto& other) { return other == customer; });
      MoveUp();
      customer.board->SetIcon(OtherIconType::Smile);
      Shop().info->AddCustomerPassed();
      Shop().SaveSoon();
      Shop().CustomerServed.Raise(customer);
      co_await Delay(0.5f, token);
    }
  }

  Task<> Pack(Person& customer, Box& box, CancellationToken token) {
    auto &stack = *customer.stack, &inside = *box.products;
    CancellationSource packing(token);
    RunTransport(*Shop().items, {stack, inside, {}, MoveType::ProductCustomerBox}, packing.Token()).Forget();
    co_await WaitUntil([&] { return stack.IsEmpty() || inside.IsFull(); }, token);
    // Items may still be in the air when the wait above ends, and the box is closed soon after
    // Pack returns.
    co_await WaitUntil(
        [&] { return std::ranges::none_of(inside.All(), [](auto* item) { return item->IsFlying(); }); },
        token);
  }

  Task<> Pay(Box& box, CancellationToken token) {
    auto& costs = Shop().Numbers().dataContainer.productToCostInMoneyItems;
    auto from = box.Object().transform.Position();
    int count = 0;
    // The sum is a number of money items: two goods at 3 and one at 5 make 11.
    for (auto* item : box.products->All()) count += costs.Get(item->type);
    for (int i = 0; i < count; ++i)
      _register->HolderOf(ProductHolderID::Money)
          .Add(Shop().items->Create(ProductType::Money, from), MoveType::MoneyCustomerCashRegister);
    co_await Delay(0.2f, std::move(token));
    Sound::PlaySound(SoundType::IdlerCustomerPayOnCashRegister);
  }

  Ref<Building> _register;
  std::vector<Ref<Person>> _line, _places;  // all who wait; those who stand in line, the first at the counter
};
static const NamedComponent<CashRegister> cashRegister("Idle.CashRegister");

}  // namespace Vadirivu::Idler
