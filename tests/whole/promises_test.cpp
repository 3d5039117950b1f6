/*
 * Starts the whole game afresh for each test and checks what the map tells a player in advance.
 * One test looks for faults in the order of levels and lets Deal mend an order spoilt on purpose;
 * the other loads board after board and compares the signs beside a level with the things that lie
 * on it. Preferences and shared data are cleared before the scene is built and again after it is
 * gone.
 */
#include "../../tools/deal/facts.h"
#include "engine/assets/data.h"
#include "engine/platform/preferences.h"
#include "map/signs.h"
#include "puzzle/level/game.h"
#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::Sprocklet::Game::WholeGameTest {

using Engine::FrameLoop;
using VodavaVozazu::CollectableType;

class TheMap : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Preferences::Get().DeleteAll();
    SharedData::Reset();
    _scene = std::make_unique<Engine::Scene>();
    Template<>("game.json").Clone(_scene->Root());
    for (int i = 0; i < 300; ++i) FrameLoop::Get().RunFrame();  // the game's name
  }
  void TearDown() override {
    _scene.reset();
    for (int i = 0; i < 10; ++i) FrameLoop::Get().RunFrame();
    SharedData::Reset();
    Engine::Preferences::Get().DeleteAll();
  }

 private:
  std::unique_ptr<Engine::Scene> _scene;
};

TEST_F(TheMap, BringsBoardsBackInAnotherOrder) {
  auto list = LevelOrder::ReadList();
  for (auto& fault : LevelOrder::FindFaults(list))
    ADD_FAILURE() << LevelOrder::Tell(list, fault) << " (`tools/run levels deal` mends that)";

  // Turning the last round around spoils this local list, which shows that FindFaults notices;
  // Deal must then mend the same list in place.
  std::ranges::reverse(list.order.end() - LevelOrder::round, list.order.end());
  EXPECT_FALSE(LevelOrder::FindFaults(list).empty());
  EXPECT_TRUE(LevelOrder::Deal(list));
  EXPECT_TRUE(LevelOrder::FindFaults(list).empty());
}

/// Signs beside a level tell what lies on it. Some boards have hardly any room for that.
TEST_F(TheMap, KeepsItsPromises) {
  LevelMenu::SignSettings signs;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("map/signs.json"), signs);
  auto& info = PlayerProgress();
  auto& levels = *SharedData::DI().Resolve<VodavaVozazu::Game::Converter::IProcessor>().level;
  auto& gameplay = *VodavaVozazu::Puzzle().gameplay;
  int promises = 0;
  int count = static_cast<int>(
      Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::RemoteSequencesConfig>()
          .LevelSequence.size());
  for (int number = 1; number <= count; ++number) {
    // A number without flags counts as a plain level.
    auto flags = levels.ToFlags(number).value_or(Sprackle::LevelFlags::None);
    if (Has(flags, Sprackle::LevelFlags::ZipLevel)) continue;
    info.LastUnlockedLevelNumber.Set(number);
    info.CurrentLevelNumber.Set(number);
    gameplay.loader->UnloadImmediately();
    gameplay.loader->LoadImmediately(levels.ToGameplayID(number));
    auto seen = LevelMenu::SignsOf(number, signs, false).mechanics;
    auto lies = [&](CollectableType type) {
      return std::ranges::any_of(VodavaVozazu::Board().collectables,
                                 [=](auto& thing) { return thing->Type() == type; });
    };
    for (auto [type, sign] :
         {std::pair(CollectableType::Key, signs.keySkinId), {CollectableType::Jigsaw, signs.puzzleSkinId}}) {
      bool isPromised = std::ranges::count(seen, sign) > 0;
      // Compared both ways: a key without its sign fails just like a sign without its key.
      EXPECT_EQ(lies(type), isPromised) << "level " << number;
      promises += isPromised;
    }
  }
  // A level with both signs counts twice. Without this floor the test would also pass if no board
  // had a key or jigsaw and no sign were shown.
  EXPECT_GT(promises, 50);
}

}  // namespace Vadirivu::Sprocklet::Game::WholeGameTest
