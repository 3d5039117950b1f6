/*
 * Builds small interfaces from JSON and checks how UIMain starts their screens, finds them by type
 * and hands them the bus. Init has to come first: it hides the screens, shows those that ask for
 * it, and switches off what could not be closed. After that GetWindow gives the screen that counts
 * at the moment, which a splitter may choose by a value in the game config. Other tests press the
 * way back and show views with and without the scene's first loop.
 */
#include <gtest/gtest.h>

#include "fixture.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::ScreensTest {

struct Screens : UiTest {
  // The config belongs to a singleton, and a value left in it could choose variants in later
  // tests.
  ~Screens() override { OmbKit::Get().gameConfig = {}; }
};

class Menu final : public ScreenView {
 public:
  std::string told;

 private:
  void OnBeforeShow() override { told += "show "; }
  void OnBeforeHide() override { told += "hide "; }
};
// The JSON below refers to the types by these names, so they must be registered before a test
// clones it.
static const NamedComponent<Menu> menu("Test.Menu");
static const NamedComponent<ScreenSplitter<Menu>> splitter("Test.MenuSplitter");
static const NamedComponent<UIGameBus> bus("Test.Bus");
static const NamedComponent<Holder<View>> holder("Test.ViewHolder");

TEST_F(Screens, AreStartedAndFoundByTheirType) {
  auto& ui = Clone<UIMain>(R"({ "components": { "Rectangle": {}, "UIMain": { "bus": "Bus" } }, "children": [
    { "name": "Plain", "components": { "Rectangle": {}, "ScreenView": {} } },
    { "name": "Menu", "components": { "Rectangle": {}, "Test.Menu": { "showOnInit": true } } },
    { "name": "Other", "components": { "Rectangle": {}, "Test.Menu": {} } },
    { "name": "Damaged", "children": [{ "components": { "Rectangle": {}, "Image": {} } }] },
    { "name": "Bus", "components": { "Test.Bus": {} } }] })");
  ui.Init();
  auto& found = ui.GetWindow<Menu>();
  EXPECT_EQ(found.Object().Name(), "Menu");
  // Init hides the screen twice before showOnInit shows it, and the second Menu must leave no
  // trace here.
  EXPECT_EQ(found.told, "hide hide show ");
  EXPECT_EQ(ui.GetWindow<ScreenView>().Object().Name(), "Plain");
  EXPECT_FALSE(ui.HasWindow<ScreenSplitter<Menu>>());
  // It has an image below it but no view. The Bus has no view either, but no image, and stays on.
  EXPECT_FALSE(ui.Object().Find("Damaged")->IsActive()) << "nobody could close it";
  EXPECT_TRUE(ui.bus->Object().IsActive());
  int bands = 0;
  // Subscribed through the screen and raised through the main object: Init has given both the same
  // bus.
  found.Bus->OnRubberChallengeCounterUpdate.Subscribe(found.Token(), [&](int now, int) { bands = now; });
  ui.bus->RubberChallengeCounterUpdate(9, 12);
  EXPECT_EQ(bands, 9);

  scene->Root().AddChild("Spare").Add<UIMain>().Object().Destroy();
  EXPECT_EQ(&UIMain::Get(), &ui) << "the first one counts";
}

TEST_F(Screens, TheWayOutClosesWhatLiesOnTop) {
  auto& ui =
      Clone<UIMain>(R"({ "components": { "Rectangle": { "anchor": "Fill" }, "UIMain": {} }, "children": [
    { "name": "CloseButton", "components": { "Rectangle": { "size": [90, 90] }, "Image": { "takesTouches": true }, "ClickableView": {} } },
    { "name": "Popup", "components": { "Rectangle": { "size": [400, 400] }, "Image": { "takesTouches": true } }, "children": [
      { "name": "Close", "components": { "Rectangle": { "position": [100, 100], "size": [90, 90] }, "Image": { "takesTouches": true }, "ClickableView": {} } }] }] })");
  std::string closed;
  for (auto* button : ui.Object().All<ClickableView>()) {
    // This test does not call ui.Init, so each button is started by hand.
    button->Init();
    button->Show();
    button->OnClickEvent.Subscribe(untilEnd.Token(),
                                   [&closed, button] { closed += button->Object().Name() + " "; });
  }
  auto goBack = [] {
    // Escape is the way back. It has to find the button on top: the popup comes later among the
    // children and covers CloseButton until it is switched off.
    Engine::Input::Get().Type("\x1b");
    Pass(0.1f);
  };
  goBack();
  ui.Object().Find("Popup")->SetActive(false);
  goBack();
  EXPECT_EQ(closed, "Close CloseButton ");
}

TEST_F(Screens, StartWhatIsHeldAndLeaveDecorationAsItIs) {
  auto& ui = Clone<UIMain>(R"({ "components": { "Rectangle": {}, "UIMain": {} }, "children": [
    { "name": "Screen", "components": { "Rectangle": {}, "ScreenView": { "showOnInit": true }, "Test.ViewHolder": { "held": "Rays/Sign" } },
      "children": [{ "name": "Rays", "components": { "Rectangle": {}, "View": {} },
        "children": [{ "name": "Sign", "components": { "Rectangle": {}, "View": {} } }] }] }] })");
  ui.Init();
  // The holder names Sign, so Init starts it and leaves it hidden. Rays is a view too, but nobody
  // holds it, and it stays active.
  auto& sign = *ui.screens[0]->Object().Get<Holder<View>>().held;
  EXPECT_TRUE(sign.Object().Parent()->IsActiveInTree());
  EXPECT_FALSE(sign.Object().IsActive());
  sign.ShowImmediately();
  EXPECT_TRUE(sign.IsVisible());
}

TEST_F(Screens, HaveAVariantForEachGroupOfPlayers) {
  auto& ui = Clone<UIMain>(
      R"({ "components": { "Rectangle": {}, "UIMain": { "bus": "." }, "Test.Bus": {} }, "children": [
    { "name": "Menus", "components": { "Rectangle": {}, "Test.MenuSplitter": { "screens": {
      "abKey": "idler_version", "modules": { "1": "New" }, "fallbackModule": "Old" } } }, "children": [
      { "name": "Old", "components": { "Rectangle": {}, "Test.Menu": { "showOnInit": true } } },
      { "name": "New", "components": { "Rectangle": {}, "Test.Menu": { "showOnInit": true } } }] }] })");
  // Set before Init, which shows the variant chosen by it. 0 has no entry among the modules, so
  // the fallback "Old" is taken.
  OmbKit::Get().gameConfig["idler_version"] = 0;
  ui.Init();
  auto& old = ui.GetWindow<Menu>();
  EXPECT_EQ(old.Object().Name(), "Old");
  EXPECT_TRUE(old.Object().IsActiveInTree()) << "it can be seen";
  OmbKit::Get().gameConfig["idler_version"] = 1;
  // The choice is made anew when asked for, so the changed config takes effect without another
  // Init.
  auto& menu = ui.GetWindow<Menu>();
  EXPECT_EQ(menu.Object().Name(), "New");
  EXPECT_FALSE(menu.Object().IsActive()) << "all are started, but only the current one is shown";
  menu.ShowImmediately();
  EXPECT_TRUE(menu.Object().IsActiveInTree());
  EXPECT_TRUE(menu.Bus);
  EXPECT_EQ(&ui.GetWindow<ScreenSplitter<Menu>>().CurrentScreen(), &menu);
}

TEST_F(Screens, StandAtOnceWhileTheSceneIsBuilt) {
  auto& view =
      Clone<View>(R"({ "components": { "Rectangle": {}, "View": { "show": "ui/motions/fade-in.json" } } })");
  view.Init();
  SharedData::IsFirstLoop = true;
  // In the first loop nothing takes time: alpha is 1 at once, and the delay of 5 s further down is
  // skipped. Still there is a live motion for callers that await one.
  EXPECT_TRUE(ShowInLoop(view).IsAlive()) << "it can be awaited";
  EXPECT_EQ(view.CG->alpha, 1);
  HideInLoop(view);
  DelayedShowInLoop(view, 5, {});
  EXPECT_TRUE(view.IsVisible());
  // The flag is shared, so it must not stay set for the rest of the test and those after it.
  SharedData::IsFirstLoop = false;
  view.HideImmediately();

  CancellationSource source;
  DelayedShowInLoop(view, 0.2f, source.Token());
  Pass(0.1f);
  // Cancelled halfway through the delay of 0.2 s, the show must not come later.
  source.Cancel();
  Pass(0.2f);
  EXPECT_FALSE(view.IsVisible());
  SetDelayedShowInLoop(view, true, 0.2f, {});
  Pass(0.1f);
  EXPECT_FALSE(view.IsVisible());
  Pass(0.2f);
  EXPECT_TRUE(view.IsVisible());
}

}  // namespace Vadirivu::ScreensTest
