#include "older/data/rows.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/hud.h"
#include "older/screens/screens.h"
#include "puzzle/hud/hud.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::Older {

/// Buttons beside the board lead to the shop, the collection and the rows of majong levels. The board rests meanwhile.
class SideButtons final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    Serve(Game::Get().Level(), t).Forget();
    co_await VodavaVozazu::WaitForWin(t);
  }

  static Task<Row*> ChooseRow(CancellationToken token) {
    auto& ui = UIMain::Get();
    for (;;) {
      auto* row = co_await ui.GetWindow<RowList>().Play(Game::Get().Rows(), token);
      auto* played = Game::Get().Rows().Current();
      if (!row || row == played) co_return nullptr;  // he is in it already
      if (!co_await ui.GetWindow<RowOffer>().Play(*row, true, token)) continue;
      if (played) played->Stop();
      co_return row;
    }
  }

  static Task<> Serve(Ref<Level> level, CancellationToken token) {
    auto& hud = Hud();
    if (!hud.rows) co_return;  // its data is damaged
    for (;;) {
      int clicked = co_await UIHelper::AsyncWaitForClick(token, *hud.shop, *hud.collection, *hud.rows);
      level->gameplay->input->Deactivate();
      hud.ShowOnlyGems();
      // A hand for the board would tap on what is open now.
      Ref<TutorialHands> hands = UIMain::Get().GetWindow<TutorialHands>();
      bool hasHand = hands->IsVisible();
      hands->HideImmediatelySafe();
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
      if (hasHand) hands->ShowImmediatelySafe();
    }
  }
};
static const NamedComponent<SideButtons> sideButtons("Older.SideButtons");

}  // namespace Vadirivu::Older
