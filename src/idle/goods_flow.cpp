/*
 * Runs the shop's traffic of goods as endless tasks that wait on the state of holders. Spawners
 * and Factories start their loops in OnInit, for each building of their kind, while Boards redraws
 * when a holder raises Changed. Exchange works by tick: it starts a task when the player enters a
 * zone of a building and ends it when he leaves. Convert and Press share isWorking; otherwise the
 * tasks meet in the holders, so one that has waited must look again whether its item is still
 * there.
 */
#include "idle/shop.h"

// Machines make goods, and the player carries them about.

namespace Vadirivu::Idler {

/// Fills its tray from behind, so that the oldest is taken first.
class Spawners final : public Controller {
  void OnInit() override {
    for (auto& building : Shop().buildings)
      if (building->type == BuildingType::Spawner) Spawn(*building, Token()).Forget();
  }
  Task<> Spawn(Building& building, CancellationToken token) {
    co_await WaitUntil([&] { return building.IsUnlocked(); }, token);
    building.isWorking = true;
    auto& tray = building.HolderOf(ProductHolderID::Main);
    for (;;) {
      co_await Delay(Shop().Numbers().settings.respawnDelay, token);
      // Room is awaited before the item is made, since Insert refuses a full tray and no holder
      // would then have the item.
      if (tray.IsFull()) co_await WaitUntil([&] { return !tray.IsFull(); }, token);
      auto& item = Shop().items->Create(building.gives, building.Object().transform.Position());
      // Slot 0 pushes the others up, and Find looks from the top: after three rounds with nothing
      // taken, the slots hold the third, second and first item.
      tray.Insert(item, 0, MoveType::ProductSpawn);
    }
  }
};
static const NamedComponent<Spawners> spawners("Idle.Spawners");

/// Makes toys of bands. The press goes down for as long as there is work.
class Factories final : public Controller {
  void OnInit() override {
    for (auto& building : Shop().buildings)
      if (building->type == BuildingType::Factory) {
        Convert(*building, Token()).Forget();
        if (building->press) Press(*building, Token()).Forget();
      }
  }

  Task<> Convert(Building& building, CancellationToken token) {
    auto& settings = Shop().Numbers().settings;
    auto &input = building.HolderOf(ProductHolderID::Input),
         &output = building.HolderOf(ProductHolderID::Output);
    auto& items = *Shop().items;
    for (;;) {
      co_await Delay(settings.delayBetweenIterations, token);
      // The flag falls only when a round cannot begin, and Press reads it to know when to rest.
      if (input.IsEmpty() || output.IsFull()) {
        building.isWorking = false;
        co_await WaitUntil([&] { return !input.IsEmpty() && !output.IsFull(); }, token);
      }
      building.isWorking = true;
      co_await WaitUntil([&] { return input.Find({building.needs}, true) != nullptr; }, token);
      // Takes reserved bands too; a transport that waits for one sees through Has that it is gone.
      auto& band = *input.Find({building.needs}, true);
      // This frees the slot at once, but a band still on its way flies on to the input. The wait
      // below lets it land before Fly sends it into the machine.
      input.Remove(band);
      co_await WaitUntil([&] { return !band.IsFlying(); }, token);
      co_await Delay(0.3f, token);
      auto& point = building.usagePoint ? *building.usagePoint : building.Object().transform;
      items.Fly(band, point, Vector3(0), MoveType::ProductIntoFactory);
      co_await WaitUntil([&] { return !band.IsFlying(); }, token);
      co_await Delay(settings.productCreateDuration, token);
      items.Return(band);
      auto& toy = items.Create(building.gives, point.Position());
      output.Add(toy, MoveType::ProductOutOfFactory);
      co_await WaitUntil([&] { return !toy.IsFlying(); }, token);
    }
  }

  Task<> Press(Building& building, CancellationToken token) {
    auto& press = *building.press;
    // Read before the first stroke. Both moves aim at heights worked out from it, so the press
    // does not drift over many rounds.
    float rest = press.LocalPosition().y;
    for (;;) {
      // Looked at once a stroke, so a press that went down comes up again even if work has
      // stopped. A stroke takes 0.15 + 0.3 + 0.4 + 0.1 = 0.95 seconds.
      co_await WaitUntil([&] { return building.isWorking; }, token);
      co_await Engine::LocalMoveTo(press, Engine::Axis::Y, rest - 0.25f, 0.15f)
          .SetEase(Engine::Ease::InOutSine)
          .WaitForEnd(token);
      co_await Delay(0.3f, token);
      co_await Engine::LocalMoveTo(press, Engine::Axis::Y, rest, 0.4f)
          .SetEase(Engine::Ease::Linear)
          .WaitForEnd(token);
      co_await Delay(0.1f, token);
    }
  }
};
static const NamedComponent<Factories> factories("Idle.Factories");

/// How full its shelf is, over each building.
class Boards final : public Controller {
  void OnInit() override {
    for (auto& building : Shop().buildings) {
      if (building->holders.empty() || building->type == BuildingType::CashRegister) continue;
      auto shown = building->holders.contains(ProductHolderID::Output) ? ProductHolderID::Output
                                                                       : ProductHolderID::Main;
      auto& holder = building->HolderOf(shown);
      // Changed tells only of later changes, hence the direct call at the end. SetMaxItems raises
      // it too, so a new limit is shown as well.
      auto sync = [board = building->board, &holder] {
        board->SetProgress(holder.Count(), holder.MaxItems());
      };
      building->board->SetIcon(building->gives);
      holder.Changed.Subscribe(Token(), sync);
      sync();
    }
  }
};
static const NamedComponent<Boards> boards("Idle.Boards");

/// While the player stands at a building, goods go to and fro.
class Exchange final : public Controller {
  void OnInit() override { RunTick(); }

  void OnTick(float) override {
    auto place = Shop().player->Place();
    for (auto& building : Shop().buildings) {
      for (auto& [zone, area] : building->site.zones) {
        std::pair key(building->id, zone);
        bool isThere = building->IsUnlocked() && Area(area).Meets(place, Ways::radius);
        // Acts only on a change: the first tick inside starts the task, later ones find both sides
        // true and go on, and the first tick outside ends it.
        if (isThere == _running.Has(key)) continue;
        isThere ? Start(*building, zone, _running.Start(key)) : _running.End(key);
      }
      building->board->SetBig(building->IsUsedFrom(place));
    }
  }

  void Start(Building& building, ColliderID zone, const CancellationToken& token) {
    auto& stack = *Shop().player->stack;
    auto carry = [&](Holder& from, Holder& to, ProductType type, MoveType move, SoundType sound) {
      Transport way{from, to, {type}, move, Shop().Numbers().settings.GetAndGiveProducts};
      // The transport outlives this call, so the callback holds sound by value; a reference would
      // dangle once Start returns.
      way.onTransported = [sound](auto&) { Feel(sound); };
      RunTransport(*Shop().items, std::move(way), token).Forget();
    };
    // Named from the building's side: get takes from the player's stack, and give below fills it.
    auto get = [&](ProductHolderID holder, ProductType type) {
      carry(stack, building.HolderOf(holder), type, MoveType::ProductCharacterBuilding,
            SoundType::IdlerPlaceItem);
    };
    auto give = [&](ProductHolderID holder) {
      carry(building.HolderOf(holder), stack, building.gives, MoveType::ProductBuildingCharacter,
            SoundType::IdlerStackingItem);
    };
    switch (building.type) {
      case BuildingType::Shelf:
        return get(ProductHolderID::Main, building.gives);
      case BuildingType::Spawner:
        return give(ProductHolderID::Main);
      case BuildingType::Factory:
        return zone == ColliderID::Input ? get(ProductHolderID::Input, building.needs)
                                         : give(ProductHolderID::Output);
      case BuildingType::TrashBin:
        ThrowAway(building, token).Forget();
        return;
      case BuildingType::CashRegister:
        if (zone == ColliderID::Money) CollectMoney(building, token).Forget();
        return;
      case BuildingType::None:
        return;
    }
  }

  static void Feel(SoundType sound, HapticType knock = HapticType::MediumImpact) {
    Haptics::Play(knock);
    Sound::PlaySound(sound);
  }

  Task<> ThrowAway(Building& bin, CancellationToken token) {
    co_await Delay(Shop().Numbers().settings.DestroyProducts, token);
    auto& stack = *Shop().player->stack;
    for (;;) {
      if (stack.IsEmpty()) co_await WaitUntil([&] { return !stack.IsEmpty(); }, token);
      auto& item = *stack.Find({}, true);
      stack.Remove(item);
      // Flies on the controller's Token(), not the zone's: the item has left the stack, and its
      // flight must still end in Return when the player walks off.
      Shop()
          .items->FlyAway(item, bin.Object().transform, MoveType::ProductCharacterTrashBin, Token())
          .Forget();
      Feel(SoundType::IdlerThrowItemIntoTrashBin);
      co_await Delay(Shop().Numbers().settings.delayBetweenDistractions, token);
    }
  }

  /// The dollars are his when a note takes off; the counter shows them when it lands.
  Task<> CollectMoney(Building& building, CancellationToken token) {
    auto& pile = building.HolderOf(ProductHolderID::Money);
    for (;;) {
      if (pile.IsEmpty()) co_await WaitUntil([&] { return !pile.IsEmpty(); }, token);
      auto& note = *pile.All().back();
      if (note.IsFlying()) co_await WaitUntil([&] { return !note.IsFlying(); }, token);
      if (!pile.Has(note)) continue;
      // Notes that are not drawn go first. With 110 drawn and 2 unseen, two new notes fly off
      // while the pile looks the same, and the third to go is a drawn one.
      if (pile.unseen > 0) {
        --pile.unseen;
        Fly(Shop().items->Create(ProductType::Money, note.object.transform.Position()), Token()).Forget();
        // The count was changed directly, without the holder's Tell, so listeners have to be told
        // here.
        pile.Changed.Raise();
      } else {
        pile.Remove(note);
        Fly(note, Token()).Forget();
      }
      building.WriteHolder(ProductHolderID::Money);
      co_await Delay(Shop().Numbers().settings.GiveMoney, token);
    }
  }
  Task<> Fly(Item& note, CancellationToken token) {
    int dollars = Shop().Numbers().dataContainer.dollarsPerMoneyItem;
    Purse::Book(Currency::Dollars, dollars);
    Shop().SaveSoon();
    // Must be a named local: it lives until the task ends, after the flight, while a temporary
    // would be gone at once.
    Purse::Flying flying(Currency::Dollars, dollars);
    co_await Shop().items->FlyAway(note, *Shop().player->hold, MoveType::MoneyCashRegisterPlayer,
                                   std::move(token));
    Feel(SoundType::IdlerDollarsCollect, HapticType::LightImpact);
  }

  Subscriptions<std::pair<int, ColliderID>> _running{Token()};
};
static const NamedComponent<Exchange> exchange("Idle.Exchange");

}  // namespace Vadirivu::Idler
