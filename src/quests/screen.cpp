#include "quests/screen.h"

#include "shell/loops.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Quests {

static const NamedComponent<QuestScreen> screen("Quests.Screen");

void QuestScreen::OnInit() {
  ScreenView::OnInit();
  closeBtn->Init();
}

/// Until the player closes the screen, or anything else hides it.
class OpenQuests final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& screen = UIMain::Get().GetWindow<QuestScreen>();
    ShowUntil(screen, t);
    screen.closeBtn->ShowImmediately();
    co_await AsyncWaitForClickUnless(*screen.closeBtn, [&screen] { return !screen.IsVisible(); }, t);
  }
};
static const NamedComponent<OpenQuests> openQuests("Quests.Open");

}  // namespace Vadirivu::Quests
