// The whole game on its largest level: how long a level takes to stand on the board, and what a frame of play
// costs the program. The calls that let the rasteriser work are taken out.

#include <benchmark/benchmark.h>

#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"

namespace Vadirivu::VodavaVozazu {

/// The one whose bands hold most pins.
static int LargestLevel() {
  std::size_t most = 0;
  int largest = 0;
  for (auto& [id, level] : LevelSettings::Load().levels) {
    std::size_t pins = 0;
    for (auto& band : level.Rubbers) pins += band.PinIDs.size();
    if (pins > most) largest = id;
    most = std::max(most, pins);
  }
  return largest;
}

/// Started once for all.
static Game::IProcessor& StartGame() {
  static auto& puzzle = []() -> Game::IProcessor& {
    Engine::MakeHiddenContext();
    Template<>("game.json").Clone((new Engine::Scene)->Root());
    for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();
    Engine::RenderWorld::Get().DrawToWindow();
    LeaveOutRasteriser();
    return Engine::FindLive<Game::IProcessor>();
  }();
  return puzzle;
}

static void RunFrame() {
  Engine::FrameLoop::Get().RunFrame();
  Engine::RenderWorld::Get().DrawToWindow();
}

static void Rebuild(Gameplay::Loader::IProcessor& loader, int id) {
  loader.UnloadImmediately();
  loader.LoadImmediately(id);
}

static void FromNumberToBoard(benchmark::State& state) {
  auto& loader = *StartGame().gameplay->loader;
  int id = LargestLevel();
  Rebuild(loader, id);  // the pools have what it needs from then on
  RunFrame();
  for (auto _ : state) {
    Rebuild(loader, id);
    RunFrame();
  }
}
BENCHMARK(FromNumberToBoard)->Unit(benchmark::kMillisecond);

/// With as many bands on their way as a quick player can have.
static void FrameOfPlay(benchmark::State& state) {
  auto& gameplay = *StartGame().gameplay;
  int id = LargestLevel(), frame = 0;
  Rebuild(*gameplay.loader, id);
  RunFrame();
  for (auto _ : state) {
    if (frame % 12 == 0) {
      state.PauseTiming();
      if (LevelExtensions::GetActiveRubbersCount(*gameplay.level) < 6) Rebuild(*gameplay.loader, id);
      for (auto& band : gameplay.level->rubbers)
        if (band->path->GetActivePointsCount() > 1 && !band->provider->IsLocked()) {
          band->path->GetLastActivePoint().Collapse();
          break;
        }
      state.ResumeTiming();
    }
    ++frame;
    RunFrame();
  }
  if (std::get<0>(gameplay.loader->LoadedPreset()) != id)
    state.SkipWithError("the game has gone on to another level");
}
BENCHMARK(FrameOfPlay)->Unit(benchmark::kMillisecond);

}  // namespace Vadirivu::VodavaVozazu
