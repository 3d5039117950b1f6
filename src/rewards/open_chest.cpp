/*
 * Finds a locked skin for a chest and plays the opening, from hiding the panel to the tap on the
 * button and the closing. It books nothing itself: ShowChest just shows a result that its caller
 * has settled before.
 */
#include "rewards/open_chest.h"

#include "rewards/best_reward.h"
#include "services/progress/purse.h"
#include "services/remote/remote_config.h"
#include "ui/screens/reward_screens.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::Sprocklet {

ChestUtility::LockedSkin FindLockedSkin() {
  using namespace Tornquil::RemoteConfig;
  std::vector<ChestUtility::ShopTab> tabs;
  for (auto& tab : UI::UISettings::I().GetShopTabPresets(RemoteConfig::GetConfig<UIConfig>().ShopVersion))
    tabs.push_back({tab.collection, tab.skins});
  return ChestUtility::Helper::TryGetLockedRubberSkin(tabs);
}

static BestRewardView& Reward(View& view) {
  return view.Object().Get<BestRewardView>();
}

Task<> ShowChest(View& panel, ChestUtility::ChestType type, ChestUtility::LockedSkin skin, int gems,
                 CancellationToken token) {
  // Holds the gems back from the shown count, though they are in the purse already; the reset
  // below ends this as they take off, and a cancelled wait ends it on the way out.
  std::optional<Purse::Flying> held(std::in_place, Currency::Gems, gems);
  auto& screen = UIMain::Get().GetWindow<ChestRewardScreen>();
  auto& counter = Counters().GemCounter();
  CancellationSource open(token);
  open.Token().OnCancel([&screen] { screen.HideImmediatelySafe(); });
  co_await ToolKit::AsyncWaitForCompletion(panel.Hide(), token);
  screen.ShowImmediately();
  auto chest = co_await ChestUtility::OpenChestAsync(*screen.ChestView, type, token);
  screen.ShowGetButton();

  // Two prizes stand left and right; a single one takes the centre, where gemsView and skinView
  // are the same view.
  bool isSplit = skin.isFound && gems > 0;
  auto& gemsView = Reward(isSplit ? *screen.ChestRewardRight : *screen.ChestRewardCenter);
  auto& skinView = Reward(isSplit ? *screen.ChestRewardLeft : *screen.ChestRewardCenter);
  if (gems > 0) ChestUtility::ShowGemsReward(gemsView, gems);
  if (skin.isFound) ChestUtility::ShowSkinReward(skinView, skin.Collection, skin.SkinID);
  co_await UIHelper::AsyncWaitForClick(token, *screen.getButton);
  screen.HideGetButton();

  if (gems > 0) {
    counter.ShowImmediatelySafe();
    screen.GemsTransporter->StartPoint().SetPosition(gemsView.GemIcon().Position());
    held.reset();
    // Not awaited and bound to the counters' token, so the flight can outlast this function.
    Helpers::RewardsHelper::GemsHelper(*screen.GemsTransporter, "")
        .AsyncAnimateGemsAddition(gems, 30, 0.05f, Counters().Token())
        .Forget();
  }
  skinView.Hide();
  co_await ToolKit::AsyncWaitForCompletion(gemsView.Hide(), token);
  co_await ToolKit::AsyncWaitForCompletion(chest.Hide(), token);
}

}  // namespace Vadirivu::Sprocklet
