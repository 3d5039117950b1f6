#include "puzzle/level/game.h"

#include <unistd.h>

#include <fstream>

#include "engine/assets/data.h"
#include "engine/platform/preferences.h"
#include "engine/script/script.h"
#include "puzzle/level/level_queries.h"
#include "shell/sequence.h"

namespace Vadirivu::Sprocklet::Game::WholeGameTest {

using Engine::FrameLoop;

std::string broken, how;  // the loop that breaks once, and in which way

/// Stands before a loop of the puzzle.
class Saboteur final : public AsyncLoopProcessorBase<AsyncLoop::IProcessor> {
  IAsyncLoop& Real() const {
    for (auto* mode : Engine::Scene::All().back()->Root().All<Mode::IProcessor>())
      for (auto& [id, loop] : mode->loops)
        if (id == GetID() && &*loop != this) return *loop;
    return None<IAsyncLoop>();
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (ID::NameOf(GetID()) != broken) co_return co_await Real().AsyncRun();
    broken.clear();
    if (how == "throws") throw std::runtime_error("sabotage");
    co_return how == "fails" ? LoopResult::Failed : LoopResult::Success;
  }
  void OnFail() override { Real().Fail(); }
};
static const NamedComponent<Saboteur> saboteur("Test.Saboteur");

/// Each way in two halves, so that several programs can share the work.
class WholeGame : public testing::TestWithParam<std::tuple<std::string, int>> {};
INSTANTIATE_TEST_SUITE_P(, WholeGame,
                         testing::Combine(testing::Values("throws", "fails", "ends at once"),
                                          testing::Values(0, 1)));

TEST_P(WholeGame, IsPlayableAgainWhateverBreaks) {
  auto [way, half] = GetParam();
  Sequence::Settings level;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("puzzle/sequences/level.json"), level);
  reader.Finish();
  std::erase_if(level.elements,
                [](auto& element) { return element.loop.Name().ends_with("Splash"); });  // the shell's own
  Engine::Preferences::Get().DeleteAll();
  SharedData::Reset();
  auto scene = std::make_unique<Engine::Scene>();
  Template<>("game.json").Clone(scene->Root());
  // Of two loops with one name the first one plays.
  auto& first = *scene->Root().All<Mode::IProcessor>().at(0);
  for (auto& element : level.elements)
    first.loops.emplace(first.loops.begin(), element.loop,
                        scene->Root().AddChild("Saboteur").Add<Saboteur>());

  auto folder = testing::TempDir() + std::to_string(getpid());
  auto file = folder + "solve.txt", onwards = folder + "onwards.txt";
  std::ofstream(file) << "solve";
  std::ofstream(onwards) << "touch 0";
  auto& puzzle = Engine::FindLive<VodavaVozazu::Game::IProcessor>();
  auto isPlayable = [&] {
    static const ID play("PlayLevel");
    return VodavaVozazu::LevelExtensions::HasActiveRubbers(*puzzle.gameplay->level) &&
           (*puzzle.loops.Find(play))->IsActive();
  };
  for (auto i = static_cast<std::size_t>(half); i < level.elements.size(); i += 2) {
    auto loop = level.elements[i].loop.Name();
    broken = loop, how = way;
    auto& info = SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
    for (auto* number : {&info.LastUnlockedLevelNumber, &info.CurrentLevelNumber})
      number->Set(3);  // before levels of another kind, which have loops of their own
    int frames = 0;
    // A level that has lost its end before may pass a loop by.
    for (int level = 0; !broken.empty() && level < 2; ++level) {
      auto solving = Engine::Script::Play(file);
      while (!solving.IsDone()) FrameLoop::Get().RunFrame();
      EXPECT_EQ(solving.await_resume(), "") << loop << " " << way;
      // Until the player has a level for a second. The map may come before it.
      frames = 0;
      auto going = Engine::Script::Play(onwards);
      for (int all = 0, playable = 0; playable < 60 && all < 1200; frames += broken.empty(), ++all) {
        FrameLoop::Get().RunFrame();
        playable = broken.empty() && isPlayable() ? playable + 1 : 0;
        if (going.IsDone()) going = Engine::Script::Play(onwards);
      }
      while (!going.IsDone()) FrameLoop::Get().RunFrame();
    }
    EXPECT_EQ(broken, "") << "never asked";
    EXPECT_LT(frames - 60, way == "ends at once" ? 240 : 90) << loop << " " << way;
  }
  scene.reset();
  for (int i = 0; i < 10; ++i) FrameLoop::Get().RunFrame();
  SharedData::Reset();
  Engine::Preferences::Get().DeleteAll();
}

}  // namespace Vadirivu::Sprocklet::Game::WholeGameTest
