#include "lamp.h"

#include "../ui/fixture.h"  // a scene that time passes in; ../saving.h has a saver

namespace Vadirivu::Lamp {

struct LampTest : UiTest {};

TEST_F(LampTest, GlowsWhenALevelIsUnlocked) {
  using VodavaVozazu::Game::Info::IProcessor;
  auto& progress = scene->Root().AddChild("progress").Add<IProcessor>();
  SharedData::DI().Register<IProcessor>(progress);
  auto& lamp = Clone<Lamp::IProcessor>(R"({ "components": { "Lamp": { "settings": { "seconds": 0.3 } } } })");
  lamp.Init();
  progress.LastUnlockedLevelNumber.Set(2);
  Pass(0.1f);
  EXPECT_GT(lamp.Brightness(), 0);
}

}  // namespace Vadirivu::Lamp
