// What the gallery of all widgets costs in each frame: time passing, touches looked up, and painting without
// the rasteriser.

#include <benchmark/benchmark.h>

#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "engine/ui/pointer.h"
#include "services/saving/saver.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

using Engine::RenderWorld;

// The members below are made in their order before the constructor's body runs: the scene has to
// come first, because the saver and the widgets are put into it.
struct Gallery {
  Gallery() {
    Engine::MakeHiddenContext();
    SharedData::IsFirstLoop = false;
    saver.Init();
    // The saver is registered before ui.Init, so that whoever resolves one there finds it.
    SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
    ui.Init();
    for (auto& screen : ui.screens)
      if (screen->Object().Name() == "Gallery") screen->Show();
    // The screen gets 120 frames to appear before the first picture is drawn in full.
    for (int i = 0; i < 120; ++i) Engine::FrameLoop::Get().RunFrame();
    RenderWorld::Get().DrawToPicture();
    LeaveOutRasteriser();
  }
  Engine::Scene scene;
  Shared::Saver::IProcessor& saver =
      scene.Root().Add<Shared::Saver::IProcessor>();  // of whom nobody asks anything
  UIMain& ui = Template<UIMain>("ui/gallery-root.json").Clone(scene.Root());
};

static void Frame(benchmark::State& state) {
  Gallery gallery;
  for (auto _ : state) Engine::FrameLoop::Get().RunFrame();
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond);

static void Raycast(benchmark::State& state) {
  Gallery gallery;
  // DoNotOptimize keeps the compiler from dropping a lookup whose result nobody uses.
  for (auto _ : state) benchmark::DoNotOptimize(Engine::RaycastUi({270, 300}));
}
BENCHMARK(Raycast)->Unit(benchmark::kMicrosecond);

static void Paint(benchmark::State& state) {
  Gallery gallery;
  // No frame of the loop runs in between, so this paints the same unchanged gallery again and
  // again.
  for (auto _ : state) RenderWorld::Get().DrawToWindow();
  state.counters["draws"] = RenderWorld::Get().LastCounts().draws;
}
BENCHMARK(Paint)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu
