#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/script.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/remote/remote_config.h"
#include "shell/level_player.h"
#include "ui/screens/level_screens.h"

// How scripts play levels of any kind.

namespace Vadirivu::Sprocklet {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::ToNumber,
    Engine::Script::WaitFor, Engine::Script::Words;

static std::vector<LevelPlayer*>& Players() {
  static std::vector<LevelPlayer*> players;
  return players;
}
LevelPlayer::LevelPlayer() {
  Players().push_back(this);
}
LevelPlayer::~LevelPlayer() {
  std::erase(Players(), this);
}
LevelPlayer* LevelPlayer::Current() {
  auto found = std::ranges::find_if(Players(), &LevelPlayer::IsPlaying);
  return found == Players().end() ? nullptr : *found;
}

namespace {

auto& Progress() {
  return SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
}
/// The level that waits for the player, or -1.
int PlayedLevel() {
  return LevelPlayer::Current() ? Progress().CurrentLevelNumber.Value() : -1;
}
/// One step of a touch on the button of the map, whenever it is there.
void PressPlay() {
  static bool isDown = false;
  auto& input = Engine::Input::Get();
  if (std::exchange(isDown, false)) return input.Release(0);
  auto& button = *UIMain::Get().GetWindow<LevelMenuScreen>().StartLevelBtn;
  if (!button.IsVisible()) return;
  auto place =
      Engine::Canvas::Of(button.Object()).ToScreen(button.Object().Get<Engine::Rectangle>().Center());
  auto& hits = Engine::RaycastUi(place);
  if (hits.empty() || hits[0].object != &button.Object()) return;
  input.Press(0, place);
  isDown = true;
}
/// On the map, by the way that leads to it.
Task<> WaitForLevel() {
  return WaitFor(
      [] {
        if (!LevelPlayer::Current()) PressPlay();
        return LevelPlayer::Current();
      },
      20, "no level is being played");
}
Task<> WaitForEnd(const char* failure) {
  return WaitFor([] { return !LevelPlayer::Current(); }, 10, failure);
}

Task<> Touch(Words words) {
  co_await WaitForLevel();
  for (float i = ToNumber(words[0]); i > 0; --i)
    if (auto* player = LevelPlayer::Current()) co_await player->Move();
}
const Command touch("touch", "MOVES: so many, each of which brings the level nearer to its end", Touch);

Task<> Solve(Words words) {
  for (float i = words.empty() ? 1 : ToNumber(words[0]); i > 0; --i) {
    double latest = Engine::FrameLoop::Get().Now() + 300;
    for (bool isWon = false; !isWon;) {
      co_await WaitForLevel();
      auto* player = LevelPlayer::Current();
      while (player->IsPlaying()) {
        if (Engine::FrameLoop::Get().Now() > latest) throw Failure("touches don't win the level");
        co_await player->Move();
      }
      isWon = player->IsWon();
    }
  }
}
const Command solve("solve", "[LEVELS]: touches what wins the level, or so many of them", Solve);

Task<> Restart(Words) {
  co_await WaitForLevel();
  auto middle = Engine::Screen::Get().Size() / 2.f;
  co_await WaitFor([=] { return !Engine::IsOverUi(middle); }, 10, "something covers the level");
  if (auto* player = LevelPlayer::Current()) player->Restart();
  co_await WaitForEnd("the level doesn't end");
  co_await WaitFor([] { return LevelPlayer::Current(); }, 10, "the level doesn't begin again");
}
const Command restart("restart", "begins the level anew, as the restart button does", Restart);

int FindLevel(const std::string& name) {
  auto& levels =
      Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::RemoteSequencesConfig>()
          .LevelSequence;
  auto place = std::ranges::find(levels, name, &Sprackle::LevelModel::Name);
  return place == levels.end() ? static_cast<int>(ToNumber(name))
                               : static_cast<int>(place - levels.begin()) + 1;
}

Task<> GoToLevel(Words words) {
  co_await WaitForLevel();
  auto& info = Progress();
  int level = FindLevel(words[0]);
  info.LastUnlockedLevelNumber.Set(std::max(info.LastUnlockedLevelNumber.Value(), level));
  info.CurrentLevelNumber.Set(level);
  info.Save();
  co_await Restart({});
}
const Command goToLevel("level", "NAME: goes to a level by its name or number, and unlocks it", GoToLevel);

const Fact level("level", [] { return std::to_string(Progress().CurrentLevelNumber); });
const Fact playing("playing", [] { return std::to_string(PlayedLevel()); }, PressPlay);
const Fact unlocked("unlocked", [] { return std::to_string(Progress().LastUnlockedLevelNumber); });
const Fact gems("gems", [] { return std::to_string(Purse::Get(Currency::Gems)); });

}  // namespace

}  // namespace Vadirivu::Sprocklet
