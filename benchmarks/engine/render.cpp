// What a frame of some hundred things costs the program itself: the calls that let the rasteriser work are
// taken out.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "engine/render/hidden_context.h"
#include "engine/render/highlight.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "engine/render/spline.h"

namespace Engine {

/// A board with a camera, and things of 20 materials in rows and columns.
struct Board {
  // The order matters: the things are built and drawn once in full, and only then are the
  // rasteriser's calls taken out.
  explicit Board(int count) {
    MakeHiddenContext();
    auto& object = scene.Root().AddChild("Camera");
    object.transform.SetLocalPosition({-20, 0, 0});
    object.transform.SetForward({1, 0, 0});
    object.Add<Camera>().fieldOfView = 40;
    auto mesh = LoadShared<Mesh>("showcase/pin.json");
    std::vector<Shared<Material>> materials;
    // Each entry is a copy of its own, so the board really has 20 materials and not one shared 20
    // times.
    for (int i = 0; i < 20; ++i) materials.push_back(Material(*LoadShared<Material>("looks/glossy.json")));
    for (int i = 0; i < count; ++i) {
      // The renderer sits on a child, so that the benchmarks can move or highlight the parent and
      // the effect has to reach down to the body.
      auto& thing = scene.Root().AddChild("Thing").AddChild("Body");
      // Rows climb from -5 to just below 5, and the 20 columns run from -3 to 2.7. With 300
      // things, number 150 gets 10 * 150 / 300 - 5 = 0 and 10 * 0.3 - 3 = 0, the middle of the
      // board.
      thing.transform.SetLocalPosition({0, 10 * static_cast<float>(i) / static_cast<float>(count) - 5,
                                        static_cast<float>(i % 20) * 0.3f - 3});
      auto& renderer = thing.Add<MeshRenderer>();
      renderer.SetMesh(mesh);
      // Column and material both follow from i % 20, so a column has one material, and things made
      // one after another differ in theirs.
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
  // The counter starts anew in each call, so what is reported in the end belongs to the last frame
  // alone.
  allocations = 0;
  RenderWorld::Get().DrawToWindow();
  state.counters["allocations"] = allocations;
}

static void StillFrame(benchmark::State& state) {
  Board board(300);
  // This draw comes before the clock starts and takes the costs that only a first frame has.
  Draw(state);
  for (auto _ : state) Draw(state);
}
BENCHMARK(StillFrame)->Unit(benchmark::kMicrosecond);

static void AllMove(benchmark::State& state) {
  Board board(300);
  float x = 0;
  Draw(state);
  for (auto _ : state) {
    // The step is tiny but not zero: every thing has a new place in each frame, yet even 10,000
    // frames shift the board by only about 0.1, so it stays in view.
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

/// 500 rows, of which a screen shows ten.
static void LongList(benchmark::State& state) {
  MakeHiddenContext();
  Scene scene;
  auto& canvas = Template<>(ParseData(R"({ "components": { "Rectangle": {}, "Canvas": {} }, "children": [{
    "components": { "Rectangle": { "anchor": "Fill" }, "Mask": {}, "ScrollView": { "content": "Rows" } },
    "children": [{ "name": "Rows", "components": { "Rectangle": { "anchor": "FillTop" }, "StackLayout": { "isVertical": true, "spacing": 20 },
                                                   "ContentFitter": { "fitsWidth": false } } }] }] })",
                                      "list"))
                     .Clone(scene.Root());
  Template<> row(ParseData(R"({
    "components": { "Rectangle": { "size": [740, 150] }, "Image": { "sprite": "ui/plates/cell.svg" } }, "children": [
    { "components": { "Rectangle": { "anchor": "Left", "size": [100, 100] }, "Image": { "sprite": "ui/icons/star.svg" } } },
    { "components": { "Rectangle": { "anchor": "Fill" }, "Label": { "text": "The quick brown fox" } } },
    { "components": { "Rectangle": { "anchor": "Right", "size": [210, 112] }, "Image": { "sprite": "ui/plates/button.svg" } }, "children": [
      { "components": { "Rectangle": { "anchor": "Fill" }, "Label": { "text": "Get" } } }] }] })",
                           "row"));
  // Each row is 150 high with 20 between them, so the list is 500 * 150 + 499 * 20 = 84,980 high.
  // It holds 1,500 images and 1,000 labels.
  for (int i = 0; i < 500; ++i) row.Clone(*canvas.Children()[0]->Find("Rows"));
  FrameLoop::Get().RunFrame();
  RenderWorld::Get().DrawToPicture();
  LeaveOutRasteriser();
  Draw(state);
  for (auto _ : state) {
    // The time covers both the loop and the drawing, but the allocations are those of the drawing
    // only, since Draw sets the counter back after the loop has run.
    FrameLoop::Get().RunFrame();
    Draw(state);
  }
}
BENCHMARK(LongList)->Unit(benchmark::kMicrosecond);

}  // namespace Engine
