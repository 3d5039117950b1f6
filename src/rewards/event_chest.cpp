#include "rewards/open_chest.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "shell/loops.h"
#include "ui/screens/reward_screens.h"

namespace Vadirivu::Sprocklet {

/// The chest that the special event is about: who has won it, opens it.
class OpenEventChest final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!WonLevel::Take("EventChest")) co_return;
    Purse::Add(Currency::Gems, gems, income);
    auto& behind = UIMain::Get().GetWindow<SpecialEventScreen>();
    co_await ShowChest(behind, ChestUtility::ChestType::Violet, {}, gems, t);
  }
  int gems = 100;
  ToolKit::SoftCurrencyKey income;
  FIELDS(gems, income)
};
static const NamedComponent<OpenEventChest> openEventChest("Rewards.EventChest");

}  // namespace Vadirivu::Sprocklet
