// What a frame of the full toy shop costs the program: 15 people, 300 goods and 110 notes. The calls that let the
// rasteriser work are taken out.

#include <benchmark/benchmark.h>

#include "engine/render/hidden_context.h"
#include "engine/render/rasteriser.h"
#include "engine/render/render_world.h"
#include "idle/shop.h"
#include "shell/main_loop.h"

namespace Vadirivu::Idler {

static void RunFrame() {
  Engine::FrameLoop::Get().RunFrame();
  Engine::RenderWorld::Get().DrawToWindow();
}

// The static makes the set-up run on the first call only. The scene is never deleted, so the
// returned shop outlives every run of the benchmark.
static Shop& FillShop() {
  static auto& shop = []() -> Shop& {
    Engine::MakeHiddenContext();
    Template<>("game.json").Clone((new Engine::Scene)->Root());
    auto run = [](int frames) {
      for (int i = 0; i < frames; ++i) Engine::FrameLoop::Get().RunFrame();
    };
    run(300);
    static const ID visit("ToyShop");
    SharedData::DI().Resolve<Sprocklet::Game::MainLoop::IProcessor>().GetLoop(visit).AsyncRun().Forget();
    run(120);
    auto& shop = Engine::FindLive<Shop>();
    for (int building = 1; building <= 17; ++building) shop.Find(building).Unlock();
    // The six stand in a row, with a first coordinate from -3 to 2.
    for (int i = 0; i < 6; ++i) shop.CreatePerson(CharacterType::Customer, {static_cast<float>(i) - 3, 2});
    // The people get 900 frames to spread out before the holders are filled.
    run(900);
    // Money is piled up to 110 and other goods up to 8 in a holder. A holder with less room stops
    // earlier, because IsFull is asked first. Whatever is then missing from 410 items in use is
    // laid on the floor.
    for (auto& building : shop.buildings)
      for (auto& [id, holder] : building->holders)
        while (!holder.IsFull() && holder.Count() < (id == ProductHolderID::Money ? 110 : 8))
          holder.Add(shop.items->Create(building->gives, Vector3(0)), MoveType::Warp);
    // The rest lies about.
    while (shop.items->CountInUse() < 410) shop.items->Create(ProductType::Duck, shop.ToWorld({0, 10}, 0.1f));
    shop.player->Warp({0, 8});
    // One complete frame is drawn with the rasteriser still at work, before its calls are taken
    // out.
    RunFrame();
    LeaveOutRasteriser();
    return shop;
  }();
  return shop;
}

static void FullShop(benchmark::State& state) {
  auto& shop = FillShop();
  for (auto _ : state) RunFrame();
  // The counters are read after the loop, so they show the shop as the last frame left it.
  state.counters["people"] = static_cast<double>(shop.people.size());
  state.counters["items"] = shop.items->CountInUse();
  state.counters["triangles"] = Engine::RenderWorld::Get().LastCounts().triangles;
}
BENCHMARK(FullShop)->Unit(benchmark::kMicrosecond);

}  // namespace Vadirivu::Idler
