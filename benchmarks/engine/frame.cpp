// What thousands of moving, waiting and growing things cost in a frame.

#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "engine/physics/physics.h"
#include "engine/scene/template.h"
#include "engine/tween/tween.h"

namespace Engine {

// MovingObjects splits this number into groups of 100, so it must stay a multiple of 100 for the
// groups to add up to it.
constexpr int many = 10'000;

/// Frames in which nothing begins or ends must not ask for memory.
static void RunFrames(benchmark::State& state) {
  // Three frames pass before the count begins, so that what the loop asks for at the start is left
  // out. With steps of 1e-6, a tween of length 1000 would need about a billion frames to end, so
  // none ends while the clock runs.
  for (int i = 0; i < 3; ++i) FrameLoop::Get().RunFrame(1e-6f);
  allocations = 0;
  for (auto _ : state) FrameLoop::Get().RunFrame(1e-6f);
  // This is the sum over all measured frames, not the number for one frame.
  state.counters["allocations"] = allocations;
}

static void Tweens(benchmark::State& state) {
  // The tweens hold references to these elements. The vector gets its full size at once and never
  // grows, so the references stay valid until the tweens are killed below.
  std::vector<float> values(many);
  for (auto& value : values)
    TweenTo([&value] { return value; }, [&value](float now) { value = now; }, 1, 1000)
        .SetEase(Ease(state.range(0)));
  RunFrames(state);
  KillAllTweens();
  FrameLoop::Get().RunFrame();
}
// Arguments of a benchmark are whole numbers, so the ease travels as an int and is cast back in
// the body.
BENCHMARK(Tweens)
    ->Arg(static_cast<int>(Ease::OutQuad))
    ->Arg(static_cast<int>(Ease::InOutSine))
    ->Unit(benchmark::kMicrosecond);

static void TransformTweens(benchmark::State& state) {
  Scene scene;
  for (int i = 0; i < many; ++i) LocalMoveTo(scene.Root().AddChild("Thing").transform, {1, 2, 3}, 1000);
  RunFrames(state);
  // The tweens act on transforms of the scene, so they are killed while it still exists.
  KillAllTweens();
  FrameLoop::Get().RunFrame();
}
BENCHMARK(TransformTweens)->Unit(benchmark::kMicrosecond);

// The loop has no exit of its own, which is why the benchmark cancels the token once it has
// measured.
static Task<> GoOnEachFrame(CancellationToken token) {
  while (true) co_await NextFrame(token);
}
static void TasksThatGoOn(benchmark::State& state) {
  CancellationSource source;
  for (int i = 0; i < many; ++i) GoOnEachFrame(source.Token()).Forget();
  RunFrames(state);
  source.Cancel();
  FrameLoop::Get().RunFrame();
}
BENCHMARK(TasksThatGoOn)->Unit(benchmark::kMicrosecond);

// Nothing sets this, so the condition is false at each check and the tasks go on waiting until
// they are cancelled.
static bool isOver = false;
static Task<> WaitForIt(CancellationToken token) {
  co_await WaitUntil([] { return isOver; }, token);
}
static void TasksThatWait(benchmark::State& state) {
  CancellationSource source;
  for (int i = 0; i < many; ++i) WaitForIt(source.Token()).Forget();
  RunFrames(state);
  source.Cancel();
  FrameLoop::Get().RunFrame();
}
BENCHMARK(TasksThatWait)->Unit(benchmark::kMicrosecond);

/// 100 groups of 100, all of which move; then somebody looks where they are.
static void MovingObjects(benchmark::State& state) {
  Scene scene;
  std::vector<Transform*> things;
  for (int i = 0; i < many / 100; ++i) {
    auto& group = scene.Root().AddChild("Group");
    for (int k = 0; k < 100; ++k) things.push_back(&group.AddChild("Thing").transform);
  }
  float x = 0;
  for (auto _ : state) {
    // A new x in each round makes every position differ from the last. In round 3 a group goes to
    // (3, 0, 0) and its things to (0, 3, 0), so each world position depends on both changes.
    ++x;
    for (auto& group : scene.Root().Children()) group->transform.SetLocalPosition({x, 0, 0});
    for (auto* thing : things) thing->SetLocalPosition({0, x, 0});
    for (auto* thing : things) benchmark::DoNotOptimize(thing->ToWorld());
  }
}
BENCHMARK(MovingObjects)->Unit(benchmark::kMicrosecond);

/// 1,000 triggers that touch their neighbours, and one thing that flies through them.
static void RestingTriggers(benchmark::State& state) {
  Scene scene;
  auto add = [&](const Vector3& place) -> auto& {
    auto& object = scene.Root().AddChild("Thing");
    object.transform.SetLocalPosition(place);
    return object.Add<SphereCollider>();
  };
  // The grid is 30 wide with gaps of 0.9: number 31 lies in row 1, column 1, at (0, 0.9, 0.9).
  for (int i = 0; i < 1000; ++i)
    add({0, 0.9f * static_cast<float>(i / 30), 0.9f * static_cast<float>(i % 30)}).isTrigger = true;
  auto& flying = add({0, 0, 0}).Object().transform;
  float way = 0;
  for (auto _ : state) {
    // Columns reach up to 29 * 0.9 = 26.1, so turning back at 26 keeps the flight on the diagonal
    // of the grid.
    way = std::fmod(way + 0.1f, 26.f);
    flying.SetLocalPosition({0, way, way});
    FrameLoop::Get().RunFrame(Physics::StepLength());
  }
}
BENCHMARK(RestingTriggers)->Unit(benchmark::kMicrosecond);

struct Look {
  float size = 1;
  FIELDS(size)
};
class Thing final : public Component {
 public:
  Asset<Look> look;
  Ref<Transform> foot;
  float weight = 1;
  FIELDS(look, foot, weight)
};
// The template text below names the component by this string, so the two must agree.
static const NamedComponent<Thing> thing("Benchmark.Thing");

static void CloneTemplate(benchmark::State& state) {
  std::string children;
  for (int i = 0; i < 333; ++i)
    children +=
        R"({ "name": "Thing", "position": [1, 2, 3], "components": { "Benchmark.Thing": { "look": { "size": 2 }, "foot": "Foot",
                     "weight": 3 } }, "children": [{ "name": "Foot" }, { "name": "Hand" }] },)";
  // 333 things with two children each, the last one and the root make 1,001 objects. Parsing
  // happens once, outside the measured loop, while making and destroying the scene is inside it.
  Template<> things(
      ParseData(R"({ "name": "Things", "children": [)" + children + R"({ "name": "Last" }] })", "things"));
  for (auto _ : state) {
    Scene scene;
    things.Clone(scene.Root());
  }
}
BENCHMARK(CloneTemplate)->Unit(benchmark::kMicrosecond);

}  // namespace Engine
