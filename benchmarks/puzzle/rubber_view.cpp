// What a frame costs the program on a board of 24 bands, of which some slide: outlines, tubes, and handing all of it to the
// graphics card. The calls that let the rasteriser work are taken out.

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "puzzle/rubber_view/view.h"

namespace Vadirivu::VodavaVozazu::Rubber::View {

// Epoxy calls OpenGL through these pointers, so replacing them affects the whole process from then
// on. Lambdas without captures turn into plain function pointers. Other calls, such as those that
// fill buffers or set states, still reach the driver.
static void LeaveOutRasteriser() {
  epoxy_glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
  epoxy_glDrawArrays = [](GLenum, GLint, GLsizei) {};
  epoxy_glClear = [](GLbitfield) {};
  epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
}

// The component named in the text has to be one that can be found as a T.
template <class T>
static T& Make(Engine::Scene& scene, const std::string& component) {
  auto& made = Template<T>(Engine::ParseData("{ \"components\": { \"" + component + "\": {} } }", component)).Clone(scene.Root());
  made.Init();
  return made;
}

static void SlidingBands(benchmark::State& state) {
  Engine::MakeHiddenContext();
  Engine::Scene scene;
  Template<>("showcase/camera.json").Clone(scene.Root());
  std::vector<Point::IProcessor*> sliding;
  for (int i = 0; i < 24; ++i) {
    auto& path = Make<Path::IProcessor>(scene, "Rubber.Path");
    for (auto& place : {Vector2(-2, 3), Vector2(2, 2), Vector2(static_cast<float>(i) / 8 - 1.5f, -4)}) {
      auto& point = Make<Point::IProcessor>(scene, "Rubber.Point");
      point.SetID(10 * i + static_cast<int>(path.Points().size()));
      point.Activate();
      // The first number of a place becomes z and the second stays y. For band 12 the last place
      // is 12 / 8 - 1.5 = 0, which gives (-0.3, -4, 0).
      point.SetPosition({-0.3f, place.y, place.x});
      path.Add(point);
    }
    // Only the first point of a sliding band moves later; its other two stay where they are.
    if (i < state.range(0)) sliding.push_back(&*path.Points()[0]);
    auto& view = Template<IProcessor>("puzzle/rubber_view/view.json").Clone(scene.Root());
    view.Init({path});
    // Remainders 5, 6 and 7 become 0, so the kinds in use are 0 to 4 and 8.
    view.collection->Set(i % 9 == 5 || i % 9 == 6 || i % 9 == 7 ? 0 : i % 9);  // chains are the exception
  }
  auto& world = Engine::RenderWorld::Get();
  Engine::FrameLoop::Get().RunFrame();
  world.DrawToPicture();
  LeaveOutRasteriser();
  float shift = 1e-4f;
  for (auto _ : state) {
    // The sign flips in every frame, so a point goes down by 1e-4 and then back up. The outline
    // changes each time, but the band doesn't drift however many frames are run.
    shift = -shift;
    for (auto* point : sliding) point->SetPosition(point->Position() + Vector3(0, shift, 0));
    Engine::FrameLoop::Get().RunFrame(1e-6f);
    world.DrawToWindow();
  }
  state.counters["draws"] = world.LastCounts().draws;
}
BENCHMARK(SlidingBands)->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu::VodavaVozazu::Rubber::View
