/*
 * Multiplies the gems of a win, by a set factor or by the number where the player stops a wheel.
 * Earn gives the new sum without waiting for the wheel, so Screen can book it first and let Reveal
 * wait afterwards.
 */
#include "puzzle/hud/hud.h"
#include "rewards/win/win.h"

namespace Vadirivu::Win::Boost {

/// Multiplies the gems by a fixed number.
class Times final : public ModuleProcessorBase<IProcessor> {
  Task<int> Earn(int gems, CancellationToken) override { co_return gems* factor; }
  int factor = 3;
  FIELDS(factor)
};
static const NamedComponent<Times> times("Win.Times");

/// Multiplies the gems by the number at which the player stops the pointer.
class Roulette final : public ModuleProcessorBase<IProcessor> {
  void Show(const CancellationToken& until) override {
    const Tornquil::RemoteConfig::Models::RoulettePointerStopSlots& passes =
        VodavaVozazu::Config().RoulettePointerStopSlots;
    // The draw leaves out its upper bound, hence the 1: From 2 and To 4 give 2, 3 or 4, and a To
    // below From gives From.
    Wheel().SetupSlotPassesBeforeStop(Random::Get().Int(passes.From, std::max(passes.From, passes.To) + 1));
    Wheel().Roll();
    ShowUntil(Wheel(), until);
  }
  void Offer(const CancellationToken& until) override {
    Data().screen.RewardedButton->OnWatching.Subscribe(
        until, [this](bool isWatching) { Wheel().SetHeld(isWatching); });
  }
  Task<int> Earn(int gems, CancellationToken) override {
    // Cleared and subscribed before StopRoll, so that the stop can't slip by unnoticed.
    _isStopped = false;
    _stop.Restart();
    Wheel().OnRouletteStop.Subscribe(_stop.Token(), [this](int) { _isStopped = true; });
    co_return gems* Wheel().StopRoll();
  }
  Task<> Reveal(CancellationToken token) override {
    // Screen calls this after Decline too. The wheel is hidden then and may never report a stop,
    // so visibility has to end the wait as well.
    co_await WaitUntil([this] { return _isStopped || !Wheel().IsVisible(); }, token);
  }
  void Decline() override { HideInLoop(Wheel()); }

  Vadirivu::Roulette& Wheel() const { return *Data().screen.Roulette; }
  bool _isStopped = false;
  CancellationSource _stop{Token()};
};
static const NamedComponent<Roulette> roulette("Win.Roulette");

}  // namespace Vadirivu::Win::Boost
