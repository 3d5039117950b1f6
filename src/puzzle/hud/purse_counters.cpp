#include "puzzle/hud/hud.h"
#include "services/progress/purse.h"

namespace Vadirivu::VodavaVozazu {

/// The counters at the top of the screen show what the player owns, less what still flies to them.
class FollowPurse final : public ModuleProcessorBase<IModuleProcessor<>> {
  void OnInit() override {
    auto& hud = UIMain::Get().GetWindow<HUD>();
    Follow(hud.SourceGemCounter(), Currency::Gems);
    Follow(*hud.RubbersCounter, Currency::Bands);
    Follow(hud.dollarsCounterContainer->SourceCounter(), Currency::Dollars);
    Follow(hud.hammersCounterContainer->SourceCounter(), Currency::Hammers);
  }
  void Follow(UniversalCounter& counter, Currency currency) {
    counter.SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupStartImmediately(Purse::Shown(currency));
    Engine::EachFrame(Phase::PostLateUpdate, Token(), [&counter, currency] {
      if (int amount = Purse::Shown(currency); counter.Value() != amount) counter.UpdateV(amount);
    });
  }
};
static const NamedComponent<FollowPurse> followPurse("Hud.FollowPurse");

}  // namespace Vadirivu::VodavaVozazu
