// What a frame costs the program while the map is flung, for a player with few levels and one with thousands.
// The calls that let the rasteriser work are taken out.

#include "map/map.h"

#include <benchmark/benchmark.h>

#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "services/progress/info.h"
#include "shell/main_loop.h"

namespace Vadirivu::Sprocklet::LevelMenu {

static void FrameOfFling(benchmark::State& state) {
  static auto& map = []() -> IProcessor& {
    Engine::MakeHiddenContext();
    Template<>("game.json").Clone((new Engine::Scene)->Root());
    for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();
    Engine::RenderWorld::Get().DrawToWindow();
    LeaveOutRasteriser();
    return SharedData::DI().Resolve<IProcessor>();
  }();
  auto& progress = SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
  auto& menu = SharedData::DI().Resolve<Game::MainLoop::IProcessor>().GetLoop(ID("OpenMap"));
  auto levels = static_cast<int>(state.range(0));
  progress.LastUnlockedLevelNumber.Set(levels);
  progress.CurrentLevelNumber.Set(levels);
  menu.AsyncRun().Forget();
  for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();
  if (map.fabric->Elements().empty()) return state.SkipWithError("the map isn't open");

  float place = 1;
  for (auto _ : state) {
    place += 0.7f;
    if (place > static_cast<float>(levels)) place = 1;
    map.progressChanger->SetProgressImmediately(place);
    Engine::FrameLoop::Get().RunFrame();
    Engine::RenderWorld::Get().DrawToWindow();
  }
  menu.Fail();
  for (int i = 0; i < 60; ++i) Engine::FrameLoop::Get().RunFrame();
}
BENCHMARK(FrameOfFling)->Arg(50)->Arg(5000)->Unit(benchmark::kMillisecond);

}  // namespace Vadirivu::Sprocklet::LevelMenu
