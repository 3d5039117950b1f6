#include "older/screens/side_buttons.h"

#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "older/screens/hud.h"
#include "older/screens/screens.h"
#include "services/saving/saver.h"

namespace Vadirivu::Older {

bool IsShopDue(const Level& level) {
  constexpr const char* key = "SHOP_SHOWN_ONCE";
  int crashes = Game::Get().Challenge().Progress().Crashes();
  if (level.IsInRow() || level.Number() < 1 || crashes < 2 || crashes % 2 == 0 ||
      Saver().Deserialize<bool>(key))
    return false;
  Saver().Serialize(true, key);
  Saver().Save();
  return true;
}

static Task<Row*> ChooseRow(CancellationToken token) {
  auto& ui = UIMain::Get();
  for (;;) {
    auto* row = co_await ui.GetWindow<RowList>().Play(Game::Get().Rows(), token);
    auto* played = Game::Get().Rows().Current();
    if (row && !co_await ui.GetWindow<RowOffer>().Play(*row, true, token)) continue;
    if (row && played && played != row) played->Stop();
    co_return row;
  }
}

Task<> ServeSideButtons(Ref<Level> level, CancellationToken token) {
  auto& hud = Hud();
  if (!hud.rows) co_return;  // its data is damaged
  for (;;) {
    int clicked = co_await UIHelper::AsyncWaitForClick(token, *hud.shop, *hud.collection, *hud.rows);
    level->gameplay->input->Deactivate();
    hud.ShowOnlyGems();
    if (clicked == 0) co_await Game::Get().OpenShop(token);
    if (clicked == 1) {
      hud.news->HideImmediatelySafe();
      co_await UIMain::Get().GetWindow<CollectionPanel>().Play(token);
    }
    if (clicked == 2) {
      if (co_await ChooseRow(token)) co_return Game::Get().GoOn();
    }
    level->gameplay->input->Activate();
    hud.ShowAgain();
  }
}

}  // namespace Vadirivu::Older
