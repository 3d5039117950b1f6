/*
 * Runs the loop that opens the quest screen and checks that it lasts as long as the screen is
 * visible, whether a click on the close button or a direct call hides it.
 */
#include "quests/screen.h"

#include "../ui/fixture.h"

namespace Vadirivu::Quests {

struct QuestScreenTest : UiTest {
  UIMain& ui = Clone<UIMain>(R"({ "components": { "Rectangle": {}, "UIMain": {} }, "children": [
    { "template": "quests/screen.json" }] })");
  // Init has to run before the window is asked for, and ui has to be declared above, as members
  // are initialised in that order.
  QuestScreen& screen = (ui.Init(), ui.GetWindow<QuestScreen>());
  IAsyncLoop& open = Clone<IAsyncLoop>(R"({ "components": { "Quests.Open": {} } })");
};

TEST_F(QuestScreenTest, IsOpenUntilItIsClosedInAnyWay) {
  for (bool isClicked : {true, false}) {
    auto run = open.AsyncRun();
    Pass(0.5f);
    EXPECT_TRUE(screen.IsVisible());
    EXPECT_FALSE(run.IsDone());
    isClicked ? static_cast<Engine::PointerListener&>(*screen.closeBtn).PointerClick({})
              : screen.HideImmediately();
    Pass(0.5f);
    EXPECT_TRUE(run.IsDone());
    EXPECT_FALSE(screen.IsVisible());
  }
}

}  // namespace Vadirivu::Quests
