/*
 * Checks that a light is handled through one object: its root names the same child as light and as
 * Main, so deactivating the root turns the lamp off, and a colour set on Main reaches the lamp's
 * engine light.
 */
#include "stage/light/light.h"

#include "engine/render/camera.h"

namespace Vadirivu::LightTest {

TEST(SceneLight, IsSwitchedAsOne) {
  Engine::Scene scene;
  auto& light =
      Template<Shared::Light::IProcessor>(
          Engine::ParseData(R"({ "components": { "SceneLight": { "light": "Lamp", "Main": "Lamp" } },
    "children": [{ "name": "Lamp", "components": { "Light": {}, "MainLight": { "light": "." } } }] })",
                            "test"))
          .Clone(scene.Root());
  light.Init();
  auto& lamp = *light.Object().Find("Lamp");
  EXPECT_TRUE(light.IsActive() && lamp.IsActive());
  light.Main->SetColor({1, 0, 0, 1});
  EXPECT_EQ(lamp.Get<Engine::Light>().color, (Color{1, 0, 0, 1}));
  light.Deactivate();
  EXPECT_FALSE(lamp.IsActive());
}

}  // namespace Vadirivu::LightTest
