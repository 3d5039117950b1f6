/*
 * Runs a counting label and a punched scale frame by frame and checks where they end.
 */
#include "band_challenge/rubber/effects.h"

namespace Vadirivu::EffectsTest {

TEST(Effects, EndWhereTheyShould) {
  Engine::Scene scene;
  auto& loop = Engine::FrameLoop::Get();
  auto& label = scene.Root().Add<Engine::Label>();
  TweenTextInt(label, 10, 20, 0.5f, Engine::Ease::Linear, "+", "%");
  // After 0.01 of 0.5 seconds the number is at most 10.2.
  loop.RunFrame(0.01f);
  EXPECT_EQ(label.text, "+10%");
  loop.RunFrame(1);
  EXPECT_EQ(label.text, "+20%");

  auto& data = Engine::ParseData(
      R"({"scale": [2, 2, 2], "components": {"PunchScale": {"animationObject": "."}}})", "punch");
  auto& punch = Template<IAnimator<>>(data).Clone(scene.Root());
  auto& transform = punch.Object().transform;
  // Each Play interrupts the one before; the scale must still return to 2, not to a half punched
  // one.
  for (int i = 0; i < 3; ++i) {
    punch.Play();
    loop.RunFrame(0.1f);
    loop.RunFrame(0.1f);
    EXPECT_NE(transform.LocalScale(), Vector3(2));
  }
  punch.Stop();
  EXPECT_EQ(transform.LocalScale(), Vector3(2));
}

}  // namespace Vadirivu::EffectsTest
