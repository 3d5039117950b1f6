// What a frame of some hundred things costs the program itself: the calls that let the rasteriser work are
// taken out.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../rasteriser.h"
#include "engine/render/hidden_context.h"
#include "engine/render/highlight.h"
#include "engine/render/render_world.h"
#include "engine/render/spline.h"

namespace Engine {

/// A board with a camera, and things of 20 materials in rows and columns.
struct Board {
  explicit Board(int count) {
    MakeHiddenContext();
    auto& object = scene.Root().AddChild("Camera");
    object.transform.SetLocalPosition({-20, 0, 0});
    object.transform.SetForward({1, 0, 0});
    object.Add<Camera>().fieldOfView = 40;
    auto mesh = LoadShared<Mesh>("showcase/pin.json");
    std::vector<Shared<Material>> materials;
    for (int i = 0; i < 20; ++i) materials.push_back(Material(*LoadShared<Material>("looks/glossy.json")));
    for (int i = 0; i < count; ++i) {
      auto& thing = scene.Root().AddChild("Thing").AddChild("Body");
      thing.transform.SetLocalPosition({0, 10 * static_cast<float>(i) / static_cast<float>(count) - 5,
                                        static_cast<float>(i % 20) * 0.3f - 3});
      auto& renderer = thing.Add<MeshRenderer>();
      renderer.SetMesh(mesh);
      renderer.SetSharedMaterial(materials[static_cast<std::size_t>(i) % 20]);
      things.push_back(&thing);
    }
    RenderWorld::Get().DrawToPicture();
    LeaveOutRasteriser();
  }
  Scene scene;
  std::vector<SceneObject*> things;
};

static void Draw(benchmark::State& state) {
  allocations = 0;
  RenderWorld::Get().DrawToWindow();
  state.counters["allocations"] = allocations;
}

static void StillFrame(benchmark::State& state) {
  Board board(300);
  Draw(state);
  for (auto _ : state) Draw(state);
}
BENCHMARK(StillFrame)->Unit(benchmark::kMicrosecond);

static void AllMove(benchmark::State& state) {
  Board board(300);
  float x = 0;
  Draw(state);
  for (auto _ : state) {
    x -= 1e-5f;
    for (auto* thing : board.things) thing->Parent()->transform.SetLocalPosition({x, 0, 0});
    Draw(state);
  }
}
BENCHMARK(AllMove)->Unit(benchmark::kMicrosecond);

/// As bands are, each by a highlight of its own.
static void Outlined(benchmark::State& state) {
  Board board(1000);
  for (auto* thing : board.things) thing->Parent()->Add<Highlight>();
  Draw(state);
  for (auto _ : state) Draw(state);
}
BENCHMARK(Outlined)->Unit(benchmark::kMicrosecond);

}  // namespace Engine
