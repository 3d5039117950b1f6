#include "above_a_level.h"
#include "services/progress/purse.h"
#include "shell/main_loop.h"
#include "toolkit/date_time.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu::Test {

/// A screen that a button opens, until somebody closes it.
class Screen final : public Loop {
 public:
  // Waiting takes the flag back to false through the exchange, so the same screen can be opened
  // and closed again. The failure is looked at only after closing, so hasFailed must be set by the
  // time the wait ends.
  Task<> Run(AsyncTokenEXT t) override {
    ++opened;
    co_await WaitUntil([this] { return std::exchange(isClosed, false); }, t);
    if (hasFailed) Fail();
  }
  bool isClosed = false, hasFailed = false;
  int opened = 0;
};

struct MainLoop final : ModuleProcessorBase<Sprocklet::Game::MainLoop::IProcessor> {
  IAsyncLoop& GetLoop(int id) override {
    for (auto& loop : loops)
      if (loop->GetID() == id) return *loop;
    // The menu data names Quests, but no screen with that ID is in the list, so a lookup for it
    // ends here. The first test expects that button to stay hidden.
    return None<IAsyncLoop>();
  }
  std::vector<Ref<IAsyncLoop>> loops;
};

class MenuOfTheMap : public AboveALevel {
 protected:
  MenuOfTheMap() {
    auto& mainLoop = scene->Root().AddChild("Main").Add<MainLoop>();
    SharedData::DI().Register<Sprocklet::Game::MainLoop::IProcessor>(mainLoop);
    // Each screen gets its ID from the same name that the menu data has under "opens", and all are
    // in the main loop's list before the menu is cloned.
    for (auto [name, screen] : {std::pair{"Shop", &shop}, {"Album", &album}, {"Challenges", &challenges}}) {
      *screen = scene->Root().AddChild(name).Add<Screen>();
      (*screen)->SetID(ID(name));
      (*screen)->Init({});
      mainLoop.loops.push_back(**screen);
    }
    menu = Template<IAsyncLoop>(Engine::ParseData(R"({ "components": { "Hud.Menu": { "buttons": [
      { "button": "Shop", "opens": "Shop", "event": "ShopLoaded" },
      { "button": "Quests", "opens": "Quests" },
      { "button": "Album", "opens": "Album" },
      { "button": "Challenges", "opens": "Challenges", "isForPlay": true }
    ] } } })",
                                                  "menu"))
               .Clone(scene->Root());
    saver->Serialize(1, SaverKeys::GetChallengeStateKey(info->ChallengeIDs()[0]));
  }
  // Calls the click handler through the listener base, so no pointer position or hit test takes
  // part.
  static void Press(ClickableView& button) { static_cast<Engine::PointerListener&>(button).PointerClick({}); }

  Ref<Screen> shop, album, challenges;
  Ref<IAsyncLoop> menu;
};

TEST_F(MenuOfTheMap, OpensOneScreenAtATime) {
  auto run = menu->AsyncRun();
  Wait(0.5f);
  EXPECT_TRUE(Hud().ShopBtn->IsVisible());
  EXPECT_FALSE(Hud().QuestButton->IsVisible()) << "there are none in this game";
  // Both presses come with no wait between them, so the second arrives before a frame could show
  // the first screen. One opening in total is right, whichever button wins.
  Press(*Hud().CollectionsBtn);
  Press(*Hud().ShopBtn);
  Wait(0.1f);
  EXPECT_EQ(shop->opened + album->opened, 1);
  EXPECT_TRUE(InputBlock::IsAny());
  shop->isClosed = true;
  Wait(0.1f);
  EXPECT_FALSE(InputBlock::IsAny());
  Press(*Hud().CollectionsBtn);
  Wait(0.1f);
  EXPECT_EQ(album->opened, 1);

  // The album is still open here, as nobody has set its isClosed. Ending the menu has to take the
  // open screen and the input block with it.
  menu->Fail();
  Wait(0.5f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(album->IsActive()) << "it is closed with the menu";
  EXPECT_FALSE(InputBlock::IsAny());
  EXPECT_FALSE(Hud().ShopBtn->IsVisible());
}

TEST_F(MenuOfTheMap, EndsWhenSomethingIsToBePlayed) {
  // First the screen fails, and the menu must go on running; then it closes normally, which ends
  // the menu's run.
  for (bool isChosen : {false, true}) {
    auto run = menu->AsyncRun();
    Wait(0.5f);
    Press(*Hud().ChallengeBtn);
    Wait(0.1f);
    challenges->hasFailed = !isChosen;
    challenges->isClosed = true;
    Wait(1);
    EXPECT_EQ(run.IsDone(), isChosen);
    EXPECT_FALSE(InputBlock::IsAny());
    // The run that went on is ended by hand, so that the next round starts the menu afresh.
    if (!isChosen) menu->Fail(), Wait(0.1f);
  }
}

TEST_F(MenuOfTheMap, AGiftComesEveryFewHours) {
  auto& gift = Template<IAsyncLoop>(Engine::ParseData(R"({ "components": { "Hud.Gift": {} } })", "gift"))
                   .Clone(scene->Root());
  double now = 1.7e9;
  DateTime::Clock = [&] { return now; };
  // Gives the name of the active child. With none active it is empty, and with several the last in
  // the list wins.
  auto state = [] {
    std::string active;
    for (auto* name : {"InactiveLevel", "InactiveTime", "Active"})
      if (Hud().GiftButton->Object().Find(name)->IsActive()) active = name;
    return active;
  };
  // Ends the previous run before starting another, so each call shows what the button makes of the
  // level and the saved state from the start.
  auto run = [&](int level) {
    info->CurrentLevelNumber.Set(level);
    gift.Fail();
    Wait(0.1f);
    gift.AsyncRun().Forget();
    Wait(0.5f);
    return state();
  };
  int unlock = Config().GiftButtonUnlockLevelNumber;
  // The unlock level itself is still too early; the gift is there from the level after it.
  EXPECT_EQ(run(unlock), "InactiveLevel");
  EXPECT_EQ(run(unlock + 1), "Active");
  int gems = Purse::Get(Currency::Gems);
  Press(*Hud().GiftButton);
  Wait(0.1f);
  EXPECT_EQ(state(), "InactiveTime");
  EXPECT_EQ(Purse::Get(Currency::Gems), gems + 100);
  EXPECT_EQ(run(unlock + 1), "InactiveTime");
  // Twelve hours and one second, 43201 seconds, after the press. Nothing is restarted or pressed
  // before the next look, so the running loop has to notice the time by itself.
  now += 12 * 3600 + 1;
  Wait(1.1f);
  EXPECT_EQ(state(), "Active");

  // What no version has written reads as a time that is over.
  saver->Serialize(ToolKit::ToBase64(std::string(8, 0) + std::string("\x3\0\0\0", 4)),
                   SaverKeys::GiftBtnState);
  EXPECT_EQ(run(unlock + 1), "Active");
  gift.Fail();
  Wait(0.1f);
  // The clock holds a reference to a local variable, so it must be taken away before the test
  // returns.
  DateTime::Clock = {};
}

}  // namespace Vadirivu::VodavaVozazu::Test
