/*
 * Checks how a wrapper turns a colour into a pure hue and tints the particle systems of its own
 * object and of the children it names, each keeping its own light.
 */
#include "services/scene_tools.h"

#include "framework/module.h"

namespace Vadirivu::Utility::Particle {

TEST(ParticleWrapper, TakesAHueAndKeepsItsLight) {
  EXPECT_EQ(ParticleWrapper::GetHue({0.2f, 0.6f, 0.4f}, 1).r, 0);
  EXPECT_EQ(ParticleWrapper::GetHue({0.2f, 0.6f, 0.4f}, 1).g, 1);
  // The smallest channel goes to 0, the largest to 1, and this one lands between: (0.4 - 0.2) /
  // (0.6 - 0.2) = 0.5.
  EXPECT_NEAR(ParticleWrapper::GetHue({0.2f, 0.6f, 0.4f}, 1).b, 0.5f, 1e-5f);
  EXPECT_EQ(ParticleWrapper::GetHue({0.5f, 0.5f, 0.5f}, 1), (Color{0, 0, 0, 1}));

  Engine::Scene scene;
  auto& wrapper = Template<ParticleWrapper>(Engine::ParseData(R"({
    "components": { "ParticleSystem": {}, "ParticleWrapper": { "main": ".", "particles": ["Smoke"] } },
    "children": [{ "name": "Smoke", "components": { "ParticleSystem": {}, "ParticleWrapper": { "main": "." } } }]
  })",
                                                              "effect"))
                      .Clone(scene.Root());
  auto& smoke = wrapper.Object().Find("Smoke")->Get<Engine::ParticleSystem>();
  smoke.SetStartColor({0.5f, 0.5f, 0.5f});
  wrapper.SetHUE({0.8f, 0.2f, 0.2f});
  EXPECT_EQ(wrapper.Object().Get<Engine::ParticleSystem>().startColor.At(0), (Color{1, 0, 0, 1}));
  // The hue {1, 0, 0} times Smoke's light of 0.5.
  EXPECT_EQ(smoke.startColor.At(1), (Color{0.5f, 0, 0, 1}));
}

}  // namespace Vadirivu::Utility::Particle
