#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/script.h"
#include "idle/shop.h"

// How scripts play the toy shop: with one thumb, as a player does.

namespace Vadirivu::Idler {

namespace {

using Engine::FindLive, Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure,
    Engine::Script::ToNumber, Engine::Script::Words;

Shop& Here() {
  auto& shop = FindLive<Shop>();
  if (&shop == &None<Shop>()) throw Failure("nobody is in the toy shop");
  return shop;
}

Task<> Walk(Vector2 to) {
  auto& input = Engine::Input::Get();
  auto size = Engine::Screen::Get().Size();
  auto thumb = Vector2(0.5f, 0.22f) * size;
  double latest = Engine::FrameLoop::Get().Now() + 40;
  co_await WaitUntil([] { return Here().freezes == 0; });
  input.Press(0, thumb);
  co_await NextFrame();
  for (;;) {
    auto& shop = Here();
    auto place = shop.player->Place();
    auto corners = shop.ways->Find(place, to);
    auto next =
        std::ranges::find_if(corners, [&](auto& corner) { return glm::distance(corner, place) > 0.15f; });
    bool isThere = next == corners.end();
    if (isThere || Engine::FrameLoop::Get().Now() > latest) break;
    input.Move(0, thumb + glm::normalize(*next - place) * size.x * 0.15f);
    co_await NextFrame();
  }
  input.Release(0);
  co_await NextFrame();
  if (glm::distance(Here().player->Place(), to) > 0.5f) throw Failure("he doesn't get there");
}
const Command walk("walk", "X Z: to a place in the toy shop",
                   [](Words words) { return Walk({ToNumber(words[0]), ToNumber(words[1])}); });

/// Into the zone of a building.
Task<> GoTo(int id, ColliderID zone) {
  auto area = Here().Find(id).Zone(zone);
  return Walk(area.IsEmpty() ? Here().Find(id).FirstZone().middle : area.middle);
}
const Command stand("stand", "BUILDING: to where one buys it, or takes and gives goods",
                    [](Words words) { return GoTo(static_cast<int>(ToNumber(words[0])), ColliderID::Main); });

/// At most so long, for as long as there is something to do.
Task<> Stay(std::function<bool()> isOver, float most) {
  double end = Engine::FrameLoop::Get().Now() + most;
  co_await WaitUntil([=] { return isOver() || Engine::FrameLoop::Get().Now() > end; });
}

/// Buys what he can, looks after the shelves and the register, and takes the money.
Task<> Keep(Words words) {
  using enum ProductHolderID;
  double end = Engine::FrameLoop::Get().Now() + ToNumber(words[0]);
  while (Engine::FrameLoop::Get().Now() < end) {
    auto& shop = Here();
    auto& stack = *shop.player->stack;
    Building* next = nullptr;
    for (auto& building : shop.buildings)
      if (building->type != BuildingType::None && building->State() == BuildingState::Locked)
        next = &*building;
    auto& counter = shop.Find(BuildingType::CashRegister, ProductType::Money);
    if (next && Purse::Get(PurseOf(next->Currency())) >= next->Price() - next->Paid()) {
      co_await Walk(next->FirstZone().middle);
      co_await Stay([=] { return next->IsUnlocked(); }, 20);
      continue;
    }
    if (!counter.IsUnlocked())  // the first dollars lie about
      for (auto& place : shop.Points("TutorialMoneyPointsPointsRoot1")) co_await Walk(place);
    if (counter.IsUnlocked() && counter.HolderOf(Money).Count() > 8) {
      co_await GoTo(counter.id, ColliderID::Money);
      co_await Stay([&] { return counter.HolderOf(Money).IsEmpty(); }, 5);
    }
    // The emptiest shelf that something can be brought to.
    Building* shelf = nullptr;
    for (auto& building : shop.buildings)
      if (building->type == BuildingType::Shelf && building->IsUnlocked() &&
          (!shelf || building->HolderOf(Main).Count() < shelf->HolderOf(Main).Count()))
        shelf = &*building;
    if (shelf && shelf->HolderOf(Main).Count() < 6) {
      bool isToy = shelf->gives == ProductType::Duck || shelf->gives == ProductType::Crab ||
                   shelf->gives == ProductType::Turtle || shelf->gives == ProductType::Octopus;
      auto& maker = shop.Find(isToy ? BuildingType::Factory : BuildingType::Spawner, shelf->gives);
      if (isToy && maker.HolderOf(Output).Count() < 3) {
        auto& spawner = shop.Find(BuildingType::Spawner, maker.needs);
        co_await GoTo(spawner.id, ColliderID::Main);
        co_await Stay([&] { return stack.Count() >= 6; }, 6);
        co_await GoTo(maker.id, ColliderID::Input);
        co_await Stay([&] { return stack.IsEmpty() || maker.HolderOf(Input).IsFull(); }, 4);
      }
      co_await GoTo(maker.id, isToy ? ColliderID::Output : ColliderID::Main);
      co_await Stay([&] { return stack.Count() >= 6; }, 6);
      co_await GoTo(shelf->id, ColliderID::Main);
      co_await Stay([&] { return stack.IsEmpty() || shelf->HolderOf(Main).IsFull(); }, 4);
      if (!stack.IsEmpty() && shelf->HolderOf(Main).IsFull()) {
        co_await GoTo(shop.Find(BuildingType::TrashBin, ProductType::None).id, ColliderID::Main);
        co_await Stay([&] { return stack.IsEmpty(); }, 4);
      }
    }
    if (counter.IsUnlocked()) {
      co_await GoTo(counter.id, ColliderID::Main);
      co_await Stay([] { return false; }, 8);
    }
    co_await NextFrame();
  }
}
const Command keep("keep", "SECONDS: keeps the toy shop, as somebody ordinary does", Keep);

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
