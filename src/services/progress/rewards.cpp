/*
 * Pays rewards, lets their icons fly, and picks the next skin that a chest can give. Paying goes
 * through Purse before the flights are made; these only hold their shares back from the counter,
 * so a flight that breaks off loses nothing. The flights of the two helpers wait on a shared Queue
 * that a touch speeds up, while GlobalHelper uses fixed delays.
 */
#include "services/progress/rewards.h"

#include "engine/input/input.h"
#include "services/progress/purse.h"
#include "services/progress/wardrobe.h"
#include "services/sound/sounds.h"

namespace Vadirivu {

namespace {

using Transporter = Ref<IGemsTransporter>;

/// Icons take off one after the other. Who touches the screen meanwhile wants to go on: then they hurry.
class Queue {
 public:
  // The method that made the queue returns while flights still wait, so they share its ownership.
  // A delay of 0 takes off without waiting.
  static Task<> Wait(std::shared_ptr<Queue> queue, float delay, CancellationToken token) {
    if (delay > 0) co_await WaitUntil([=] { return queue->Now() >= delay - 1e-4f; }, token);
  }

 private:
  /// A clock of its own.
  double Now() {
    double last = std::exchange(_last, Engine::FrameLoop::Get().Now());
    if (_last == last) return _now;  // somebody has asked in this frame
    if (std::ranges::count(Engine::Input::Get().Touches(), Engine::TouchPhase::Began, &Engine::Touch::phase) >
        0)
      _speed = 6;
    // The rate is the speed plus the clock's own reading, which makes it grow exponentially. The
    // last of fifty hammers waits for 2.45: about 1.24 seconds at speed 1, or 0.34 at speed 6 from
    // the start.
    return _now +=
           (_last - last) * (_speed + _now);  // faster and faster, so that fifty don't take three seconds
  }
  double _last = Engine::FrameLoop::Get().Now(), _now = 0, _speed = 1;
};

/// One icon, which adds its share to the counter when it lands.
Task<> FlyGems(Transporter transporter, int gems, std::shared_ptr<Queue> queue, float delay,
               CancellationToken token) {
  Purse::Flying flying(Currency::Gems, gems);
  co_await Queue::Wait(queue, delay, token);
  Sound::PlaySound(SoundType::Pop);
  co_await transporter->TransportGem(false).WaitForEnd(token);
  Sound::PlaySound(SoundType::UiGemCollect);
}
Task<> FlyGemsFrom(Vector3 from, Transporter transporter, int gems, float delay) {
  Purse::Flying flying(Currency::Gems, gems);
  co_await Delay(delay);
  co_await transporter->TransportGem(from).WaitForEnd();
}

Task<> FlyHammers(Transporter transporter, int hammers, std::shared_ptr<Queue> queue, float delay,
                  CancellationToken token) {
  Purse::Flying flying(Currency::Hammers, hammers);
  co_await Queue::Wait(queue, delay, token);
  Sound::PlaySound(SoundType::Pop);
  co_await transporter->TransportHammer().WaitForEnd(token);
  Sound::PlaySound(SoundType::UiGemCollect);
}

Task<> PlayCollectSound(float delay) {
  co_await Delay(delay);
  Sound::PlaySound(SoundType::UiGemCollect);
}

}  // namespace

namespace Helpers {

Task<> RewardsHelper::GemsHelper::AsyncAddGems(int amount, int animatedGems, float delayBetweenGems,
                                               CancellationToken token) {
  // This is no coroutine, so the gems are paid at the call itself, even if the task is never
  // awaited.
  Purse::Add(Currency::Gems, amount, _trackIncomeEventKey);
  return AsyncAnimateGemsAddition(amount, animatedGems, delayBetweenGems, std::move(token));
}

Task<> RewardsHelper::GemsHelper::AsyncAnimateGemsAddition(int amount, int animatedGems,
                                                           float delayBetweenGems, CancellationToken token) {
  std::vector<Task<>> flights;
  auto queue = std::make_shared<Queue>();
  int count = std::min(animatedGems, amount);
  // One flight beyond count takes the remainder: 25 gems on 10 icons make ten flights of 2 and one
  // of 5. With 20 gems nothing is left and there are just ten. If count is 0, the loop ends before
  // the division.
  for (int i = 0, rest = amount; i <= count && count > 0 && rest > 0; ++i) {
    int share = i < count ? amount / count : rest;
    flights.push_back(FlyGems(_transporter, share, queue, delayBetweenGems * i, token));
    rest -= share;
  }
  return WhenAll(std::move(flights));
}

Task<> RewardsHelper::HammersHelper::AsyncAddHammers(int amount, CancellationToken token) {
  Purse::Add(Currency::Hammers, amount, _trackIncomeEventKey);
  std::vector<Task<>> flights;
  auto queue = std::make_shared<Queue>();
  int count = std::min(amount, 50);  // the last one brings all others
  for (int i = 1; i <= count; ++i) {
    // 60 hammers make 50 flights: 49 bring 1 each and the last brings 11.
    int share = i < count ? 1 : amount - count + 1;
    flights.push_back(FlyHammers(_transporter, share, queue, 0.05f * (i - 1), token));
  }
  return WhenAll(std::move(flights));
}

}  // namespace Helpers

Task<> GlobalHelper::AsyncAddGems(IGemsTransporter& transporter, Vector3 from, int count, int animatedGems,
                                  std::string eventKey, float delayBetweenGems) {
  Purse::Add(Currency::Gems, count, eventKey);
  return AsyncFlyGems(transporter, from, count, animatedGems, delayBetweenGems);
}

Task<> GlobalHelper::AsyncFlyGems(IGemsTransporter& transporter, Vector3 from, int count, int animatedGems,
                                  float delayBetweenGems, float later) {
  // At least one icon keeps the division below valid, and a delay above 0 lets the sound loop end.
  animatedGems = std::max(animatedGems, 1);
  delayBetweenGems = std::max(delayBetweenGems, 0.01f);
  int share = count / animatedGems;
  // 25 gems on 10 icons give 2 each, and the other 5 are held back until all have landed. So the
  // flights must be awaited here: returning their task would end this hold at once.
  Purse::Flying rest(Currency::Gems, count - share * animatedGems);

  std::vector<Task<>> landings;
  // Sounds go on until the last icon lands: with a duration of 1, 4 icons and a delay of 0.25, i
  // runs from 0 to 8, which is second 2.
  for (int i = 0; i * delayBetweenGems <= transporter.Duration() + delayBetweenGems * animatedGems; ++i)
    landings.push_back(PlayCollectSound(later + delayBetweenGems * i));
  for (int i = 1; i <= animatedGems; ++i)
    landings.push_back(FlyGemsFrom(from, transporter, share, later + delayBetweenGems * i));
  co_await WhenAll(std::move(landings));
}

namespace ChestUtility {

using Tornquil::Shop::ShopItemState;

LockedSkin Helper::TryGetLockedSkinForCollection(const ShopTab& tab) {
  int position = 0;
  for (int id : tab.SkinIds) {
    // A skin that was in the filler is neither given nor counted. If 0 is worn, 1 was in the
    // filler, 2 is unlocked and 3 is locked, the result is skin 3 at position 2.
    if (Wardrobe::WasInFiller(tab.Collection, id)) continue;
    if (Wardrobe::Get(tab.Collection, id) == ShopItemState::Locked)
      return {true, tab.Collection, id, position};
    ++position;
  }
  return {};
}

LockedSkin Helper::TryGetLockedRubberSkin(const std::vector<ShopTab>& tabs) {
  LockedSkin best;
  for (auto& tab : tabs) {
    auto skin = TryGetLockedSkinForCollection(tab);
    // Tabs with positions 3, 1 and 1 give the skin of the second.
    if (skin.isFound && (!best.isFound || skin.Position < best.Position)) best = skin;
  }
  return best;
}

}  // namespace ChestUtility

}  // namespace Vadirivu
