#include "debug/screen.h"
#include "engine/input/input.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"

namespace Vadirivu::Debug {

namespace {

struct MenuTest : testing::Test {
  MenuTest() {
    auto& canvas = scene->Root().AddChild("canvas");
    canvas.layer = Engine::uiLayer;
    canvas.Add<Engine::Rectangle>();
    canvas.Add<Engine::Canvas>();
    Template<>("debug/screen.json").Clone(canvas);
    Pass();
  }
  static void Pass(int frames = 2) {
    for (; frames > 0; --frames) Engine::FrameLoop::Get().RunFrame();
  }
  std::optional<Engine::Scene> scene{"Scene"};
};


}  // namespace

}  // namespace Vadirivu::Debug
