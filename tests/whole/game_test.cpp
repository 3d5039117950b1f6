#include "puzzle/level/game.h"

#include <fstream>

#include "engine/assets/data.h"
#include "engine/platform/preferences.h"
#include "engine/platform/script.h"
#include "puzzle/level/level_queries.h"
#include "shell/sequence.h"

namespace Vadirivu::Sprocklet::Game::WholeGameTest {

using Engine::FrameLoop;

std::string broken, how;  // what breaks once, and in which way

/// Stands before a loop of the puzzle.
class Saboteur final : public AsyncLoopProcessorBase<AsyncLoop::IProcessor> {
  IAsyncLoop& Real() const { return **VodavaVozazu::Puzzle().loops.Find(ID(ID::NameOf(GetID()))); }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (ID::NameOf(GetID()) != broken) co_return co_await Real().AsyncRun();
    broken.clear();
    if (how == "throws") throw std::runtime_error("sabotage");
    co_return how == "fails" ? LoopResult::Failed : LoopResult::Success;
  }
  void OnFail() override { Real().Fail(); }
};
static const NamedComponent<Saboteur> saboteur("Test.Saboteur");

TEST(WholeGame, IsPlayableAgainWhateverBreaks) {
  Sequence::Settings level;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("puzzle/sequences/level.json"), level);
  reader.Finish();
  std::erase_if(level.elements,
                [](auto& element) { return element.loop.Name().ends_with("Splash"); });  // the shell's own
  std::string saboteurs;
  for (auto& element : level.elements)
    saboteurs += fmt::format(R"(, "{}": {{ "Test.Saboteur": {{}} }})", element.loop.Name());
  Engine::Preferences::Get().DeleteAll();
  SharedData::Reset();
  auto scene = std::make_unique<Engine::Scene>();
  Template<>(
      Engine::ParseData(
          // Of two loops with one name the first one plays.
          R"({ "template": "game.json", "children": [{ "name": "Shell", "components": { "Shell.Game": { "modes": [
    { "Mode": { "loops": { "ColorSplash": { "Shell.SplashColorLoad": {} }, "Splash": { "Shell.UISplash": {} })" +
              saboteurs + R"(} } }, "Puzzle"] } } }] })",
          "game"))
      .Clone(scene->Root());

  auto file = testing::TempDir() + "solve.txt";
  std::ofstream(file) << "solve";
  auto& puzzle = Engine::FindLive<VodavaVozazu::Game::IProcessor>();
  auto isPlayable = [&] {
    static const ID play("PlayLevel");
    return VodavaVozazu::LevelExtensions::HasActiveRubbers(*puzzle.gameplay->level) &&
           (*puzzle.loops.Find(play))->IsActive();
  };
  for (auto& element : level.elements)
    for (std::string way : {"throws", "fails", "ends at once"}) {
      auto loop = element.loop.Name();
      broken = loop, how = way;
      auto solving = Engine::Script::Play(file);
      while (!solving.IsDone()) FrameLoop::Get().RunFrame();
      EXPECT_EQ(solving.await_resume(), "") << loop << " " << way;
      // Until the player has a level for a second.
      int frames = 0, playable = 0;
      for (; playable < 60 && frames < 600; frames += broken.empty()) {
        FrameLoop::Get().RunFrame();
        playable = broken.empty() && isPlayable() ? playable + 1 : 0;
      }
      EXPECT_LT(frames - 60, way == "ends at once" ? 240 : 60) << loop << " " << way;
    }
  scene.reset();
  for (int i = 0; i < 10; ++i) FrameLoop::Get().RunFrame();
  SharedData::Reset();
  Engine::Preferences::Get().DeleteAll();
}

}  // namespace Vadirivu::Sprocklet::Game::WholeGameTest
