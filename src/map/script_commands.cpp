/*
 * Gives scripts one command, which taps a level, and three facts about the map. All of them look
 * through the pins that the map holds at the moment, so a level outside that window can't be
 * tapped or reported.
 */
#include "engine/input/input.h"
#include "engine/render/particles.h"
#include "engine/script/script.h"
#include "map/map.h"
#include "stage/camera/camera.h"

// How scripts see the map, and touch it as a player does.

namespace Vadirivu::Sprocklet::LevelMenu {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::Words;

static auto Levels() {
  return SharedData::DI().Resolve<IProcessor>().fabric->Elements();
}

static Task<> TapLevel(Words words) {
  for (auto& level : Levels()) {
    // Compared as text: "07" doesn't find level 7.
    if (std::to_string(level->Number()) != words[0]) continue;
    auto& camera = MainCamera();
    auto place = Vector2(camera.WorldToScreenPoint(level->Object().transform.Position()));
    Engine::Input::Get().Press(0, place);
    // The finger stays down over two frames, so that input read once a frame can see the press
    // before the release.
    co_await NextFrame();
    co_await NextFrame();
    Engine::Input::Get().Release(0);
    co_return;
  }
  throw Failure("this level isn't on the map now");
}
static const Command node("node", "LEVEL: taps on it on the map", TapLevel);

// Rounded, so while the view glides from 6 to 7 it says 7 from 6.5 on.
static const Fact map("map", [] {
  bool isOpen = !Levels().empty();
  float progress = SharedData::DI().Resolve<IProcessor>().progressChanger->CurrentProgress();
  return isOpen ? std::to_string(std::lround(progress)) : "closed";
});
static const Fact next("nextLevel", [] {
  for (auto& level : Levels())
    if (level->State() == State::Current) return std::to_string(level->Number());
  return std::string("none");
});
// Whichever particles play on a passed level count, not one certain effect.
static const Fact stars("stars", [] {
  for (auto& level : Levels())
    if (level->State() == State::Passed)
      for (auto* particles : level->Object().All<Engine::ParticleSystem>())
        if (particles->IsPlaying()) return std::to_string(level->Number());
  return std::string("none");
});

}  // namespace Vadirivu::Sprocklet::LevelMenu
