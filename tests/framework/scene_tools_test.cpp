/*
 * Checks two scene helpers: the tinting of particle systems by hue, and mouse events from a
 * collider under a camera. The second test plays a finger through Input and the frame loop and
 * gathers the detector's signals in one string, whose order is compared at the end.
 */
#include "framework/scene_tools.h"

#include "engine/input/input.h"
#include "framework/module.h"

namespace Vadirivu::Utility::Particle {

TEST(ParticleWrapper, TakesAHueAndKeepsItsLight) {
  // The smallest channel is taken off and the rest stretched until the largest is 1: (0.2, 0.6,
  // 0.4) gives (0, 0.4, 0.2), then (0, 1, 0.5). Grey has nothing left to stretch and gives black.
  EXPECT_EQ(ParticleWrapper::GetHue({0.2f, 0.6f, 0.4f}, 1).r, 0);
  EXPECT_EQ(ParticleWrapper::GetHue({0.2f, 0.6f, 0.4f}, 1).g, 1);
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
  // This grey of 0.5 is the smoke's light; the hue (1, 0, 0) is scaled by it, so red ends at 0.5.
  smoke.SetStartColor({0.5f, 0.5f, 0.5f});
  wrapper.SetHUE({0.8f, 0.2f, 0.2f});
  EXPECT_EQ(wrapper.Object().Get<Engine::ParticleSystem>().startColor.At(0), (Color{1, 0, 0, 1}));
  EXPECT_EQ(smoke.startColor.At(1), (Color{0.5f, 0, 0, 1}));
}

}  // namespace Vadirivu::Utility::Particle

namespace Vadirivu::SDK {

TEST(ColliderMouseDetector, HearsClicksOnItsBall) {
  std::string heard;
  {
    Engine::Input::Get().Reset();
    Engine::Scene scene;
    auto& ball = Template<ColliderMouseDetector>(Engine::ParseData(R"({
      "components": { "SphereCollider": {}, "ColliderMouseDetector": {} },
      "children": [{ "position": [0, 0, -5], "components": { "Camera": {} } }]
    })",
                                                                   "ball"))
                     .Clone(scene.Root());
    auto hear = [&](Signal<>& signal, const char* name) {
      signal.Subscribe({}, [&heard, name] { heard += name; });
    };
    hear(ball.OnMouseDownEvent, "down "), hear(ball.OnMouseUpAsButtonEvent, "click "),
        hear(ball.OnMouseUpEvent, "up ");
    hear(ball.OnMouseEnterEvent, "enter "), hear(ball.OnMouseExitEvent, "exit ");
    auto tap = [](Vector2 from, Vector2 to) {
      Engine::Input::Get().Press(0, from);
      for (int i = 0; i < 2; ++i) Engine::FrameLoop::Get().RunFrame();
      Engine::Input::Get().Move(0, to);
      Engine::Input::Get().Release(0);
      for (int i = 0; i < 3; ++i) Engine::FrameLoop::Get().RunFrame();
    };
    // Adds "enter down click up ". The pointer stays on the ball, so the next tap has no enter,
    // and as it is let go outside, it gives down, exit and up but no click. The last two add
    // nothing: one misses the ball, the other finds the detector switched off.
    tap({270, 480}, {270, 480});
    tap({270, 480}, {20, 20});
    tap({20, 20}, {20, 20});
    ball.SetActiveInput(false);
    tap({270, 480}, {270, 480});
  }
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(heard, "enter down click up down exit up ");
}

}  // namespace Vadirivu::SDK
