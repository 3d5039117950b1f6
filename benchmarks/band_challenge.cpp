// What a frame of a visit costs the program: 40 bands squeeze a thing that trembles and gives way, and the dish
// is full. The calls that let the rasteriser work are taken out.

#include <benchmark/benchmark.h>

#include "band_challenge/game/game.h"
#include "band_challenge/visit/request.h"
#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "puzzle/level/game.h"

namespace Vadirivu::RubberChallenge {

static void RunFrame() {
  Engine::FrameLoop::Get().RunFrame();
  Engine::RenderWorld::Get().DrawToWindow();
}

/// Started once for all.
static Item& StartVisit() {
  static auto& thing = []() -> Item& {
    Engine::MakeHiddenContext();
    Template<>("game.json").Clone((new Engine::Scene)->Root());
    for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();
    auto& progress = *Challenge().info;
    progress.StartItem(0, progress.NextGoal());
    progress.ItemCapacity = 1000;
    progress.ItemAbsoluteProgress = 40;
    progress.AddRubbers(34);
    Visit::requested = Sprackle::LevelFlags::None;
    (*VodavaVozazu::Puzzle().loops.Find(ID("PlayLevel")))->Fail();
    for (int i = 0; i < 600; ++i) Engine::FrameLoop::Get().RunFrame();
    RunFrame();
    LeaveOutRasteriser();
    auto& thing = Challenge().gameplay->GetItem();
    thing.Strain(1e6f);  // it never bursts
    return thing;
  }();
  return thing;
}

static void SqueezedThing(benchmark::State& state) {
  if (StartVisit().RubbersCount() != 40) state.SkipWithError("there is no visit");
  for (auto _ : state) RunFrame();
}
BENCHMARK(SqueezedThing)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu::RubberChallenge
