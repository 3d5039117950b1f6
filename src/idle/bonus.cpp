/*
 * Runs a bonus that appears in the shop, offers itself for a film and then helps the player for a
 * time or pays him. One endless task does it: wait for the condition, pick a place, wait until a
 * film is ready and the bonus is useful, lie there, help, rest, and begin again. The token from
 * OnInit goes down through the waits, so cancelling it ends the round wherever it stands. One
 * clone of the thing serves all appearances.
 */
#include "engine/core/at_end.h"
#include "idle/shop.h"
#include "idle/timer.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "toolkit/containers.h"

namespace Vadirivu::Idler {

NAMED_ENUM(BonusKind, Bag, Roller, MoneyCase)

/// Lies about for a while, here and there. A player who stops there can have its bonus for a film.
class BonusItem final : public Controller {
  void OnInit() override {
    _points = Shop().Points(points);
    _thing = thing.Clone(Shop().Object());
    _thing->SetActive(false);
    Play(Token()).Forget();
  }

  bool CanAppear() const {
    // The money case waits for the ninth customer, the other kinds for the factory that makes
    // yellow rubber.
    if (kind == BonusKind::MoneyCase) return Shop().info->CustomersPassedFromCashRegister() > 8;
    auto toy = Shop().Numbers().settings.ToyOf(ProductType::YellowRubber);
    return Shop().Find(BuildingType::Factory, toy).IsUnlocked();
  }

  Task<> Play(CancellationToken token) {
    RandomList<Vector2> places;
    places.AddRange(_points);
    if (CanAppear()) {
      co_await Delay(startSpawnDelay, token);
    } else {
      co_await WaitUntil([this] { return CanAppear(); }, token);
      co_await Delay(delayAfterCondition, token);
      // If the player had to earn the first appearance, it comes at the first point: the other
      // places count as used already. If the condition held from the start, the first place is
      // random.
      places.MarkAsUsedBy([this](const Vector2& place) { return place != _points[0]; });
    }
    for (;;) {
      auto place = places.GetRandomNotUsed();
      // What can't be taken, or buys nothing, would only hold him up.
      co_await WaitUntil([this] { return OmbKitWrapper::GetRewardAvailable(rewarded) && IsUseful(); }, token);
      // Remembered before it lies down, so that a reward that changes in the meantime is noticed
      // below and the thing comes back without waiting out the cooldown.
      int reward = MoneyReward();
      bool isTaken = co_await Lie(place, token);
      if (isTaken) co_await Help(token);
      if (isTaken) {
        // Help has run to its end by now, so the cooldown starts after the bonus: with 60 seconds
        // of bonus and 30 of cooldown it rests for 90 after the film.
        co_await Delay(respawnCooldown, token);
      } else {
        double until = Engine::FrameLoop::Get().Now() + respawnCooldown;
        co_await WaitUntil([&] { return reward != MoneyReward() || Engine::FrameLoop::Get().Now() >= until; },
                           token);
      }
    }
  }

  /// True when the player has seen the film.
  Task<bool> Lie(Vector2 place, CancellationToken token) {
    auto& transform = _thing->transform;
    Engine::KillTweens(transform);  // it may still be going from its last place
    transform.SetLocalPosition({place.x, 0, place.y});
    transform.SetLocalScale(0);
    // Starting at -24 and turning to 24 makes the yoyo swing evenly about 0.
    transform.SetLocalEuler({0, -24, 0});
    _thing->SetActive(true);
    // It floats up and down and turns to and fro, so that it is noticed.
    Engine::LocalMoveTo(transform, Engine::Axis::Y, 0.22f, 0.9f)
        .SetEase(Engine::Ease::InOutSine)
        .SetLoops(-1, Engine::LoopKind::Yoyo);
    Engine::LocalRotateTo(transform, Vector3(0, 24, 0), 1.3f)
        .SetEase(Engine::Ease::InOutSine)
        .SetLoops(-1, Engine::LoopKind::Yoyo);
    Engine::ScaleTo(transform, 1, 0.35f).SetEase(Engine::Ease::OutBack);
    // Runs however Lie ends. The two loops above have no end of their own, so they must be killed
    // before the thing shrinks. It holds the thing itself, as the shrinking goes on after this
    // task is gone.
    Engine::AtEnd hide([thing = _thing] {
      if (!thing) return;
      Engine::KillTweens(thing->transform);
      Engine::ScaleTo(thing->transform, 0, 0.25f).SetEase(Engine::Ease::InBack).OnComplete([thing] {
        thing->SetActive(false);
      });
    });

    auto& player = *Shop().player;
    auto isThere = [&] { return glm::distance(player.Place(), place) < 1; };
    auto works = [&] {  // at a machine beside it
      return std::ranges::any_of(Shop().buildings,
                                 [&](auto& building) { return building->IsUsedFrom(player.Place()); });
    };
    auto& frames = Engine::FrameLoop::Get();
    // The time is looked at between offers, so running out doesn't cut off one that is open.
    double until = frames.Now() + respawnCooldown;
    int reward = MoneyReward();  // when it holds more, it comes anew
    // It asks only once: who doesn't want it, isn't asked again each time he passes. Who only missed the film, may come again.
    for (; frames.Now() < until && MoneyReward() == reward && IsUseful(); co_await NextFrame(token)) {
      // Asks a player who has stopped within one unit, isn't at a machine and has no other offer
      // before him.
      if (!isThere() || player.IsMoving() || works() || Shop().screen->IsOffering()) continue;
      auto answer = co_await Shop().screen->AsyncOffer(MakeOffer(), isThere, token);
      if (answer != IdlerScreen::Answer::Missed) co_return answer == IdlerScreen::Answer::Yes;
      // Without this wait the same offer would come back in the next frame while he still stands
      // there.
      co_await WaitUntil([&] { return !isThere(); }, token);
    }
    co_return false;
  }

  /// Money is, as long as the player lacks some for what the shop still sells.
  bool IsUseful() const {
    if (kind != BonusKind::MoneyCase) return true;
    // Hidden buildings count too. With 60 left to pay on one and 50 on another, 110 are missing: a
    // purse of 109 makes the case useful, one of 110 doesn't.
    int missing = 0;
    for (auto& building : Shop().buildings)
      if (building->type != BuildingType::None && !building->IsUnlocked() &&
          building->Currency() == CurrencyType::Dollar)
        missing += building->Price() - building->Paid();
    return missing > Purse::Get(Currency::Dollars);
  }

  int MoneyReward() const {
    // The first unlocked building in the list decides, so its order matters: with building 7 at
    // 500 listed before building 3 at 100, a shop that has both gives 500.
    for (auto& [building, dollars] : buildingIDToMoneyReward)
      if (Shop().Find(building).IsUnlocked()) return dollars;
    return fallbackMoneyReward;
  }

  Offer MakeOffer() const {
    Offer offer{
        .title = title, .description = description, .icon = icon, .placement = rewarded, .button = "get_it"};
    if (kind == BonusKind::Bag)
      offer.value = fmt::format("x{}", Shop().player->stack->MaxItems() / std::max(stackIncrease, 1) + 1);
    // The figure shown has a field of its own, 1.5 giving +50%; the real speed follows
    // speedMultiply in Help.
    if (kind == BonusKind::Roller) offer.value = fmt::format("+{:.0f}%", (uiFakeSpeedMultiply - 1) * 100);
    if (kind == BonusKind::MoneyCase) offer.value = fmt::format("+{} <sprite=2>", MoneyReward());
    return offer;
  }

  /// Its effect ends with the token, at the latest with the visit.
  Task<> Help(CancellationToken token) {
    Sound::PlaySound(SoundType::IdlerBonusItemCollect);
    if (kind == BonusKind::MoneyCase) {
      Purse::Add(Currency::Dollars, MoneyReward());
      co_return;
    }
    auto& player = *Shop().player;
    // The undoing hangs on this source rather than on the visit's token, which may live long after
    // the bonus is over.
    CancellationSource bonus(token);
    if (kind == BonusKind::Bag) {
      player.stack->SetMaxItems(player.stack->MaxItems() + stackIncrease);
      // Takes the same amount off again instead of restoring the old limit, so that other changes
      // made meanwhile stay. The values are copied, and the person is checked, as he may be gone
      // by then.
      bonus.Token().OnCancel([person = Shop().player, more = stackIncrease] {
        if (person) person->stack->SetMaxItems(person->stack->MaxItems() - more);
      });
    } else {
      player.MultiplySpeed(speedMultiply, bonus.Token());
      player.rollers->SetActive(true);
      bonus.Token().OnCancel([person = Shop().player] {
        if (person) person->rollers->SetActive(false);
      });
    }
    std::string name = kind == BonusKind::Bag ? "Bag" : "Roller";
    // It uses the name by reference, so the name must be declared first: locals are destroyed in
    // reverse order.
    Engine::AtEnd hide([&name, screen = Shop().screen] {
      if (screen) screen->ShowBoost(name, -1);
    });
    Timer timer;
    timer.ObserveTick.Subscribe(token, [&](float left, float) { Shop().screen->ShowBoost(name, left); });
    timer.Setup(bonusDurationSeconds, 0);
    timer.Start();
    co_await AsyncWaitCall(timer.ObserveFinish, token);
    Sound::PlaySound(SoundType::IdlerBonusItemBonusExpired);
  }

  BonusKind kind{};
  Template<> thing;
  std::string points, title, description;
  Engine::Sprite icon;
  ToolKit::RewardedKey rewarded;
  // In seconds. The cooldown is both how long it lies waiting and how long it then stays away.
  float startSpawnDelay = 0, delayAfterCondition = 0, respawnCooldown = 30, bonusDurationSeconds = 60;
  int stackIncrease = 0, fallbackMoneyReward = 0;
  float speedMultiply = 1, uiFakeSpeedMultiply = 1;
  ListedDictionary<int, int> buildingIDToMoneyReward;
  FIELDS(kind, thing, points, title, description, icon, rewarded, startSpawnDelay, delayAfterCondition,
         respawnCooldown, bonusDurationSeconds, stackIncrease, fallbackMoneyReward, speedMultiply,
         uiFakeSpeedMultiply, buildingIDToMoneyReward)

  std::vector<Vector2> _points;
  Ref<SceneObject> _thing;
};
static const NamedComponent<BonusItem> bonusItem("Idle.BonusItem");

}  // namespace Vadirivu::Idler
