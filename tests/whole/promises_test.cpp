#include "engine/assets/data.h"
#include "engine/platform/preferences.h"
#include "map/signs.h"
#include "puzzle/level/game.h"
#include "services/progress/converter.h"
#include "services/progress/info.h"

namespace Vadirivu::Sprocklet::Game::WholeGameTest {

using Engine::FrameLoop;
using VodavaVozazu::CollectableType;

/// Signs beside a level tell what lies on it. Some boards have hardly any room for that.
TEST(TheMap, KeepsItsPromises) {
  Engine::Preferences::Get().DeleteAll();
  SharedData::Reset();
  auto scene = std::make_unique<Engine::Scene>();
  Template<>("game.json").Clone(scene->Root());
  for (int i = 0; i < 300; ++i) FrameLoop::Get().RunFrame();  // the game's name

  LevelMenu::SignSettings signs;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("map/signs.json"), signs);
  auto& info = PlayerProgress();
  auto& levels = *SharedData::DI().Resolve<VodavaVozazu::Game::Converter::IProcessor>().level;
  auto& gameplay = *VodavaVozazu::Puzzle().gameplay;
  int promises = 0;
  for (int number = 1; number <= 224; ++number) {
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
      EXPECT_EQ(lies(type), isPromised) << "level " << number;
      promises += isPromised;
    }
  }
  EXPECT_GT(promises, 50);
  scene.reset();
  for (int i = 0; i < 10; ++i) FrameLoop::Get().RunFrame();
  SharedData::Reset();
  Engine::Preferences::Get().DeleteAll();
}

}  // namespace Vadirivu::Sprocklet::Game::WholeGameTest
