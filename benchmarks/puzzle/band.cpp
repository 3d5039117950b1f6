// What a frame costs the program on a crowded board on which some bands contract: they look ahead, get new
// outlines and are redrawn. The calls that let the rasteriser work are taken out.

#include <benchmark/benchmark.h>

#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber {

static void AddPoint(IProcessor& band, const Vector3& position) {
  auto& data = Engine::ParseData(R"({ "components": { "Rubber.Point": {} } })", "point");
  auto& point = Template<Point::IProcessor>(data).Clone(band.Object());
  point.Init();
  point.SetID(10 * band.GetID() + static_cast<int>(band.path->Points().size()));
  point.Activate();
  point.SetPosition(position);
  band.path->Add(point);
}

static void SlidingBands(benchmark::State& state) {
  SharedData::IsFirstLoop = false;
  Engine::MakeHiddenContext();
  Engine::Scene scene;
  Template<>("showcase/camera.json").Clone(scene.Root());
  Template<IProcessor> bandTemplate("puzzle/band/band.json");
  std::vector<IProcessor*> bands;
  for (int i = 0; i < 24; ++i) {
    auto& band = *bands.emplace_back(&bandTemplate.Clone(scene.Root()));
    band.Init();
    band.SetID(i);
    band.view->collection->Set(i % 5);  // tubes of all kinds
    float layer = static_cast<float>(i % 6), shift = static_cast<float>(i) * 0.25f - 3;
    for (auto [y, z] : {std::pair(-4.f, shift), {4.f, -shift}, {0.f, 3.f}})
      AddPoint(band, {-0.3f * layer, y, z});
    band.animator->main->ShowImmediately();
  }
  auto& loop = Engine::FrameLoop::Get();
  auto& world = Engine::RenderWorld::Get();
  for (int i = 0; i < 30; ++i) loop.RunFrame();
  world.DrawToPicture();
  LeaveOutRasteriser();

  auto sliding = static_cast<std::size_t>(state.range(0));
  for (std::size_t i = 0; i < sliding; ++i) {
    for (auto* band : bands)
      band->path->Points().back()->Set(Point::Flags::Animated, true);  // nothing is caught on busy ones
    bands[i]->path->Find(10 * static_cast<int>(i)).Collapse();
  }
  for (auto _ : state) {
    loop.RunFrame(1e-6f);  // hardly any time passes, so that they slide for ever
    world.DrawToWindow();
  }
  for (std::size_t i = 0; i < sliding; ++i)
    if (!bands[i]->animator->collapse->IsPlaying(10 * static_cast<int>(i)))
      state.SkipWithError("a band has stopped");
}
BENCHMARK(SlidingBands)->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu::VodavaVozazu::Rubber
