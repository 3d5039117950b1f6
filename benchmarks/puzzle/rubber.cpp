/*
 * Measures frames in which none or five of 24 bands contract, together with building a tube mesh
 * for each of those five. SlidingBands clones the bands, gives each three points through AddPoint,
 * runs one frame, marks the last points as busy and then collapses the first points. A point's ID
 * is ten times the number of its band plus its place in the path, and both the collapse and the
 * final check rely on this.
 */
#include "puzzle/rubber/rubber.h"

#include <benchmark/benchmark.h>

#include "engine/render/spline.h"

namespace Vadirivu::VodavaVozazu::Rubber {

static Point::IProcessor& AddPoint(IProcessor& band, int id, const Vector3& position) {
  auto& data = Engine::ParseData(R"({ "components": { "Rubber.Point": {} } })", "point");
  auto& point = Template<Point::IProcessor>(data).Clone(band.Object());
  point.Init();
  point.SetID(id);
  point.Activate();
  point.SetPosition(position);
  band.path->Add(point);
  return point;
}

/// A frame of a crowded board on which some bands contract: they search their way, and are drawn anew.
static void SlidingBands(benchmark::State& state) {
  SharedData::IsFirstLoop = false;
  Engine::Scene scene;
  Template<IProcessor> bandTemplate("puzzle/rubber/band.json");
  std::vector<IProcessor*> bands;
  for (int i = 0; i < 24; ++i) {
    auto& band = *bands.emplace_back(&bandTemplate.Clone(scene.Root()));
    band.Init();
    band.SetID(i);
    float layer = static_cast<float>(i % 6), shift = static_cast<float>(i) * 0.25f - 3;
    // For band 7 the layer is 1 and the shift -1.25, so its points 70, 71 and 72 lie at (-0.3, -4,
    // -1.25), (-0.3, 4, 1.25) and (-0.3, 0, 3).
    for (auto [y, z] : {std::pair(-4.f, shift), {4.f, -shift}, {0.f, 3.f}})
      AddPoint(band, static_cast<int>(band.path->Points().size()) + 10 * i, {-0.3f * layer, y, z});
    band.animator->main->ShowImmediately();
  }
  auto& loop = Engine::FrameLoop::Get();
  loop.RunFrame();
  auto sliding = static_cast<std::size_t>(state.range(0));
  for (auto* band : bands)  // busy, so that nothing is caught on them
    band->path->Points().back()->Set(Point::Flags::Animated, true);
  for (std::size_t i = 0; i < sliding; ++i) bands[i]->path->Find(10 * static_cast<int>(i)).Collapse();

  Engine::Mesh tube;
  for (auto _ : state) {
    loop.RunFrame(1e-6f);  // hardly any time passes, so that they slide for ever
    for (std::size_t i = 0; i < sliding; ++i)
      Engine::BuildTube(bands[i]->view->Object().Find("Optimised")->Get<Engine::Spline>().Samples(), 0.15f, 8,
                        false, tube);
  }
  // Had a collapse ended early, part of the measured frames would have been still ones, so the
  // result is reported as an error.
  for (std::size_t i = 0; i < sliding; ++i)
    if (!bands[i]->animator->collapse->IsPlaying(10 * static_cast<int>(i)))
      state.SkipWithError("a band has stopped");
}
BENCHMARK(SlidingBands)->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu::VodavaVozazu::Rubber
