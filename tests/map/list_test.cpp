/*
 * Opens the level menu through the OpenMap loop in its two forms, a list and a climbing map, and
 * checks what is shown and how it closes. level_menu in the config picks the form: 2 for the list,
 * 1 for the map. Each test starts a run, looks at the screen after some frames, and ends the run
 * by Fail or by the start button.
 */
#include "../puzzle/hud/above_a_level.h"
#include "engine/ui/line.h"
#include "main_loop.h"
#include "map/map.h"
#include "map/signs.h"
#include "ui/screens/level_screens.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu::Test {

using UI::SubElements::LevelMap::LevelMapElementView;

class BetweenLevels : public AboveALevel {
 protected:
  BetweenLevels() : AboveALevel("map/map.json") {
    Engine::Screen::Get().Resize({540, 960});
    for (auto& [id, loop] : mode->loops) mainLoop.loops.push_back(*loop);
    SharedData::DI().Register<Sprocklet::Game::MainLoop::IProcessor>(mainLoop);
    kit.gameConfig["level_menu"] = 2;
    OmbKit::Use(&kit);
    info->LastUnlockedLevelNumber.Set(20);
    info->CurrentLevelNumber.Set(20);
  }
  auto Levels() const { return menu.LevelMap->Object().All<LevelMapElementView>(); }
  static std::string NumberOf(const LevelMapElementView& level) {
    for (auto* text : level.Object().All<Engine::Label>(false)) return text->text;
    return "";
  }

  OmbKit kit;
  MainLoop& mainLoop = scene->Root().AddChild("Main").Add<MainLoop>();
  LevelMenuScreen& menu = UIMain::Get().GetWindow<LevelMenuScreen>();
};

TEST_F(BetweenLevels, AListShowsThoseNearThePlayersUntilHePlays) {
  auto run = Beside("OpenMap").AsyncRun();
  Wait(0.5f);
  ASSERT_TRUE(menu.LevelMap->IsLive());
  auto levels = Levels();
  // With level 20 unlocked the list runs from 20 - 12 = 8 to 20 + 19 = 39, which makes 32. Index
  // 12 is therefore level 20, and index 13 the first locked one.
  ASSERT_EQ(levels.size(), 32u);
  EXPECT_EQ(NumberOf(*levels[0]), "8");
  EXPECT_EQ(NumberOf(*levels.back()), "39");
  for (int i : {0, 12, 13}) {
    auto& root = *levels[static_cast<std::size_t>(i)]->Object().Find("Root");
    EXPECT_EQ(root.Find("UnlockedView")->IsActive(), i <= 12) << i;
    EXPECT_EQ(root.Find("LockedView")->IsActive(), i > 12) << i;
  }
  auto lines = menu.LevelMap->Object().All<Engine::Line>();
  ASSERT_EQ(lines.size(), 31u);
  EXPECT_EQ(lines[0]->color, lines[11]->color);
  // lines[11] leads from 19 to 20 and lines[12] from 20 to 21, so the colour changes right after
  // the player's level.
  EXPECT_NE(lines[11]->color, lines[12]->color);
  EXPECT_EQ(saver->Deserialize(SaverKeys::LastAnimatedUnlockedLevel, -1), 20);

  // The player's level is in view, as large as it gets, and those above are smaller.
  auto sizeOf = [&](int i) { return levels[static_cast<std::size_t>(i)]->Object().transform.LocalScale().x; };
  EXPECT_GT(sizeOf(12), 0.95f);
  EXPECT_LT(sizeOf(18), sizeOf(14));
  menu.LevelMap->ScrollRect().SetPosition({0, 0});
  EXPECT_LT(sizeOf(12), 0.8f) << "it has gone up";

  static_cast<Engine::PointerListener&>(*menu.StartLevelBtn).PointerClick({});
  Wait(2);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(menu.LevelMap->IsLive());

  info->LastUnlockedLevelNumber.Set(3);
  auto next = Beside("OpenMap").AsyncRun();
  Wait(0.1f);
  EXPECT_EQ(NumberOf(*Levels()[0]), "1");
  // 3 - 12 would lie below the first level, so the list starts at 1 and ends at 3 + 19 = 22.
  EXPECT_EQ(Levels().size(), 22u);
  Beside("OpenMap").Fail();
  Wait(0.1f);
}

TEST_F(BetweenLevels, TheListHasAPictureForEachSign) {
  Sprocklet::LevelMenu::SignSettings settings;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("map/signs.json"), settings);
  auto run = Beside("OpenMap").AsyncRun();
  Wait(0.5f);
  auto& signs = *Levels()[0]->signs;
  for (auto& sign : settings.flagsToSignsId) {
    // Without the reset the picture of the sign before could still be active and hide a missing
    // one.
    signs.ResetSigns();
    signs.SetSign(sign.skinId);
    EXPECT_TRUE(std::ranges::any_of(signs.Object().Children(), [](auto& picture) {
      return picture->IsActive();
    })) << sign.skinId;
  }
  Beside("OpenMap").Fail();
  Wait(0.1f);
}

/// Otherwise it would take the camera back from the level that is played then.
TEST_F(BetweenLevels, AMapThatIsClosedWhileItClimbsStaysClosed) {
  kit.gameConfig["level_menu"] = 1;
  auto run = Beside("OpenMap").AsyncRun();
  auto& map = SharedData::DI().Resolve<Sprocklet::LevelMenu::IProcessor>();
  Wait(0.9f);
  // The last shown level isn't stored yet, so the map climbs from 19 to 20, and 0.9 seconds catch
  // it on the way.
  EXPECT_GT(map.progressChanger->CurrentProgress(), 19.1f);
  EXPECT_LT(map.progressChanger->CurrentProgress(), 19.9f);
  Beside("OpenMap").Fail();
  // Long enough for a climb that hadn't been stopped to show itself: the progress would no longer
  // be 1.
  Wait(1);
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(map.progressChanger->CurrentProgress(), 1);
  EXPECT_TRUE(map.fabric->Elements().empty());
  EXPECT_EQ(saver->Deserialize(SaverKeys::LastAnimatedUnlockedLevel, -1), -1) << "it is shown next time";
}

// Waits until it is failed from outside, so it closes exactly when the test says so.
struct OpenShop final : Loop {
  Task<> Run(AsyncTokenEXT t) override { co_await Forever(t); }
};

TEST_F(BetweenLevels, WhatWaitsForTheMapAlsoWaitsForItsShop) {
  using namespace Tornquil::RemoteConfig;
  auto& shop = scene->Root().AddChild("Shop").Add<OpenShop>();
  shop.SetID(ID("Shop"));
  shop.Init({});
  mainLoop.loops.push_back(shop);
  RemoteConfig::GetConfig<UIConfig>().ShowShopPeriods = {{.FromLevel = info->CurrentLevelNumber}};
  for (int map : {1, 2}) {
    kit.gameConfig["level_menu"] = map;
    // Clears what the first round may have stored; the second has to start as if the shop had not
    // opened at this level.
    saver->Serialize(-1, SaverKeys::ShopOpenedLevel);
    auto run = Beside("OpenMap").AsyncRun();
    Wait(0.5f);
    EXPECT_TRUE(shop.IsActive()) << map;
    EXPECT_TRUE(InputBlock::IsAny()) << map;
    shop.Fail();
    Wait(0.1f);
    EXPECT_FALSE(InputBlock::IsAny()) << map;
    Beside("OpenMap").Fail();
    Wait(0.1f);
  }
}

}  // namespace Vadirivu::VodavaVozazu::Test
