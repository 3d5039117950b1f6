#include "debug/screen.h"
#include "older/game.h"
#include "services/progress/info.h"
#include "shell/game.h"
#include "shell/level_player.h"

// From one level to another, from outside of the game's flow: the main loop is stopped, and begins anew.

namespace Vadirivu::Debug {

namespace {

using Progress = VodavaVozazu::Game::Info::IProcessor;

using Change = std::function<void(Progress& info)>;

/// Presses that follow each other before the main loop has stopped all count.
Task<> Restart(Change change) {
  static std::vector<Change> changes;
  Ref<Sprocklet::Game::IProcessor> game(Engine::FindLive<Sprocklet::Game::IProcessor>());
  if (!game->IsInitialized()) co_return;
  changes.push_back(std::move(change));
  if (changes.size() > 1) co_return;
  game->loop->Fail();
  co_await WaitUntil([game] { return !game->loop->IsActive(); });
  for (auto& made : std::exchange(changes, {})) made(SharedData::DI().Resolve<Progress>());
  game->loop->AsyncRun().Forget();
}

/// Below 0 there is no level, and the player stays where he is. All others are allowed: the mode that plays
/// levels knows what follows the last one.
void GoTo(Progress& info, int level) {
  if (level >= 0) {
    info.CurrentLevelNumber.Set(level);
    info.LastUnlockedLevelNumber.Set(level);
  }
  info.ChallengeID.Set(-1);
}
void GoBy(int levels) {
  Restart([levels](auto& info) { GoTo(info, info.CurrentLevelNumber + levels); }).Forget();
}

/// Plays the level to its win, so that testers can see what comes after it.
Task<> Win() {
  DebugScreen::Get().CloseDebugMenu();
  for (; auto* player = Sprocklet::LevelPlayer::Current(); co_await NextFrame()) co_await player->Move();
}

const Rows levelRows("Level", [](Page& page) {
  page.Button("Win it", [] { Win().Forget(); });
  if (&Older::Game::Get() != &None<Older::Game>()) return;  // it has a page of its own
  page.Button("Previous", [] { GoBy(-1); });
  page.Button("Reload", [] { Restart([](auto&) {}).Forget(); });
  page.Button("Next", [] { GoBy(1); });
  page.Number(
      "Go to level", [] { return SharedData::DI().Resolve<Progress>().CurrentLevelNumber.Value(); },
      [](int level) { Restart([=](auto& info) { GoTo(info, level); }).Forget(); });
});

}  // namespace

}  // namespace Vadirivu::Debug
