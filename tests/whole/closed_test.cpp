/*
 * Plays levels by script and gathers the save file whenever its text has changed after a frame,
 * then starts the game again from every gathered save and compares what the player ends up with.
 * So each save stands for a game closed at that moment, whose reward must be neither lost nor
 * doubled. Begin ends the game before, puts the save in place and opens it before it builds the
 * scene.
 */
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/script/script.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/mode.h"

namespace Vadirivu::Sprocklet::Game::WholeGameTest {

using Engine::FrameLoop;

/// Between two saves nothing else can happen to a player, so each of them stands for all moments until the next.
class ClosedAtAnyMoment : public testing::TestWithParam<int> {
 protected:
  ClosedAtAnyMoment() { std::filesystem::create_directories(_folder); }
  ~ClosedAtAnyMoment() override {
    End();
    Engine::Preferences::Get().Open("");
    Engine::Preferences::Get().DeleteAll();
    std::filesystem::remove_all(_folder);
  }

  void Begin(const std::string& saved, const char* game = "game.json") {
    End();
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    if (!saved.empty()) std::ofstream(_save) << saved;
    Engine::Preferences::Get().Open(_save);
    _scene.emplace();
    Template<>(game).Clone(_scene->Root());
  }
  void End() {
    // The scene goes first, then ten frames run without it, and the shared data is reset last.
    // Begin calls this too, even when no scene stands yet; the reset does nothing then.
    _scene.reset();
    for (int i = 0; i < 10; ++i) FrameLoop::Get().RunFrame();
    SharedData::Reset();
  }
  void Play(const std::string& commands, const std::function<void()>& eachFrame = [] {}) {
    auto file = _folder + "/script.txt";
    std::ofstream(file) << commands;
    auto playing = Engine::Script::Play(file);
    while (!playing.IsDone()) {
      // The watcher runs after a whole frame, so of two saves within one frame it sees the later
      // one.
      FrameLoop::Get().RunFrame();
      eachFrame();
    }
    EXPECT_EQ(playing.await_resume(), "");
  }
  std::string Saved() const { return Engine::ReadFile(_save).value_or(""); }
  static int Level() {
    return SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>().CurrentLevelNumber;
  }
  static std::pair<int, int> Balance() { return {Purse::Get(Currency::Gems), Purse::Get(Currency::Hammers)}; }

 private:
  std::string _folder = testing::TempDir() + "closed" + std::to_string(getpid()), _save = _folder + "/save";
  std::optional<Engine::Scene> _scene;
};
// A full skin bar, waiting hammers, zips.
INSTANTIATE_TEST_SUITE_P(, ClosedAtAnyMoment, testing::Values(9, 15, 18));

TEST_P(ClosedAtAnyMoment, AWinIsPaidOnce) {
  Begin("");
  Play("until playing 0 20\nlevel " + std::to_string(GetParam()));
  auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
  if (GetParam() == 15) saver.Serialize(12, SaverKeys::IdlerRewardScreenHammers);
  // Written now, so that the first save gathered is from before the win and holds the waiting
  // hammers.
  saver.Save();

  std::vector<std::string> saves{Saved()};
  Play("win film\npress RewardedButton\nwait 3.2\npress AdRewardButton\ntouch 0", [&] {
    if (auto saved = Saved(); saved != saves.back()) saves.push_back(saved);
  });
  auto withFilm = Balance();
  EXPECT_EQ(Level(), GetParam() + 1);

  std::optional<std::pair<int, int>> without;
  bool hasSeenFilm = false;
  for (auto& saved : saves) {
    Begin(saved);
    Play("touch 0");
    if (Level() == GetParam()) Play("solve");
    EXPECT_EQ(Level(), GetParam() + 1);
    // The first save is from before the win and is solved without the film, so its balance is what
    // a plain win pays.
    if (!without) without = Balance();
    // Once a save holds this mark, all later ones must end with the film's balance too, so the
    // flag is never taken back.
    hasSeenFilm |= saved.find("Win%20") != std::string::npos;
    EXPECT_EQ(Balance(), hasSeenFilm ? withFilm : *without) << &saved - &saves[0] << " of " << saves.size();
  }
  EXPECT_GT(withFilm.first, without->first);
  EXPECT_EQ(withFilm.second, without->second);
}

struct OlderGameClosed : ClosedAtAnyMoment {};
INSTANTIATE_TEST_SUITE_P(, OlderGameClosed, testing::Values(0));

TEST_P(OlderGameClosed, EachLevelPaysOnce) {
  constexpr auto older = "older/game.json";
  Begin("", older);
  std::vector<std::string> saves{Saved()};
  Play("wait 4\nwin\nuntil visit stretch 20\nwait 1\nstretch\npress Next\nuntil olderLevel 1 20\nwait 2",
       [&] {
         if (auto saved = Saved(); saved != saves.back()) saves.push_back(saved);
       });
  EXPECT_GT(saves.size(), 5u);
  for (auto& saved : saves) {
    Begin(saved, older);
    Play("wait 4\nsolve 1");
    // Ten gems for each level counted: with LEVEL_NUMBER at 1 there must be 10, and a level paid
    // twice would show 20.
    EXPECT_EQ(Balance().first, 10 * Engine::Preferences::Get().Int("LEVEL_NUMBER"))
        << &saved - &saves[0] << " of " << saves.size();
  }
}

}  // namespace Vadirivu::Sprocklet::Game::WholeGameTest
