#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/script.h"
#include "puzzle/level/game.h"
#include "puzzle/level/game_data.h"
#include "puzzle/level/level_queries.h"
#include "shell/camera_map/camera.h"

// How scripts play levels: with touches, as a player does.

namespace Vadirivu::VodavaVozazu {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::Words;

namespace {

Game::IProcessor& Puzzle() {
  return Engine::FindLive<Game::IProcessor>();
}
const Level::IProcessor& Board() {
  return *Puzzle().gameplay->level;
}

/// The level that can be played now, or -1.
int PlayedLevel() {
  auto& puzzle = Puzzle();
  bool isPlayed = puzzle.gameplay->loader->LoadState() == LoadState::Loaded && puzzle.gameplay->input->IsActive();
  return isPlayed ? puzzle.info->CurrentLevelNumber.Value() : -1;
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

/// The lowest one that can be seen: long levels are climbed.
std::optional<Vector2> FindMove(Ref<Rubber::Point::IProcessor>& moved) {
  std::optional<Vector2> lowest;
  for (auto& pin : Board().pins) {
    auto* point = FindFreePoint(*pin);
    auto place = point ? FindOnScreen(point->Position()) : std::nullopt;
    if (!place || (lowest && lowest->y <= place->y)) continue;
    lowest = place;
    moved = *point;
  }
  return lowest;
}

Task<> Solve(Words) {
  double latest = Engine::FrameLoop::Get().Now() + 120;
  while (LevelExtensions::HasActiveRubbers(Board())) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("no touch wins this level");
    Ref<Rubber::Point::IProcessor> point;
    auto place = FindMove(point);
    if (!place) {
      co_await NextFrame();
      continue;
    }
    co_await Tap(*place);
    double patience = Engine::FrameLoop::Get().Now() + 1;
    co_await WaitUntil([=] { return !point->IsActive() || Engine::FrameLoop::Get().Now() > patience; });
  }
}
const Command solve("solve", "touches the pins of the running level in an order that wins it", Solve);

/// Fails the level, as the button does; the main loop begins it anew.
Task<> Restart(Words) {
  auto& puzzle = Puzzle();
  if (PlayedLevel() < 0) throw Failure("no level is being played");
  static const ID play("PlayLevel");
  for (auto& loop : puzzle.loops)
    if (loop->GetID() == play) loop->Fail();
  co_await WaitUntil([] { return PlayedLevel() < 0; });
  co_await WaitUntil([] { return PlayedLevel() >= 0; });
}
const Command restart("restart", "begins the level anew, as the restart button does", Restart);

Task<> GoToLevel(Words words) {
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
const Fact won("won", [] { return LevelExtensions::HasActiveAnimatedRubbers(Board()) ? "no" : "yes"; });
const Fact bands("bands", [] { return std::to_string(LevelExtensions::GetActiveRubbersCount(Board())); });
const Fact caught("caught", [] { return LevelExtensions::AnyFail(Board()) ? "yes" : "no"; });

}  // namespace

}  // namespace Vadirivu::VodavaVozazu
