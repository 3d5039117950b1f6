#include "ui/widgets/counters.h"

#include "services/progress/purse.h"
#include "shell/game.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::Sprocklet::Game::Bridge {

/// Keeps the counters up to date with what the player owns. Whoever needs one shows it.
class Counters final : public ActivatableProcessorBase<IProcessor> {
  void OnInit() override {
    auto& hud = UIMain::Get().GetWindow<HUD>();
    _counters = {{Currency::Gems, hud.SourceGemCounter()},
                 {Currency::Bands, hud.RubbersCounter},
                 {Currency::Dollars, hud.dollarsCounterContainer->SourceCounter()},
                 {Currency::Hammers, hud.hammersCounterContainer->SourceCounter()}};
    for (auto& [currency, counter] : _counters)
      counter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupStartImmediately(Purse::Shown(currency));
    RunTick(Phase::PostLateUpdate);
  }
  /// Several changes in one frame are shown as one.
  void OnTick(float) override {
    for (auto& [currency, counter] : _counters)
      if (int shown = Purse::Shown(currency); counter->Value() != shown) counter->UpdateV(shown);
  }

  std::vector<std::pair<Currency, Ref<UniversalCounter>>> _counters;
};
static const NamedComponent<Counters> counters("Bridge.Counters");

}  // namespace Vadirivu::Sprocklet::Game::Bridge
