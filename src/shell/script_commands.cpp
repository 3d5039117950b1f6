/*
 * Lets scripts play the game by moves and simulated touches, and tells them numbers such as the
 * current level or the gems. Level players enter themselves in a shared list, from which
 * LevelPlayer::Current picks the one whose turn it is. WaitForLevel clears the way to a board by
 * tapping what FindWayOn finds, and the commands that win, restart or change levels build on it.
 * They are coroutines that run over many frames and throw Failure when a deadline passes, so what
 * was true before a co_await may not be true after it. Wanderer presses at random instead and
 * checks the purse as it goes.
 */
#include <malloc.h>

#include <map>
#include <random>
#include <ranges>

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"
#include "engine/ui/pointer.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/remote/remote_config.h"
#include "services/sound/sounds.h"
#include "shell/level_player.h"
#include "shell/main_loop.h"
#include "toolkit/date_time.h"
#include "ui/hud/game_hud.h"
#include "ui/views/input_manager.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/tutorial_hands.h"

// How scripts play levels of any kind.

namespace Vadirivu::Sprocklet {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::ToNumber,
    Engine::Script::WaitFor, Engine::Script::Words;

// Built at the first call, so a player may register while other statics are still being set up.
// The list doesn't own the players: their destructor takes them out.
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
/// Things that cover a level come first.
LevelPlayer* LevelPlayer::Current() {
  // The first round looks for a player that is no level, the second for a level. Within a round,
  // the one constructed first wins.
  for (bool isLevel : {false, true})
    for (auto* player : Players())
      if (player->IsLevel() == isLevel && player->IsPlaying()) return player;
  return nullptr;
}

namespace {

// Null also while something else is played on top of a level that is still playing, since Current
// prefers that.
LevelPlayer* PlayedOne() {
  auto* player = LevelPlayer::Current();
  return player && player->IsLevel() ? player : nullptr;
}
/// The level that waits for the player, or -1.
int PlayedNumber() {
  return PlayedOne() ? PlayerProgress().CurrentLevelNumber.Value() : -1;
}
// The place is in screen coordinates and was taken when the button was found. If the layout moves
// afterwards, the button has to be found again.
struct Button {
  ClickableView* view;
  Vector2 place;
};
/// Those that a finger can press now.
std::vector<Button> FindButtons(SceneObject& parent) {
  std::vector<Button> found;
  for (auto* button : parent.All<ClickableView>(false)) {
    if (!button->IsVisible() || !button->IsInteractable()) continue;
    auto place = Engine::Canvas::Of(button->Object()).ToScreen(button->Rect->Center());
    // The topmost hit at the button's centre must belong to the button itself. One that lies under
    // a popup is visible and interactable, but is left out here.
    auto& hits = Engine::RaycastUi(place);
    if (!hits.empty() && &hits[0].object->Nearest<ClickableView>() == button)
      found.emplace_back(button, place);
  }
  return found;
}
/// Where a button is that leads on: the one that closes the topmost screen with buttons, or else its lowest,
/// which takes the least time.
std::optional<Button> FindWayOn(const std::vector<ClickableView*>& pressed = {}) {
  // Where a hand points, nothing else takes touches.
  bool isTaught = UIMain::Get().GetWindow<TutorialHands>().tinyHandLeft->IsVisible();
  // From the last screen to the first, as later ones are taken to lie on top. A screen that is
  // left without buttons after the filter gives way to the one below it.
  for (auto& screen : std::views::reverse(UIMain::Get().screens)) {
    // Screens that are there from the start don't block the way, so their buttons count only while
    // the hand points at something.
    if (screen->Current().ShowOnInit && !isTaught) continue;
    if (!screen->Current().IsVisible()) continue;
    auto buttons = FindButtons(screen->Object());
    std::erase_if(buttons, [&](auto& button) {
      return dynamic_cast<AdsButton*>(button.view) || std::ranges::count(pressed, button.view);
    });
    if (buttons.empty()) continue;
    auto isClose = [](auto& button) { return button.view->Object().Name().starts_with("Close"); };
    auto close = std::ranges::find_if(buttons, isClose);
    if (close != buttons.end()) return *close;
    // The smallest y is the lowest on the screen: of buttons at 200 and 900, the one at 200 is
    // taken.
    return std::ranges::min(buttons, {}, [](auto& button) { return button.place.y; });
  }
  auto& area = *Hud().firstClickHandler;  // there the first touch only begins the level
  return area.IsVisible() ? std::optional(Button{&area, Engine::Screen::Get().Size() / 2.f}) : std::nullopt;
}

/// Not before it would be heard: some buttons wait for a resting finger.
void Tap(const Button& button) {
  // A sleeping button is skipped without a word, so callers try again in a later frame or ask
  // IsAwake themselves.
  if (!Engine::IsAwake(button.view->Object())) return;
  Engine::Input::Get().Press(0, button.place);
  Engine::Input::Get().Release(0);
}

/// Somebody may have pressed for one, and it covers all else.
bool IsFilmPlaying() {
  return std::ranges::any_of(UIMain::Get().screens, [](auto& screen) {
    return screen->Object().Name() == "SimulatedAd" && screen->Current().IsVisible();
  });
}

/// Gets past everything that comes before the level: closes screens, also those over it, and waits for the
/// rest.
Task<> WaitForLevel() {
  // One deadline of 60 seconds for the whole way, however many screens are closed on it.
  double latest = Engine::FrameLoop::Get().Now() + 60;
  auto middle = Engine::Screen::Get().Size() / 2.f;
  while (!PlayedOne() || Engine::IsOverUi(middle)) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("no level is being played");
    // What is played between levels is moved on instead of tapped away. While a film covers it,
    // the taps below have to close that first.
    if (auto* between = LevelPlayer::Current(); between && !between->IsLevel() && !IsFilmPlaying()) {
      co_await between->Move();
      continue;
    }
    if (auto button = FindWayOn()) Tap(*button);
    // One frame passes in any case, or the outer loop could spin without giving the game a chance
    // to change. Without a player it waits 15 frames before the next tap; as soon as there is one,
    // it looks again at once.
    for (int i = 0; i < 15 && (i == 0 || !LevelPlayer::Current()); ++i) co_await NextFrame();
  }
}

Task<> Touch(Words words) {
  co_await WaitForLevel();
  // Counts down in floats, so 2.5 makes three moves (2.5, 1.5, 0.5). A move for which no level is
  // being played is dropped, not made up for.
  for (float i = ToNumber(words[0]); i > 0; --i)
    if (auto* player = PlayedOne()) co_await player->Move();
}
const Command touch("touch", "MOVES: so many, each of which brings the level nearer to its end", Touch);

Task<> Win() {
  // The 300 seconds are for the moves of all rounds together; each WaitForLevel has its own limit
  // besides.
  double latest = Engine::FrameLoop::Get().Now() + 300;
  for (bool isWon = false; !isWon;) {
    co_await WaitForLevel();
    auto* player = PlayedOne();
    // Stops also when something comes to cover the board. Then isWon stays false, and the next
    // round clears the way and plays on.
    while (player && player->IsPlaying() && !Engine::IsOverUi(Engine::Screen::Get().Size() / 2.f)) {
      if (Engine::FrameLoop::Get().Now() > latest) throw Failure("touches don't win the level");
      co_await player->Move();
    }
    isWon = player && player->IsWon();
  }
}
/// Its screen is the same after each level. There need not be one.
Task<> TakePayment() {
  auto screen = std::ranges::find(UIMain::Get().screens, "LevelComplete",
                                  [](auto& one) { return one->Object().Name(); });
  // The payment may become pending a few frames after the win. If it hasn't within five, the loop
  // below ends at once.
  for (int i = 0; i < 5 && !WonLevel::IsPending(); ++i) co_await NextFrame();
  double start = Engine::FrameLoop::Get().Now();
  while (screen != UIMain::Get().screens.end() && WonLevel::IsPending() && !WonLevel::IsTaken("Win")) {
    bool isOpen = (*screen)->IsVisible();
    // A screen that isn't open yet gets 6 seconds, unless something else is played already: one
    // that opens after 4 is still used. An open one may take up to 60 from the start.
    if (!isOpen && (LevelPlayer::Current() || Engine::FrameLoop::Get().Now() > start + 6)) break;
    if (Engine::FrameLoop::Get().Now() > start + 60) throw Failure("no button leads on from the win screen");
    if (auto button = isOpen ? FindWayOn() : std::nullopt) Tap(*button);
    co_await NextFrame();
  }
}
Task<> WinAndStay(Words words) {
  co_await Win();
  // Any word, whatever it is, leaves out the payment, so the script stays at the moment of the
  // win.
  if (words.empty()) co_await TakePayment();
}
const Command win("win",
                  "[pay]: touches what wins the level, and stays for what comes when it is paid, or for that",
                  WinAndStay);

Task<> Solve(Words words) {
  // No word means one level. Win itself waits for the next board, so the rounds need nothing
  // between them; the last wait leaves the script on a board that can be played.
  for (float i = words.empty() ? 1 : ToNumber(words[0]); i > 0; --i) co_await Win();
  co_await WaitForLevel();
}
const Command solve("solve", "[LEVELS]: wins the level, or so many of them, and goes on to the next one",
                    Solve);

/// As somebody does who wants to play on: each button once, as soon as it is there. A visit on the way is played.
Task<> Hurry(Words words) {
  // The clock starts only after the win, so the time spent on the board doesn't count.
  co_await Win();
  auto now = [] { return Engine::FrameLoop::Get().Now(); };
  auto middle = Engine::Screen::Get().Size() / 2.f;
  std::vector<ClickableView*> pressed;
  double start = now();
  auto arrive = [&](const char* where) {
    LogInfo("{} can be played after {:.1f} s, level {}", where, now() - start,
            PlayerProgress().CurrentLevelNumber.Value());
    if (now() - start > ToNumber(words[0])) throw Failure(std::string(where) + " comes late");
  };
  for (;;) {
    if (now() - start > 60) throw Failure("no other board comes");
    auto* next = LevelPlayer::Current();
    if (next && next->IsLevel() && !Engine::IsOverUi(middle)) break;
    if (next && !next->IsLevel()) {
      arrive("the visit");
      while (next->IsPlaying()) co_await next->Move();
      // Playing the visit isn't waiting, so the time to the next board is counted from its end.
      start = now();
    }
    // Asks IsAwake here although Tap does too: otherwise a button whose tap was skipped would be
    // noted as pressed and not be tried again.
    if (auto button = FindWayOn(pressed); button && Engine::IsAwake(button->view->Object())) {
      LogInfo("{:.1f} s: {}", now() - start, button->view->Object().Name());
      Tap(*button);
      pressed.push_back(button->view);
    }
    co_await NextFrame();
  }
  arrive("the next board");
}
const Command hurry(
    "hurry", "SECONDS: wins the level, presses what leads on, and can play the next board after so long",
    Hurry);

Task<> Restart(Words) {
  co_await WaitForLevel();
  auto middle = Engine::Screen::Get().Size() / 2.f;
  co_await WaitFor([=] { return !Engine::IsOverUi(middle); }, 10, "something covers the level");
  co_await Delay(0.5f);  // sooner, the main loop takes the level for a broken one
  if (auto* player = PlayedOne()) player->Restart();
  // The old level has to be seen to end first. Otherwise WaitForLevel would find it still playing
  // and return at once.
  co_await WaitFor([] { return !PlayedOne(); }, 10, "the level doesn't end");
  co_await WaitForLevel();
}
const Command restart("restart", "begins the level anew, as the restart button does", Restart);

/// The player comes back after so many hours.
void TurnClock(float hours) {
  // The new clock wraps the one before it, so shifts add up: 5 hours and then 3 put the player 8
  // hours, or 28800 seconds, ahead.
  DateTime::Clock = [clock = std::move(DateTime::Clock), hours] { return clock() + hours * 3600; };
}
Task<> Later(Words words) {
  TurnClock(ToNumber(words[0]));
  co_return;
}
const Command later("later", "HOURS: turns the player's clock on", Later);

/// In MB.
std::size_t UsedMemory() {
  // Counts what malloc has handed out from its arenas, in millions of bytes; big blocks that it
  // maps on their own aren't in it.
  return mallinfo2().uordblks / 1000000;
}

/// Somebody curious: plays, but also presses whatever he sees, watches ads or breaks them off, and stays away for a night.
/// Meanwhile his purse is counted.
class Wanderer {
 public:
  // The same seed gives the same row of random numbers. What he does repeats only as far as the
  // game behaves the same.
  explicit Wanderer(unsigned luck) : _random(luck) {
    // The expected amounts follow the announced movements, so a change of the purse that isn't
    // announced shows up in CheckPurse.
    Purse::Moved.Subscribe(_end.Token(),
                           [this](Currency currency, int amount) { _owned[currency] += amount; });
  }

  Task<> Win(int levels) {
    co_await Delay(3);  // the game stands then
    Start();
    while (levels > 0) {
      double now = Engine::FrameLoop::Get().Now();
      // Going from level 12 to 13 takes one off the count and gives 900 more seconds. Falling back
      // from 13 to 1 leaves the count and reads everything afresh through Start.
      if (int unlocked = PlayerProgress().LastUnlockedLevelNumber; _last != unlocked) {
        levels -= unlocked > _last;
        unlocked > _last ? void(_last = unlocked) : Start();  // he may also have begun anew
        _latest = now + 900;
        if (_last % 28 == 0) LogInfo("level {}, after {:.0f} minutes: {} MB", _last, now / 60, UsedMemory());
      }
      auto& info = PlayerProgress();
      std::pair challenge(info.ChallengeID.Value(), info.ChallengeNumber.Value());
      // A step within a challenge doesn't unlock a level, but it is progress too and renews the
      // deadline.
      if (std::exchange(_challenge, challenge) != challenge) _latest = now + 900;
      if (now > _latest) throw Failure("he gets no further than level " + std::to_string(_last));
      if (Chance(300)) TurnClock(static_cast<float>(_random() % 40));
      co_await Step();
      CheckPurse();
      co_await Delay(static_cast<float>(_random() % 20) / 10);
    }
  }

 private:
  // Draws a number at each call, so an added or dropped call changes all later choices for the
  // same seed.
  bool Chance(unsigned oneIn) { return _random() % oneIn == 0; }

  void Start() {
    _last = PlayerProgress().LastUnlockedLevelNumber;
    _latest = Engine::FrameLoop::Get().Now() + 900;
    // Walks through the currencies that the map already holds, so one to be checked from the start
    // has to be listed at _owned.
    for (auto& [currency, amount] : _owned) amount = Purse::Get(currency);
  }

  Task<> Step() {
    std::vector<Button> buttons;
    for (auto* scene : Engine::Scene::All())
      std::ranges::move(FindButtons(scene->Root()), std::back_inserter(buttons));
    auto* player = LevelPlayer::Current();
    bool isCovered = Engine::IsOverUi(Engine::Screen::Get().Size() / 2.f);
    // Presses a button when there is nothing to play, when the middle is covered, when the last
    // move failed, or else once in 12. The order matters: _isPuzzled is reset only when the tests
    // before it are false.
    if (!buttons.empty() && (!player || isCovered || std::exchange(_isPuzzled, false) || Chance(12))) {
      if (buttons.size() == 1 && Chance(2))
        co_await Delay(4);  // an ad to its end, or whatever else is to come
      Engine::Input::Get().Press(0, buttons[_random() % buttons.size()].place);
      // Unlike Tap, holds the finger down for a frame.
      co_await NextFrame();
      Engine::Input::Get().Release(0);
    } else if (player && (!isCovered || !player->IsLevel())) {
      try {
        co_await player->Move();
      } catch (const Failure&) {  // something has come between, or he has opened what covers the board
        // The failure is no error here: it makes the next step try a button instead of the same
        // move.
        _isPuzzled = true;
      }
    }
  }

  void CheckPurse() {
    for (auto& [currency, amount] : _owned)
      if (int has = Purse::Get(currency); has != amount)
        throw Failure("he has " + std::to_string(has) + " of currency " +
                      std::to_string(static_cast<int>(currency)) + " and not " + std::to_string(amount));
    // What flies to its counter arrives.
    _steps = Purse::Shown(Currency::Gems) == Purse::Get(Currency::Gems) ? 0 : _steps + 1;
    // Counts checks in a row in which the counter lags behind; a single match sets it back to 0,
    // and the 61st lagging one fails.
    if (_steps > 60) throw Failure("the counter of gems never tells what he has");
  }

  std::mt19937 _random;
  std::map<Currency, int> _owned{
      {Currency::Gems, 0}, {Currency::Keys, 0}, {Currency::Hammers, 0}, {Currency::Dollars, 0}};
  int _last = 0, _steps = 0;
  std::pair<int, int> _challenge;  // which one, and which of its levels
  double _latest = 0;
  bool _isPuzzled = false;
  // Declared last and so destroyed first, while the map that the subscription writes to still
  // exists.
  CancellationSource _end;
};
Task<> Wander(Words words) {
  // Lives in this coroutine's frame, so it stays until the wandering is over.
  Wanderer wanderer(static_cast<unsigned>(ToNumber(words[1])));
  co_await wanderer.Win(static_cast<int>(ToNumber(words[0])));
}
const Command wander("wander", "LEVELS SEED: wins so many, and presses whatever he sees meanwhile", Wander);

int FindLevel(const std::string& name) {
  auto& levels =
      Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::RemoteSequencesConfig>()
          .LevelSequence;
  // Names come before numbers, and levels count from 1: the first of the sequence gives 1. Only
  // digits that are no level's name are read as a number.
  auto place = std::ranges::find(levels, name, &Sprackle::LevelModel::Name);
  if (place != levels.end()) return static_cast<int>(place - levels.begin()) + 1;
  if (name.find_first_not_of("0123456789") != name.npos) throw Failure("there is no level of this name");
  return static_cast<int>(ToNumber(name));
}

Task<> GoToLevel(Words words) {
  co_await WaitForLevel();
  auto& info = PlayerProgress();
  int level = FindLevel(words[0]);
  // Going back doesn't lock anything: with 40 unlocked, level 12 leaves 40, and level 55 makes it
  // 55.
  info.LastUnlockedLevelNumber.Set(std::max(info.LastUnlockedLevelNumber.Value(), level));
  info.CurrentLevelNumber.Set(level);
  info.Save();
  do {  // a challenge may open on the way
    info.ChallengeID.Set(-1);
    co_await Restart({});
  } while (info.IsChallengeOpened());
}
const Command goToLevel("level", "NAME: goes to a level by its name or number, and unlocks it", GoToLevel);

Task<> Open(IAsyncLoop& loop) {
  // Held in the coroutine's frame until the loop has ended.
  InputBlock block;  // no lesson goes on below it
  co_await loop.AsyncRun();
}
Task<> Run(Words words) {
  auto& loop = SharedData::DI().Resolve<Game::MainLoop::IProcessor>().GetLoop(ID(words[0]));
  if (&loop == &None<IAsyncLoop>()) throw Failure("there is no loop of this name");
  // The script goes on while the loop runs, so it can press what the loop shows.
  Open(loop).Forget();
  co_return;
}
const Command run("run", "LOOP: starts a loop beside all others, as a button does", Run);

const Fact level("level", [] { return std::to_string(PlayerProgress().CurrentLevelNumber); });
// Unlike the fact "level", which tells the stored number at any time, this is -1 unless a level is
// what is being played.
const Fact playing("playing", [] { return std::to_string(PlayedNumber()); });
const Fact unlocked("unlocked", [] { return std::to_string(PlayerProgress().LastUnlockedLevelNumber); });
const Fact gems("gems", [] { return std::to_string(Purse::Get(Currency::Gems)); });
const Fact music("music", [] { return std::to_string(Sound::GetVersion(SoundType::BackgroundMusic)); });
const Fact memory("memory", [] { return std::to_string(UsedMemory()); });
const Fact keys("keys", [] { return std::to_string(Purse::Get(Currency::Keys)); });

}  // namespace

}  // namespace Vadirivu::Sprocklet
