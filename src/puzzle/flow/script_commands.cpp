#include <random>

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/script.h"
#include "engine/ui/pointer.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

// How scripts play levels: with touches, as a player does.

namespace Vadirivu::VodavaVozazu {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::WaitFor,
    Engine::Script::Words;

namespace {

const Level::IProcessor& Board() {
  return *Puzzle().gameplay->level;
}

IAsyncLoop& PlayLoop() {
  static const ID play("PlayLevel");
  auto* loop = Puzzle().loops.Find(play);
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

/// The level that waits for the player, or -1.
int PlayedLevel() {
  return PlayLoop().IsActive() && LevelExtensions::HasActiveRubbers(Board())
             ? Puzzle().info->CurrentLevelNumber.Value()
             : -1;
}

Task<> Tap(Vector2 place) {
  Engine::Input::Get().Press(0, place);
  co_await NextFrame();
  co_await NextFrame();
  Engine::Input::Get().Release(0);
  co_await NextFrame();
}

std::optional<Vector2> FindOnScreen(const Vector3& place) {
  auto& camera = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main;
  auto at = Vector2(camera.WorldToScreenPoint(place)), size = Engine::Screen::Get().Size();
  bool isVisible = at.x > 0 && at.y > 0 && at.x < size.x && at.y < size.y;
  return isVisible ? std::optional(at) : std::nullopt;
}

/// The band on top of a pin, if it would come free of it without getting caught.
Rubber::Point::IProcessor* FindFreePoint(const Pin::IProcessor& pin) {
  using Pin::Connector::ConnectionState, Rubber::Point::Flags;
  for (auto& connector : pin.Connectors()) {
    if (connector->State() == ConnectionState::None) continue;
    auto& point = *connector->point;
    Rubber::Physics::IntersectData caught;
    bool isFree = connector->State() == ConnectionState::OnPin && point.GetFlags() == Flags::None &&
                  !connector->rubber->physics->TryIntersect(point.GetID(), caught);
    return isFree ? &point : nullptr;
  }
  return nullptr;
}

/// The lowest one that can be seen: long levels are climbed. What got caught all the same isn't touched again
/// at once.
std::optional<Vector2> FindMove(Ref<Rubber::Point::IProcessor>& moved,
                                const std::vector<Ref<Rubber::Point::IProcessor>>& refused) {
  std::optional<Vector2> lowest;
  for (auto& pin : Board().pins) {
    auto* point = FindFreePoint(*pin);
    auto place = point && std::ranges::find(refused, Ref(*point)) == refused.end()
                     ? FindOnScreen(point->Position())
                     : std::nullopt;
    if (!place || (lowest && lowest->y <= place->y)) continue;
    lowest = place;
    moved = *point;
  }
  return lowest;
}

/// Where something new is to be learnt, the first touch only begins the level, and the same one comes again.
Task<> TouchFreePin() {
  double latest = Engine::FrameLoop::Get().Now() + 20;
  std::vector<Ref<Rubber::Point::IProcessor>> refused;
  while (LevelExtensions::HasActiveRubbers(Board())) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("no touch frees a band");
    Ref<Rubber::Point::IProcessor> point;
    if (auto place = FindMove(point, refused)) {
      co_await Tap(*place);
      double patience = Engine::FrameLoop::Get().Now() + 1;
      co_await WaitUntil([=] { return !point->IsActive() || Engine::FrameLoop::Get().Now() > patience; });
      if (!point->IsActive()) co_return;
      refused.push_back(point);
      co_await WaitFor([] { return !LevelExtensions::AnyFail(Board()); }, 5, "a band stays caught");
    } else {
      refused.clear();
      Engine::Input::Get().TurnWheel(-0.1f);  // perhaps the player has gone too near to see it
      co_await NextFrame();
    }
  }
}

Task<> WaitForLevel() {
  return WaitFor([] { return PlayedLevel() >= 0; }, 20, "no level is being played");
}

Task<> Touch(Words words) {
  co_await WaitForLevel();
  for (float i = Engine::Script::ToNumber(words[0]); i > 0; --i) co_await TouchFreePin();
}
const Command touch("touch", "PINS: so many, each of which frees a band from it", Touch);

Task<> Solve(Words words) {
  for (float i = words.empty() ? 1 : Engine::Script::ToNumber(words[0]); i > 0; --i) {
    co_await WaitForLevel();
    double latest = Engine::FrameLoop::Get().Now() + 300;
    while (LevelExtensions::HasActiveRubbers(Board())) {
      if (Engine::FrameLoop::Get().Now() > latest) throw Failure("touches don't win the level");
      co_await TouchFreePin();
    }
    co_await WaitFor([] { return PlayedLevel() < 0; }, 10, "the level is won, but goes on");
  }
}
const Command solve("solve", "[LEVELS]: touches pins until the level is won, or so many of them", Solve);

bool IsAnySliding() {
  for (auto& rubber : Board().rubbers)
    for (auto& point : rubber->path->Points())
      if (point->IsActive() && point->Has(Rubber::Point::Flags::Animated)) return true;
  return false;
}

/// Whatever answers, one after the other, until the level is won. What gets caught has to go home by itself.
Task<> Stumble(Words words) {
  co_await WaitForLevel();
  std::mt19937 random(static_cast<unsigned>(Engine::Script::ToNumber(words[0])));
  for (int tries = 0; LevelExtensions::HasActiveRubbers(Board()); ++tries) {
    if (tries > 3000) throw Failure("it can't be won");
    std::vector<Vector2> places;
    for (auto& pin : Board().pins)
      for (auto& connector : pin->Connectors())
        if (connector->State() == Pin::Connector::ConnectionState::OnPin &&
            connector->point->GetFlags() == Rubber::Point::Flags::None)
          if (auto place = FindOnScreen(connector->point->Position())) places.push_back(*place);
    if (places.empty()) {
      Engine::Input::Get().TurnWheel(-0.1f);
      co_await NextFrame();
      continue;
    }
    co_await Tap(places[random() % places.size()]);
    for (int i = 0; i < 10; ++i) co_await NextFrame();
    co_await WaitFor([] { return !IsAnySliding(); }, 10, "a band never rests");
    co_await WaitFor([] { return !LevelExtensions::AnyFail(Board()); }, 5, "a band stays caught");
  }
}
const Command stumble("stumble", "SEED: touches pins at random until the level is won", Stumble);

/// Fails the level, as the button does; the main loop begins it anew.
Task<> Restart(Words) {
  co_await WaitForLevel();
  auto middle = Engine::Screen::Get().Size() / 2.f;
  co_await WaitFor([=] { return !Engine::IsOverUi(middle); }, 10, "something covers the level");
  PlayLoop().Fail();
  co_await WaitFor([] { return PlayedLevel() < 0; }, 10, "the level doesn't end");
  co_await WaitFor([] { return PlayedLevel() >= 0; }, 10, "the level doesn't begin again");
}
const Command restart("restart", "begins the level anew, as the restart button does", Restart);

Task<> GoToLevel(Words words) {
  co_await WaitForLevel();
  auto& info = *Puzzle().info;
  int level = static_cast<int>(Engine::Script::ToNumber(words[0]));
  info.LastUnlockedLevelNumber.Set(std::max(info.LastUnlockedLevelNumber.Value(), level));
  info.CurrentLevelNumber.Set(level);
  info.Save();
  co_await Restart({});
}
const Command goToLevel("level", "NUMBER: goes to a level, and unlocks it", GoToLevel);

const Fact level("level", [] { return std::to_string(Puzzle().info->CurrentLevelNumber); });
const Fact playing("playing", [] { return std::to_string(PlayedLevel()); });
const Fact unlocked("unlocked", [] { return std::to_string(Puzzle().info->LastUnlockedLevelNumber); });
const Fact gems("gems", [] { return std::to_string(SharedData::SoftGems); });
const Fact won("won", [] { return LevelExtensions::HasActiveAnimatedRubbers(Board()) ? "no" : "yes"; });
const Fact pins("pins", [] {  // that bands hold, each for itself
  int count = 0;
  for (auto& rubber : Board().rubbers) count += rubber->path->GetActivePointsCount();
  return std::to_string(count);
});
const Fact bands("bands", [] { return std::to_string(LevelExtensions::GetActiveRubbersCount(Board())); });
const Fact caught("caught", [] { return LevelExtensions::AnyFail(Board()) ? "yes" : "no"; });

}  // namespace

}  // namespace Vadirivu::VodavaVozazu
