/*
 * Carries one building of the shop from hidden through locked to unlocked, together with its
 * price, its goods and the people who stand at it. Setup comes first: it takes the building's
 * data, places it, and restores goods and state from the save. Payment has two steps: AddPaid
 * counts and saves the money at once, Landed follows when the coins arrive, and the last landing
 * unlocks. Show, Unlock and Close change the state, refresh the looks and save.
 */
#include "idle/building.h"

#include "engine/render/renderer.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver_keys.h"
#include "services/saving/state_save_loader.h"

namespace Vadirivu::Idler {

namespace {

// The lockedSkin fields hold the currency, the price and what has been paid of it.
struct StateRecord final : ToolKit::StateBase {
  int buildingState = static_cast<int>(BuildingState::Hidden), lockedSkinCurrencyType = 0,
      lockedSkinMaxProgress = 0, lockedSkinProgress = 0;
  int Version() const override { return 1; }
  void OnReset() override { *this = StateRecord(); }
  STATE_FIELDS(buildingState, lockedSkinCurrencyType, lockedSkinMaxProgress, lockedSkinProgress)
};

struct HolderRecord final : ToolKit::StateBase {
  std::vector<int> products;  // by their places; -1 is an empty one
  int Version() const override { return 1; }
  void OnReset() override { products.clear(); }
  STATE_FIELDS(products)
};

std::string HolderKey(int building, ProductHolderID holder) {
  // Indexed by the value of the holder, so the order must follow ProductHolderID. The names are
  // part of the saved keys, as in "12Output" for building 12: renaming one would lose what players
  // have stored there.
  static constexpr const char* names[]{"Main", "Input", "Output", "Money"};
  return std::string(SaverKeys::IdlerProductHolderState) + std::to_string(building) +
         names[static_cast<int>(holder)];
}

}  // namespace

// A person counts as a guest for as long as this object lives: it enters him here and takes him
// out in the destructor.
Standing::Standing(Building& building, Person& person, const Vector2& place)
    : _building(building), _person(person), _place(place) {
  building._guests.push_back({&person, place});
}
// The old object loses its building, so that its destructor doesn't take out the guest who now
// belongs to the new one.
Standing::Standing(Standing&& other) noexcept
    : _building(std::exchange(other._building, {})), _person(other._person), _place(other._place) {}
Standing::~Standing() {
  // Empty after a move, or when the building has gone first.
  if (!_building) return;
  auto& guests = _building->_guests;
  auto guest = std::ranges::find_if(guests, [&](auto& guest) { return _person == *guest.person; });
  if (guest != guests.end()) guests.erase(guest);
}

static Shared::Saver::StateSaveLoader<StateRecord> SavedOf(int building) {
  return Shared::Saver::StateSaveLoader<StateRecord>(SaverKeys::IdlerBuildingsState +
                                                     std::to_string(building));
}

// Reads the save alone, so it also answers for a building that hasn't been set up. Nothing saved
// gives no value, which differs from a saved Hidden.
std::optional<BuildingState> SavedStateOf(int building) {
  auto saved = SavedOf(building);
  if (!saved.TryLoadState()) return std::nullopt;
  return static_cast<BuildingState>(saved.State.buildingState);
}

void Building::Setup(int number, const ShopData& data, Items& items,
                     const Engine::Shared<Engine::Material>& paint, SceneObject& sign) {
  id = number;
  type = data.dataContainer.buildingIDToType.Get(id);
  gives = data.dataContainer.buildingIDToGiveProduct.Get(id);
  if (type == BuildingType::Factory) {
    // A product without an entry is made from nothing.
    auto* needed = data.settings.requiredProduct.Find(gives);
    needs = needed ? *needed : ProductType::None;
  }
  site = data.plan.SiteOf(id);
  _price = data.dataContainer.PriceOf(id);
  _sign = sign;
  Furnish(paint);

  auto* capacities = data.settings.holders.Find(type);
  for (auto& [holder, slots] : places) {
    // Where the settings name no capacity, the number of slots is the limit.
    auto* most = capacities ? capacities->Find(holder) : nullptr;
    holders.try_emplace(holder, items, Object().transform, slots,
                        most ? *most : static_cast<int>(slots.size()),
                        holder == ProductHolderID::Money ? HolderKind::Pile : HolderKind::Shelf);
  }
  // Furnish has to come before this, as the goods are created at the building's position. The
  // state must be read before Refresh and ShowPrice, which show it.
  ReadHolders(items);
  ReadState();
  Refresh(false);
  if (type != BuildingType::None) ShowPrice();
}

/// It and its sign stand on their site, in the colour of their product.
void Building::Furnish(const Engine::Shared<Engine::Material>& paint) {
  auto& sign = *_sign;
  auto middle = Middle();
  Object().transform.SetLocalPosition({middle.x, 0, middle.y});
  sign.transform.SetLocalPosition({middle.x, 0, middle.y});
  if (paint)
    for (auto* object : {&Object(), &sign})
      for (auto* part : object->All<Engine::MeshRenderer>())
        if (part->GetMesh() && part->GetMesh()->SlotCount() > 1) part->SetSharedMaterial(paint, 1);
  if (auto* balloons = Object().Find("Look/Balloons"); balloons && middle.x > 0) {  // beside the passage
    auto place = balloons->transform.LocalPosition();
    balloons->transform.SetLocalPosition({-place.x, place.y, place.z});
  }
  // A post needs no other sign than its board.
  if (type == BuildingType::None)
    for (auto* name : {"Plate", "Board"})
      if (auto* part = sign.Find(name)) part->SetActive(false);
  // The ring lies where the player stands to pay.
  if (auto* ring = sign.Find("Ring")) {
    // The zone is given in the shop's coordinates, the ring in the sign's: a zone at (5, 2) and a
    // middle at (4, 3) put the ring at (1, -1).
    auto zone = FirstZone().middle;
    ring->transform.SetLocalPosition({zone.x - middle.x, 0, zone.y - middle.y});
  }
}

void Building::FillRing(float seconds) {
  if (auto* fill = _sign->Find("Ring/Fill"))
    Engine::ScaleTo(fill->transform, 1, seconds).SetEase(Engine::Ease::Linear);
}
void Building::EmptyRing() {
  auto* fill = _sign->Find("Ring/Fill");
  if (!fill) return;
  // A filling that still runs would pull against the emptying.
  Engine::KillTweens(fill->transform);
  Engine::ScaleTo(fill->transform, 0, 0.15f);
}

void Building::ReadState() {
  auto saved = SavedOf(id);
  saved.LoadState();
  auto& record = saved.State;
  // Keeps a damaged number within the range: -5 becomes 0 and 9 becomes 2.
  _state = static_cast<BuildingState>(std::clamp(record.buildingState, 0, 2));
  // The price at which it was first offered stays.
  if (_state != BuildingState::Hidden && record.lockedSkinMaxProgress > 0)
    _price = {record.lockedSkinMaxProgress,
              record.lockedSkinCurrencyType == static_cast<int>(CurrencyType::Dollar) ? CurrencyType::Dollar
                                                                                      : CurrencyType::Hammer};
  // Comes after the price has been settled, since that is its upper limit.
  _paid = std::clamp(record.lockedSkinProgress, 0, Price());
  // The player left while the last coins flew.
  if (_state == BuildingState::Locked && Price() > 0 && _paid >= Price() && type != BuildingType::None)
    _state = BuildingState::Unlocked;
  // Whatever was saved.
  if (type == BuildingType::TrashBin) _state = BuildingState::Unlocked;
}

void Building::ReadHolders(Items& items) {
  for (auto& [holderID, holder] : holders) {
    HolderRecord record;
    ToolKit::Deserialize(record, Saver(), HolderKey(id, holderID));
    for (std::size_t i = 0; i < record.products.size(); ++i) {
      auto product = static_cast<ProductType>(record.products[i]);
      // Skipping keeps the other goods in their places: of 3, -1, 5 the last still goes to place
      // 2.
      if (!items.HasLook(product)) continue;  // no good, or an empty place
      // Happens when the capacity is now lower than at the time of saving. The rest of the record
      // is dropped.
      if (holder.IsFull()) {
        LogError("you save more items than product holder can hold, buildingID: {}, holderID: {}", id,
                 NameOf(holderID));
        break;
      }
      auto& item = items.Create(product, Object().transform.Position());
      if (holderID == ProductHolderID::Money) {
        // A pile has no fixed places, so its items are added one after another.
        holder.Add(item, MoveType::Warp);
      } else {
        holder.Insert(item, static_cast<int>(i), MoveType::Warp);
      }
    }
  }
}

void Building::Write() const {
  // Nothing is loaded first, so a field that isn't set here would be saved with its default.
  auto saved = SavedOf(id);
  auto& record = saved.State;
  record.buildingState = static_cast<int>(_state);
  record.lockedSkinCurrencyType = static_cast<int>(Currency());
  record.lockedSkinMaxProgress = Price();
  // Includes coins that still fly, so leaving the game in mid-flight costs the player nothing.
  record.lockedSkinProgress = _paid;
  saved.WriteState();
}

void Building::WriteHolder(ProductHolderID holderID) const {
  auto& holder = holders.at(holderID);
  HolderRecord record;
  for (auto* item : holder.Slots()) record.products.push_back(item ? static_cast<int>(item->type) : -1);
  // Fills a shelf's record up to its capacity, so that the unseen goods come after the places: a
  // capacity of 4, slots holding 7 and nothing, and 2 unseen of product 7 give 7, -1, -1, -1, 7,
  // 7.
  if (holderID != ProductHolderID::Money)
    record.products.resize(std::max(record.products.size(), static_cast<std::size_t>(holder.MaxItems())), -1);
  record.products.insert(record.products.end(), static_cast<std::size_t>(holder.unseen),
                         static_cast<int>(gives));
  ToolKit::Serialize(record, Saver(), HolderKey(id, holderID));
}

/// A short bounce in and out.
static void Pop(SceneObject& object, bool isIn) {
  auto& transform = object.transform;
  // An earlier pop that was on its way out would otherwise switch the object off at its end.
  Engine::KillTweens(transform);
  object.SetActive(true);
  // In goes 0.8, 1.3, 1; out goes 1, 1.3, 0.8 and is then switched off.
  transform.SetLocalScale(isIn ? 0.8f : 1.f);
  auto pop = Engine::Sequence::New();
  pop.Append(Engine::ScaleTo(transform, 1.3f, isIn ? 0.15f : 0.2f).SetEase(Engine::Ease::InOutSine));
  pop.Append(
      Engine::ScaleTo(transform, isIn ? 1.f : 0.8f, isIn ? 0.2f : 0.15f).SetEase(Engine::Ease::InOutSine));
  if (!isIn) pop.Append([&object] { object.SetActive(false); });
  // Ties the sequence to the transform, by which the next pop kills it.
  pop.SetTarget(transform);
}

void Building::Refresh(bool isAnimated) {
  std::pair<SceneObject*, bool> skins[]{{&*unlocked, IsSolid()}, {&*_sign, _state == BuildingState::Locked}};
  for (auto [skin, isShown] : skins) {
    // A look that is right already is left alone, so repeated calls don't make it bounce.
    if (skin->IsActive() == isShown) continue;
    if (isAnimated) {
      Pop(*skin, isShown);
    } else {
      skin->SetActive(isShown);
    }
  }
  // A post has its price on its own board, so that board shows while the post is locked. Elsewhere
  // the price is on the sign, and the board waits for the unlocking.
  bool hasBoard = IsUnlocked() && type != BuildingType::CashRegister && type != BuildingType::TrashBin;
  if (hasBoard || (type == BuildingType::None && _state == BuildingState::Locked)) {
    board->Show();
  } else {
    board->Hide();
  }
}

void Building::Show() {
  // Once closed, it doesn't come back through here.
  if (_state != BuildingState::Hidden || _isClosed) return;
  _state = BuildingState::Locked;
  Refresh(true);
  Write();
  // Raised last, so that listeners find the new state in place and saved.
  Shown.Raise();
}

void Building::Unlock() {
  if (IsUnlocked()) return;
  _state = BuildingState::Unlocked;
  Refresh(true);
  Write();
  Unlocked.Raise();
}

void Building::Close() {
  // Saved as hidden, with what has been paid kept. No signal tells of it.
  _state = BuildingState::Hidden;
  _isClosed = true;
  Refresh(true);
  Write();
}

void Building::AddPaid(int amount) {
  // What flies is paid but not yet taken off the sign. For a price of 100, paying 60 and 40 leaves
  // the sign at 100; when the 60 land it shows 40, then 0, and the building unlocks. The same sums
  // must come to Landed, or the flying part never gets back to 0 and it stays locked.
  _paid += amount;
  _flying += amount;
  Write();
}
void Building::Landed(int amount) {
  _flying -= amount;
  ShowPrice();
  Engine::KillTweens(_sign->transform, true);
  Engine::PunchScale(_sign->transform, Vector3(0.12f), 0.15f, 2);
  if (_flying == 0 && _paid >= Price() && _state == BuildingState::Locked) Unlock();
}

Board& Building::PriceBoard() const {
  if (type == BuildingType::None) return *board;
  auto boards = _sign->All<Board>();
  // A sign without a board gives the missing one, so callers get a reference in either case.
  return boards.empty() ? None<Board>() : *boards[0];
}

void Building::ShowPrice() {
  auto& sign = PriceBoard();
  sign.SetIcon(Currency());
  sign.SetText(std::to_string(Price() - _paid + _flying));
}

void Building::ShowCooldown(float passed, float all) {
  auto& sign = PriceBoard();
  // Also catches a cooldown of 0, which would divide by zero below.
  if (passed >= all) {
    sign.SetIcon(OtherIconType::Reward);
    return sign.SetText(OmbKitWrapper::GetLocalizedString("hire"));
  }
  // Rounded up, so that the last 0.2 seconds still read 0:01.
  sign.SetCountdown(static_cast<int>(std::ceil(all - passed)), passed / all);
}

Area Building::Zone(ColliderID zone) const {
  auto* area = site.zones.Find(zone);
  return area ? Area(*area) : Area();
}

bool Building::IsUsedFrom(const Vector2& place) const {
  return IsUnlocked() && std::ranges::any_of(site.zones, [&](auto& zone) {
           return Area(zone.second).Meets(place, Ways::radius);
         });
}

Standing Building::Join(Person& customer) {
  // Without places for customers they share the middle of the first zone.
  if (site.customers.empty()) return {*this, customer, FirstZone().middle};
  auto count = [this](const Vector2& place) { return std::ranges::count(_guests, place, &Guest::place); };
  // Takes the place with the fewest guests, the first among equals: counts of 1, 0, 0 give the
  // second.
  return {*this, customer, *std::ranges::min_element(site.customers, {}, count)};
}
int Building::CustomersCount() const {
  // Others who have joined take up places too but aren't counted here.
  return static_cast<int>(std::ranges::count_if(
      _guests, [](auto& guest) { return guest.person->type == CharacterType::Customer; }));
}

static const NamedComponent<Building> building("Idle.Building");

}  // namespace Vadirivu::Idler
