/*
 * Presses the map's buttons and checks what opens, what is marked or locked, and what ends the
 * menu. The shared setup loads the scene and puts plain screens into a test main loop, where the
 * loops under test find them by id and run them. A test starts a loop with AsyncRun, lets frames
 * pass with Wait, presses, and reads the Hud, the screens' flags and InputBlock. Fail ends a run
 * by hand, and another Wait lets it clean up before the loop is started anew.
 */
#include "../puzzle/hud/above_a_level.h"
#include "main_loop.h"
#include "services/progress/purse.h"
#include "services/progress/toy_shop.h"
#include "services/progress/wardrobe.h"
#include "toolkit/date_time.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::VodavaVozazu::Test {

using namespace Tornquil::RemoteConfig;

/// A screen that a button opens, until somebody closes it.
class Screen final : public Loop {
 public:
  Task<> Run(AsyncTokenEXT t) override {
    ++opened;
    // std::exchange takes the flag back as it is read, so setting isClosed once ends one opening.
    // A flag set while the screen is shut stays up and would end its next opening at once.
    co_await WaitUntil([this] { return std::exchange(isClosed, false); }, t);
    if (breaksOff) throw std::runtime_error("broken");
    if (hasFailed) Fail();
  }
  bool isClosed = false, hasFailed = false, breaksOff = false;
  int opened = 0;
};

class MenuOfTheMap : public AboveALevel {
 protected:
  MenuOfTheMap() : AboveALevel("map/buttons.json") {
    SharedData::DI().Register<Sprocklet::Game::MainLoop::IProcessor>(mainLoop);
    // The name serves twice, as that of the object and, through ID(), as the key by which GetLoop
    // finds the screen. AddScreen needs mainLoop, which is built before this body runs.
    for (auto [name, screen] :
         {std::pair{"Shop", &shop}, {"Album", &album}, {"Challenges", &challenges}, {"ToyShop", &toyShop}})
      *screen = AddScreen(name);
    RemoteConfig::GetConfig<LevelConfig>().JigsawVersion = 1;
    saver->Serialize(1, SaverKeys::GetChallengeStateKey(info->ChallengeIDs()[0]));
  }
  Screen& AddScreen(const char* name) {
    auto& screen = scene->Root().AddChild(name).Add<Screen>();
    screen.SetID(ID(name));
    screen.Init({});
    mainLoop.loops.push_back(screen);
    return screen;
  }
  static void Press(ClickableView& button) { static_cast<Engine::PointerListener&>(button).PointerClick({}); }

  MainLoop& mainLoop = scene->Root().AddChild("Main").Add<MainLoop>();
  Ref<Screen> shop, album, challenges, toyShop;
  IAsyncLoop* menu = &Beside("MapMenu");
};

TEST_F(MenuOfTheMap, LeadsToQuestsOnlyWhereThereAreSome) {
  AddScreen("Quests");
  for (int board : {2, 1, 3, 0}) {
    RemoteConfig::GetConfig<LevelConfig>().QuestScreenVersion = board;
    auto run = menu->AsyncRun();
    Wait(0.5f);
    EXPECT_EQ(Hud().QuestButton->IsVisible(), board == 1 || board == 2) << board;
    menu->Fail();
    Wait(0.5f);
  }
}

TEST_F(MenuOfTheMap, OpensOneScreenAtATime) {
  auto run = menu->AsyncRun();
  Wait(0.5f);
  EXPECT_TRUE(Hud().ShopBtn->IsVisible());
  EXPECT_FALSE(Hud().QuestButton->IsVisible()) << "there are none in this game";
  Press(*Hud().CollectionsBtn);
  Press(*Hud().ShopBtn);
  Wait(0.1f);
  // Both were pressed with no frame between them. Which one wins isn't fixed here, so the sum is
  // checked: 1 + 0 or 0 + 1, but not 2.
  EXPECT_EQ(shop->opened + album->opened, 1);
  EXPECT_TRUE(InputBlock::IsAny());
  // The flags go to both screens, since either may be the open one. breaksOff makes it throw, and
  // the block on input has to be lifted even then.
  shop->isClosed = album->isClosed = shop->breaksOff = album->breaksOff = true;
  Wait(0.1f);
  EXPECT_FALSE(InputBlock::IsAny()) << "however it has ended";
  // The screen that didn't open still has isClosed set and would shut as soon as it is opened.
  // That the album opens afterwards also shows that the menu outlives an exception of a screen.
  shop->isClosed = album->isClosed = album->breaksOff = false;
  Press(*Hud().CollectionsBtn);
  Wait(0.1f);
  EXPECT_TRUE(album->IsActive());

  menu->Fail();
  Wait(0.5f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(album->IsActive()) << "it is closed with the menu";
  EXPECT_FALSE(InputBlock::IsAny());
  EXPECT_FALSE(Hud().ShopBtn->IsVisible());
}

TEST_F(MenuOfTheMap, EndsWhenSomethingIsToBePlayed) {
  for (bool isChosen : {false, true}) {
    auto run = menu->AsyncRun();
    Wait(0.5f);
    Press(*Hud().ChallengeBtn);
    Wait(0.1f);
    // The first round has a screen that fails, after which the menu goes on; in the second it ends
    // normally, and the menu ends with it.
    challenges->hasFailed = !isChosen;
    challenges->isClosed = true;
    Wait(1);
    EXPECT_EQ(run.IsDone(), isChosen);
    EXPECT_FALSE(InputBlock::IsAny());
    if (!isChosen) menu->Fail(), Wait(0.1f);
  }
}

TEST_F(MenuOfTheMap, MarksTheShopUntilItsNewSkinIsWorn) {
  auto& tab = Vadirivu::UI::UISettings::I().GetShopTabPresets(VodavaVozazu::Config().ShopVersion)[0];
  Wardrobe::Mark(tab.collection, tab.skins[1], Wardrobe::State::ReadyToUnlock);
  auto run = menu->AsyncRun();
  Wait(0.5f);
  EXPECT_TRUE(Hud().ShopBtn->RedDot->IsVisible());
  Wardrobe::Wear(tab.collection, tab.skins[1]);  // whoever has opened the shop
  Wait(0.5f);
  EXPECT_FALSE(Hud().ShopBtn->RedDot->IsVisible());
  menu->Fail();
  Wait(0.5f);
}

/// The same buttons stand above a level that hasn't begun.
TEST_F(MenuOfTheMap, GivesWayToALevel) {
  Play("crossed");
  RemoteConfig::GetConfig<UIConfig>().ShowShopPeriods = {{.FromLevel = info->CurrentLevelNumber}};
  for (std::string name : {"MenuBeforeTap", "MenuBeforeMove"}) {
    bool isTap = name == "MenuBeforeTap";
    auto run = Beside(name.c_str()).AsyncRun();
    Wait(0.5f);
    EXPECT_TRUE(shop->IsActive()) << "it opens by itself";
    shop->isClosed = true;
    Wait(0.5f);
    EXPECT_FALSE(shop->IsActive());
    EXPECT_TRUE(Hud().ShopBtn->IsVisible());
    EXPECT_EQ(Hud().CollectionsBtn->IsVisible(), !isTap);
    EXPECT_EQ(Hud().GameSettingsBar->IsVisible(), !isTap);
    EXPECT_EQ(Hud().TapToPlay->IsVisible(), isTap);
    EXPECT_EQ(Hud().firstClickHandler->IsVisible(), isTap);
    // One menu leaves at a click, the other at Release(2, 0). In both cases the run goes on
    // beneath the level, hence the Fail at the end of the round.
    if (isTap)
      Press(*Hud().firstClickHandler);
    else
      Release(2, 0);
    Wait(0.5f);
    EXPECT_FALSE(Hud().ShopBtn->IsVisible());
    EXPECT_FALSE(Hud().TapToPlay->IsVisible());
    EXPECT_EQ(Hud().LevelCounter->IsVisible(), !isTap);
    EXPECT_FALSE(run.IsDone()) << "the level is played";
    Beside(name.c_str()).Fail();
    Wait(0.5f);
  }
}

TEST_F(MenuOfTheMap, TheShopStaysShutWhenItSellsNothing) {
  Play("crossed");
  RemoteConfig::GetConfig<UIConfig>().ShowShopPeriods = {{.FromLevel = info->CurrentLevelNumber}};
  auto& tabs = Vadirivu::UI::UISettings::I().GetShopTabPresets(VodavaVozazu::Config().ShopVersion);
  // The period is the same as in the test above, so what keeps the shop shut is that each skin of
  // each tab is worn already.
  for (auto& tab : tabs)
    for (int skin : tab.skins) Wardrobe::Wear(tab.collection, skin);
  auto run = Beside("MenuBeforeMove").AsyncRun();
  Wait(0.5f);
  EXPECT_FALSE(shop->IsActive());
  Beside("MenuBeforeMove").Fail();
  Wait(0.5f);
}

struct ToyShop final : ModuleProcessorBase<Idler::Game::Info::IProcessor> {
  // With 4 hammers this is false and with 5 it is true, until the test stores a count other than 0
  // under IdlerLoadsCount; a missing count reads as 0.
  bool CanShowIdlerEnterTutorial() const override {
    return Purse::Get(Currency::Hammers) >= 5 &&
           !SharedData::DI().Resolve<Shared::Saver::IProcessor>().Deserialize<int>(
               SaverKeys::IdlerLoadsCount);
  }
  bool IsCurrentUnlockingBuildingSpawner() const override { return true; }
};

TEST_F(MenuOfTheMap, LeadsToTheToyShopWhenHammersAreThere) {
  SharedData::DI().Register<Idler::Game::Info::IProcessor>(scene->Root().AddChild("Info").Add<ToyShop>());
  auto& button = *Hud().IdlerButton;
  auto& dark = *Hud().backgroundFill;
  auto& dot = *Hud().IdlerButtonRedDot;
  auto* home = button.Object().Parent();
  // Leaves the map and comes back with that many hammers: the old run is failed first, so the
  // offer looks at the purse anew.
  auto open = [&](int hammers) {
    Purse::Set(Currency::Hammers, hammers);
    Beside("OfferToyShop").Fail();
    Wait(0.1f);
    Beside("OfferToyShop").AsyncRun().Forget();
    Wait(0.1f);
  };
  open(4);
  EXPECT_TRUE(button.IsVisible());
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_TRUE(Hud().IdlerButtonLocked->IsActive()) << "he sees why it does nothing";
  open(5);
  EXPECT_FALSE(Hud().IdlerButtonLocked->IsActive());
  EXPECT_TRUE(dark.IsVisible());
  EXPECT_NE(button.Object().Parent(), home);
  open(6);  // the map was left, and he comes back
  Press(button);
  Wait(0.1f);
  EXPECT_TRUE(toyShop->IsActive());
  EXPECT_FALSE(dark.IsVisible());
  EXPECT_EQ(button.Object().Parent(), home);
  saver->Serialize(1, SaverKeys::IdlerLoadsCount);
  toyShop->isClosed = true;
  Wait(0.1f);
  EXPECT_FALSE(dot.IsVisible()) << "he has seen them";
  open(6);
  EXPECT_FALSE(dark.IsVisible());
  EXPECT_FALSE(dot.IsVisible());
  // Six were there at the visit, so six again give no dot and a seventh does.
  open(7);
  EXPECT_TRUE(dot.IsVisible());

  menu->AsyncRun().Forget();
  Wait(0.5f);
  Press(button);
  Press(*Hud().ShopBtn);  // with another finger
  Wait(0.1f);
  // The two buttons belong to different loops, yet just one screen may open: NE on two bools holds
  // when exactly one is active.
  EXPECT_NE(shop->IsActive(), toyShop->IsActive());
  menu->Fail();
  toyShop->isClosed = true;
  Wait(0.1f);
  Beside("OfferToyShop").Fail();
  Wait(0.1f);
  EXPECT_FALSE(button.IsVisible());
}

TEST_F(MenuOfTheMap, AGiftComesEveryFewHours) {
  auto& gift = Template<IAsyncLoop>(Engine::ParseData(R"({ "components": { "Map.Gift": {} } })", "gift"))
                   .Clone(scene->Root());
  double now = 1.7e9;
  // The lambda refers to the local now, so moving now moves the clock, and the clock must be taken
  // away before the test returns.
  DateTime::Clock = [&] { return now; };
  auto state = [] {
    std::string active;
    for (auto* name : {"InactiveLevel", "InactiveTime", "Active"})
      if (Hud().GiftButton->Object().Find(name)->IsActive()) active = name;
    return active;
  };
  auto run = [&](int level) {
    info->CurrentLevelNumber.Set(level);
    gift.Fail();
    Wait(0.1f);
    gift.AsyncRun().Forget();
    Wait(0.5f);
    return state();
  };
  int unlock = Config().GiftButtonUnlockLevelNumber;
  // The gift opens one level after the number in the config: at unlock itself it is still shut.
  EXPECT_EQ(run(unlock), "InactiveLevel");
  EXPECT_EQ(run(unlock + 1), "Active");
  int gems = Purse::Get(Currency::Gems);
  Press(*Hud().GiftButton);
  Wait(0.1f);
  EXPECT_EQ(state(), "InactiveTime");
  EXPECT_EQ(Purse::Get(Currency::Gems), gems + 100);
  EXPECT_EQ(run(unlock + 1), "InactiveTime");
  // One second past twelve hours, 43201 in all. The run isn't restarted, so the button itself has
  // to notice within about a second.
  now += 12 * 3600 + 1;
  Wait(1.1f);
  EXPECT_EQ(state(), "Active");

  // Values that no version has ever written read as a time that is over.
  saver->Serialize(ToolKit::ToBase64(std::string(8, 0) + std::string("\x3\0\0\0", 4)),
                   SaverKeys::GiftBtnState);
  EXPECT_EQ(run(unlock + 1), "Active");
  gift.Fail();
  Wait(0.1f);
  DateTime::Clock = {};
}

}  // namespace Vadirivu::VodavaVozazu::Test
