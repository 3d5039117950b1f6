/*
 * Turns coins into buildings while the player stands in a ring, and opens up what follows. Payment
 * starts one task for each locked building he stands at; it takes the coins off the purse in
 * portions, and each portion flies on its own and reports to the building when it lands.
 * ContentUnlocker listens to the buildings' Unlocked event, shows the next ones, and celebrates
 * when nothing is left to buy.
 */
#include "engine/core/at_end.h"
#include "idle/shop.h"

// Buying with hammers and dollars, and what is offered next.

namespace Vadirivu::Idler {

/// How much flies at once: it depends on what is still to be paid.
static int RemoveMaxAllowedValue(int rest) {
  // Large sums go in big portions and the last coins one by one: 12 is paid as 4, 2, 2, 1, 1, 1,
  // 1.
  int chunk = rest < 5    ? 1
              : rest < 10 ? 2
              : rest < 20 ? 4
              : rest < 30 ? 6
              : rest < 50 ? 7
              : rest < 70 ? 8
                          : 9;
  return std::min(chunk, rest);
}

class Payment final : public Controller {
  void OnInit() override { RunTick(); }

  void OnTick(float) override {
    auto place = Shop().player->Place();
    for (auto& building : Shop().buildings) {
      bool pays = building->type != BuildingType::None && building->State() == BuildingState::Locked &&
                  building->FirstZone().Meets(place, Ways::radius);
      // Acts only when he enters or leaves a ring, or the building stops being locked; otherwise a
      // new payment would start in every tick.
      if (pays == _running.Has(building->id)) continue;
      if (pays) {
        Pay(*building, _running.Start(building->id)).Forget();
      } else {
        _running.End(building->id);
      }
    }
  }

  /// A coin leaves the purse and lowers the price at the moment it takes off, so nothing is lost or paid
  /// twice when the player leaves.
  Task<> Pay(Building& building, CancellationToken token) {
    // Time to walk across a ring without paying: if he leaves before it is over, the wait is
    // cancelled and the ring empties.
    constexpr float wait = 0.5f;
    building.FillRing(wait);
    token.OnCancel([building = Ref(building)] { building->EmptyRing(); });
    co_await Delay(wait, token);
    auto currency = PurseOf(building.Currency());
    Pace pace;
    // Limited by the purse and fixed at the start: a price of 30 with 10 paid and 15 in the purse
    // gives 15. What he earns meanwhile isn't part of this run.
    for (int rest = std::clamp(building.Price() - building.Paid(), 0, Purse::Get(currency)); rest > 0;) {
      int chunk = RemoveMaxAllowedValue(rest);
      // Can still fail, as he may stand in two rings that draw on the same purse.
      if (!Purse::Pay(currency, chunk)) break;
      rest -= chunk;
      building.AddPaid(chunk);
      Shop().SaveSoon();
      // Flies with the controller's token, not that of the ring: coins already paid must land even
      // if he steps away, since Landed is called only then.
      Send(building, chunk, Token()).Forget();
      co_await pace.Wait(0.1f, token);
    }
  }

  Task<> Send(Building& building, int amount, CancellationToken token) {
    bool isHammer = building.Currency() == CurrencyType::Hammer;
    auto& coin = Shop().items->Create(isHammer ? ProductType::Hammer : ProductType::Money,
                                      Shop().player->hold->Position());
    co_await Shop().items->FlyAway(coin, building.Sign(), MoveType::MoneyPlayerBuilding, std::move(token));
    Haptics::Play(HapticType::MediumImpact);
    Sound::PlaySound(isHammer ? SoundType::IdlerThrowHammers : SoundType::IdlerThrowDollars);
    building.Landed(amount);
  }

  Subscriptions<int> _running{Token()};
};
static const NamedComponent<Payment> payment("Idle.Payment");

/// Each building that is bought makes the next ones available.
class ContentUnlocker final : public Controller {
  void OnInit() override {
    auto& data = Shop().Numbers().dataContainer;
    Shop().Find(data.startBuildingID).Show();
    for (auto& building : Shop().buildings)
      building->Unlocked.Subscribe(Token(), [this, building] {
        bool isSpawner = building->type == BuildingType::Spawner;
        Sound::PlaySound(isSpawner ? SoundType::IdlerUnlockRubberSpawner : SoundType::IdlerUnlockBuilding);
        Haptics::Play(HapticType::Success);
        Shop().info->SetCustomersPassedFromCashRegisterPerBuilding(building->id);
        ShowNext(building->id);
        Shop().SaveSoon();
        // Posts are never bought.
        bool isWhole = std::ranges::all_of(Shop().buildings, [](auto& other) {
          return other->type == BuildingType::None || other->IsUnlocked();
        });
        if (isWhole) Celebrate(*building, Token()).Forget();
      });
    // If the player left while the last coins flew, he gets the building now.
    for (auto& building : Shop().buildings) {
      if (!building->IsUnlocked()) continue;
      // Unlocked here but still locked in the save: the handler above didn't run for this
      // purchase, so its records are made up for, without sound or celebration.
      if (SavedStateOf(building->id) == BuildingState::Locked) {
        building->Write();
        Shop().info->SetCustomersPassedFromCashRegisterPerBuilding(building->id);
      }
      ShowNext(building->id);
    }
  }
  Task<> Celebrate(Building& last, CancellationToken token) {
    Shop().Completed.Raise(last);
    co_await Delay(1, token);  // the camera is there
    Sound::PlaySound(SoundType::Congrats);
    Haptics::Play(HapticType::Success);
    Shop().screen->confetti->Play();
    auto& cheer = *Shop().screen->cheer;
    cheer.ShowImmediatelySafe();
    // Hides the cheer also when the task is cancelled during the wait. The screen may be gone by
    // then, hence the check.
    Engine::AtEnd hide([screen = Shop().screen] {
      if (screen) screen->cheer->HideImmediatelySafe();
    });
    cheer.ShowInSpawnPoint();
    co_await Delay(4, token);
  }
  void ShowNext(int building) {
    for (auto& content : Shop().Numbers().dataContainer.contentUnlockQueue)
      if (content.onBuildingUnlocked == building)
        for (int next : content.buildingsToShow) Shop().Find(next).Show();
  }
};
static const NamedComponent<ContentUnlocker> contentUnlocker("Idle.ContentUnlocker");

}  // namespace Vadirivu::Idler
