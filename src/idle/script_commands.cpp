/*
 * Lets scripts play the shop through simulated touches and ask for facts about it. Everything he
 * does comes down to Walk, which steers the joystick along the found way, and Stay, which waits in
 * a zone until the goods or money have moved. Fetch, Bring and Supply are built from these two,
 * and DoNext picks one errand from the state of the buildings, the line and the purse. The keep
 * command repeats DoNext until its time is up. Commands fail outside the shop, while the facts
 * still give an answer.
 */
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"
#include "idle/shop.h"

// How scripts play the toy shop: with one thumb, as a player does.

namespace Vadirivu::Idler {

namespace {

using Engine::FindLive, Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure,
    Engine::Script::ToNumber, Engine::Script::Words;

// Looked up anew wherever it is needed, because a visit can end between two frames. Without a shop
// the command fails here instead of working on the placeholder that FindLive returns.
Shop& Here() {
  auto& shop = FindLive<Shop>();
  if (&shop == &None<Shop>()) throw Failure("nobody is in the toy shop");
  return shop;
}

Task<> Walk(Vector2 to) {
  auto& input = Engine::Input::Get();
  auto size = Engine::Screen::Get().Size();
  auto thumb = Vector2(0.5f, 0.22f) * size;
  // The limit of 40 seconds is set before the wait for freezes, so time spent frozen counts, too.
  double latest = Engine::FrameLoop::Get().Now() + 40;
  co_await WaitUntil([] { return Here().freezes == 0; });
  input.Press(0, thumb);
  co_await NextFrame();
  for (;;) {
    auto& shop = Here();
    auto place = shop.player->Place();
    // The way is searched again in each frame, so he also follows ways that were laid anew while
    // he walks. Corners within 0.15 of him count as reached; when none is further off, he is
    // there.
    auto corners = shop.ways->Find(place, to);
    auto next =
        std::ranges::find_if(corners, [&](auto& corner) { return glm::distance(corner, place) > 0.15f; });
    bool isThere = next == corners.end();
    if (isThere || Engine::FrameLoop::Get().Now() > latest) break;
    if (!shop.screen->joystick->IsHeld()) {  // a film has taken the finger away
      input.Release(0);
      co_await NextFrame();
      input.Press(0, thumb);
      co_await NextFrame();
      continue;
    }
    // Only the direction comes from the corner. The finger always rests 15% of the screen's width
    // from where it was pressed: 150 pixels on a screen 1000 wide.
    input.Move(0, thumb + glm::normalize(*next - place) * size.x * 0.15f);
    co_await NextFrame();
  }
  input.Release(0);
  co_await NextFrame();
  // The loop also ends at the time limit or where the way stops short, so the distance decides
  // whether the walk succeeded.
  if (glm::distance(Here().player->Place(), to) > 0.5f) throw Failure("he doesn't get there");
}
const Command walk("walk", "X Z: to a place in the toy shop",
                   [](Words words) { return Walk({ToNumber(words[0]), ToNumber(words[1])}); });

/// Into the zone of a building.
Task<> GoTo(int id, ColliderID zone) {
  auto area = Here().Find(id).Zone(zone);
  // A building without this zone is approached at its first one.
  return Walk(area.IsEmpty() ? Here().Find(id).FirstZone().middle : area.middle);
}
const Command stand("stand", "BUILDING: to where one buys it, or takes and gives goods",
                    [](Words words) { return GoTo(static_cast<int>(ToNumber(words[0])), ColliderID::Main); });

/// Stays there as long as there is something to do, up to this many seconds.
Task<> Stay(std::function<bool()> isOver, float most) {
  double end = Engine::FrameLoop::Get().Now() + most;
  // Running out of time is no failure: the caller goes on with whatever has been done by then.
  co_await WaitUntil([=] { return isOver() || Engine::FrameLoop::Get().Now() > end; });
}

using ProductHolderID::Main, ProductHolderID::Input, ProductHolderID::Output, ProductHolderID::Money;

Task<> Fetch(Building& from, ProductHolderID holder, ColliderID zone, int count) {
  auto& stack = *Here().player->stack;
  auto& tray = from.HolderOf(holder);
  // Counts what he already carries: with 4 on the stack and 3 to fetch, he waits for 7.
  int enough = stack.Count() + count;
  co_await GoTo(from.id, zone);
  co_await Stay(
      [&, enough] {
        // An empty tray ends the wait only when the building isn't working, since otherwise more
        // may still come.
        return stack.IsFull() || stack.Count() >= enough || (tray.IsEmpty() && !from.isWorking);
      },
      5);
}

int CountOf(ProductType type) {
  return static_cast<int>(std::ranges::count(Here().player->stack->All(), type, &Item::type));
}

Task<> Bring(Building& to, ProductHolderID holder, ColliderID zone, ProductType type) {
  co_await GoTo(to.id, zone);
  co_await Stay([&, type] { return CountOf(type) == 0 || to.HolderOf(holder).IsFull(); }, 4);
}

/// Fills a shelf, with toys by way of their factory.
Task<> Supply(Building& shelf) {
  auto& shop = Here();
  auto type = shelf.gives;
  auto factory = std::ranges::find_if(shop.buildings, [=](auto& building) {
    return building->type == BuildingType::Factory && building->gives == type;
  });
  // What he already carries for this shelf needs no fetching: room for 10 and 4 on the stack leave
  // 6.
  int room = shelf.HolderOf(Main).Room() - CountOf(type);
  if (room > 0 && factory == shop.buildings.end()) {
    co_await Fetch(shop.Find(BuildingType::Spawner, type), Main, ColliderID::Main, room);
  } else if (room > 0) {
    auto& maker = **factory;
    auto bands = maker.needs;
    // Limited by the room in the factory as well as on his stack. Fewer than 3 aren't worth the
    // way to the spawner, but those he already carries are still delivered below.
    int missing = std::min(maker.HolderOf(Input).Room() - CountOf(bands), shop.player->stack->Room());
    if (missing >= 3)
      co_await Fetch(shop.Find(BuildingType::Spawner, bands), Main, ColliderID::Main, missing);
    if (CountOf(bands) > 0) co_await Bring(maker, Input, ColliderID::Input, bands);
    auto& ready = maker.HolderOf(Output);
    // At least 1, because a working factory may have nothing ready yet; with a count of 0 Fetch
    // would have enough at once and leave empty-handed.
    if (!ready.IsEmpty() || maker.isWorking)
      co_await Fetch(maker, Output, ColliderID::Output, std::max(1, ready.Count()));
  }
  if (CountOf(type) > 0) co_await Bring(shelf, Main, ColliderID::Main, type);
}

/// The goods that are needed most, first of all where a customer waits for them.
float UrgencyOf(Building& shelf) {
  // The empty part of the shelf gives 0 to 1. When more customers wait than there are goods, 2 and
  // a tenth for each are added, which puts such a shelf before all others: 2 of 10 goods and 3
  // waiting give 0.8 + 2 + 0.3 = 3.1.
  auto& tray = shelf.HolderOf(Main);
  float missing = 1 - static_cast<float>(tray.Count()) / static_cast<float>(tray.MaxItems());
  int waiting = shelf.CustomersCount();
  return waiting > tray.Count() ? missing + 2 + 0.1f * static_cast<float>(waiting) : missing;
}

/// Again and again does whatever is most urgent.
Task<> DoNext() {
  auto& shop = Here();
  auto& stack = *shop.player->stack;
  auto& counter = shop.Find(BuildingType::CashRegister, ProductType::Money);
  auto& notes = counter.HolderOf(Money);
  // The smallest sum of dollars still missing for a locked building. It stays at the maximum when
  // there is none, so that the notes are then fetched for their number alone.
  int wanted = std::numeric_limits<int>::max();  // dollars, for the next thing
  for (auto& building : shop.buildings) {
    if (building->type == BuildingType::None || building->State() != BuildingState::Locked) continue;
    // What was paid in earlier counts: a price of 100 with 30 paid and 50 in the purse leaves 20
    // missing. The first building with nothing missing is bought, so the order of the list
    // decides.
    int missing = building->Price() - building->Paid() - Purse::Get(PurseOf(building->Currency()));
    if (missing > 0) {
      if (building->Currency() == CurrencyType::Dollar) wanted = std::min(wanted, missing);
      continue;
    }
    auto site = building;
    co_await Walk(site->FirstZone().middle);
    co_await Stay([=] { return site->IsUnlocked(); }, 20);
    co_return;
  }
  if (!counter.IsUnlocked()) {  // the first dollars lie about
    for (auto& place : shop.Points("TutorialMoneyPointsPointsRoot1")) co_await Walk(place);
    co_return;
  }

  Building* shelf = nullptr;
  for (auto& building : shop.buildings)
    if (building->type == BuildingType::Shelf && building->IsUnlocked() &&
        (!shelf || UrgencyOf(*building) > UrgencyOf(*shelf)))
      shelf = &*building;
  float urgency = shelf ? UrgencyOf(*shelf) : 0;
  // CashRegister gives a customer an icon without text when he joins the line, and a box when he
  // is served. Between the two he counts here.
  auto inLine = [&] {
    return std::ranges::count_if(shop.people, [](auto& person) {
      return person->type == CharacterType::Customer && !person->box && person->board->IsIconOnly();
    });
  };
  bool hasCashier =
      std::ranges::any_of(shop.people, [](auto& person) { return person->type == CharacterType::Cashier; });
  // Without a cashier he serves once 2 stand in line, or 4 while customers lack goods at a shelf
  // (urgency above 2). A single one is enough when the shelves are at least about half full.
  if (!hasCashier && (inLine() >= (urgency > 2 ? 4 : 2) || (inLine() > 0 && urgency < 0.5f))) {
    // At most 6 customers in one go, so that the shelves aren't forgotten behind a line that keeps
    // growing.
    int end = shop.info->CustomersPassedFromCashRegister() + 6;
    co_await GoTo(counter.id, ColliderID::Main);
    co_await Stay([&, end] { return inLine() == 0 || shop.info->CustomersPassedFromCashRegister() >= end; },
                  40);
    co_await GoTo(counter.id, ColliderID::Money);
    co_await Stay([&] { return notes.IsEmpty(); }, 3);
  } else if (notes.Count() * shop.Numbers().dataContainer.dollarsPerMoneyItem >= wanted ||
             notes.Count() > 60) {
    co_await GoTo(counter.id, ColliderID::Money);
    co_await Stay([&] { return notes.IsEmpty(); }, 10);
  } else if (urgency > 0.25f) {
    co_await Supply(*shelf);
    // Goods that found no room would block the next errand, so a stack with fewer than 3 free
    // places is emptied into the bin.
    if (stack.Room() >= 3) co_return;
    co_await GoTo(shop.Find(BuildingType::TrashBin, ProductType::None).id, ColliderID::Main);
    co_await Stay([&] { return stack.IsEmpty(); }, 4);
  }
}

Task<> Keep(Words words) {
  // The time is checked between errands, so the last one may run past the end.
  for (double end = Engine::FrameLoop::Get().Now() + ToNumber(words[0]);
       Engine::FrameLoop::Get().Now() < end;) {
    co_await DoNext();
    co_await Delay(0.4f, {});  // he thinks
  }
}
const Command keep("keep", "SECONDS: keeps the toy shop, as somebody ordinary does", Keep);

// Answers "none" outside the shop, where Here would throw.
std::string Count(auto count) {
  auto& shop = FindLive<Shop>();
  return &shop == &None<Shop>() ? "none" : std::to_string(count(shop));
}
const Fact bought("bought", [] {
  return Count([](Shop& shop) {
    return std::ranges::count_if(shop.buildings, [](auto& building) { return building->IsUnlocked(); }) - 1;
  });
});
const Fact crowd("customers", [] {
  return Count([](Shop& shop) {
    return std::ranges::count(shop.people, CharacterType::Customer,
                              [](auto& person) { return person->type; });
  });
});
const Fact served("served", [] {
  return Count([](Shop& shop) { return shop.info->CustomersPassedFromCashRegister(); });
});
const Fact dollars("dollars", [] { return std::to_string(Purse::Get(Currency::Dollars)); });

}  // namespace

}  // namespace Vadirivu::Idler
