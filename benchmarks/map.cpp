// What a frame costs the program while the map is flung, for a player with few levels and one with thousands.
// The calls that let the rasteriser work are taken out.

#include "map/map.h"

#include <benchmark/benchmark.h>

#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "rasteriser.h"
#include "services/progress/info.h"
#include "shell/info.h"

namespace Vadirivu::Sprocklet::LevelMenu {

static void FrameOfFling(benchmark::State& state) {
  static auto& map = []() -> IProcessor& {
    Engine::MakeHiddenContext();
    Template<>("game.json").Clone((new Engine::Scene)->Root());
    for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();
    auto& map = SharedData::DI().Resolve<IProcessor>();
    map.progressChanger->ProgressChanged.Subscribe(
        {}, [&map](float progress) { map.background->SetProgress(progress); });
    map.background->Activate();
    map.progressChanger->SetProgressImmediately(1);
    Engine::RenderWorld::Get().DrawToWindow();
    LeaveOutRasteriser();
    return map;
  }();
  auto levels = static_cast<float>(state.range(0));
  float progress = 1;
  for (auto _ : state) {
    progress += 0.7f;
    if (progress > levels) progress = 1;
    map.progressChanger->SetProgressImmediately(progress);
    Engine::FrameLoop::Get().RunFrame();
    Engine::RenderWorld::Get().DrawToWindow();
  }
}
BENCHMARK(FrameOfFling)->Arg(50)->Arg(5000)->Unit(benchmark::kMillisecond);

}  // namespace Vadirivu::Sprocklet::LevelMenu
