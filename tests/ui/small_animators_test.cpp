/*
 * Runs the small animators for measured times and reads scale, place, angle and colour in between.
 * Apart from the right values at the right moment, the tests look at what remains: an animator
 * that is stopped, restarted or switched off in the middle must not leave its object in a half-way
 * state.
 */
#include "ui/views/small_animators.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/widgets/level_sticks.h"

namespace Vadirivu::SmallAnimatorsTest {

struct SmallAnimators : UiTest {
  static float ScaleOf(const Engine::Component& component) {
    return component.Object().transform.LocalScale().x;
  }
};

TEST_F(SmallAnimators, ShineRunsOverAButtonOfAnySize) {
  auto& shine = Clone<BlinkAnimator>(R"({ "scale": [2, 2, 2], "components": { "Rectangle": {},
    "BlinkAnimator": { "bounceRoot": ".", "blink": "Shine", "bounceScale": 1.5, "blinkDuration": 0.5, "blinkDelay": 0.5 } },
    "children": [{ "name": "Shine", "components": { "Rectangle": {}, "Image": { "color": "#ffffff00" } } }] })");
  auto& light = shine.Object().Find("Shine")->Get<Engine::Image>();
  auto x = [&] { return light.Object().transform.LocalPosition().x; };
  shine.StartAnimate();
  Pass(0.3f);
  EXPECT_GT(ScaleOf(shine), 2.1f);
  shine.StartAnimate();
  EXPECT_EQ(ScaleOf(shine), 2) << "it begins from the size that the button has by itself";
  Pass(0.4f);
  // 0.4 s after the restart the light still waits at its start for the blinkDelay of 0.5 s to end,
  // but it has been fading in meanwhile.
  EXPECT_EQ(x(), -200);
  EXPECT_GT(light.color.a, 0.7f);
  Pass(0.35f);
  // 0.75 s less the delay of 0.5 s is half of the blinkDuration, so the light is about halfway
  // across, from -200 to the middle.
  EXPECT_NEAR(x(), 0, 60);
  shine.PauseAnimate();
  auto paused = x();
  Pass(0.2f);
  EXPECT_EQ(x(), paused);
  shine.ContinueAnimate();
  shine.StopAnimate(true);
  Pass(0.2f);
  EXPECT_EQ(light.color.a, 0);
  EXPECT_EQ(ScaleOf(shine), 2);
}

TEST_F(SmallAnimators, BounceComesBack) {
  auto& bounce = Clone<BounceAnimator>(R"({ "components": { "Rectangle": {}, "BounceAnimator": {} } })");
  bounce.SingleTimeAnimate();
  Pass(0.4f);
  EXPECT_NEAR(ScaleOf(bounce), 1.16f, 0.01f);
  Pass(0.45f);
  // Exactly 1, since a remainder from each bounce would let the size creep.
  EXPECT_EQ(ScaleOf(bounce), 1);
  bounce.StartContinuousAnimate();
  Pass(2);
  EXPECT_GT(ScaleOf(bounce), 1.05f);
  bounce.StopAnimate();
  EXPECT_EQ(ScaleOf(bounce), 1);
}

TEST_F(SmallAnimators, TurnsOnFromLoopToLoop) {
  auto& turning = Clone<RotateAnimator>(
      R"({ "components": { "Rectangle": {}, "RotateAnimator": { "rotation": [0, 0, 90], "duration": 0.5 } } })");
  auto angle = [&] { return turning.Object().transform.LocalEuler().z; };
  Pass(0.75f);
  // One and a half loops of 90 degrees make 135; a second loop that began from 0 again would give
  // 45.
  EXPECT_NEAR(angle(), 135, 4);
  turning.Object().SetActive(false);
  auto stopped = angle();
  Pass(0.2f);
  EXPECT_EQ(angle(), stopped);
}

TEST_F(SmallAnimators, GlowFadesBackToHowItWas) {
  auto& glow = Clone<GlowAnimator>(R"({ "components": { "Rectangle": {}, "Image": { "color": "#ff0000" },
    "GlowAnimator": { "glowIcon": ".", "endGlowScale": 1.5 } } })");
  auto& icon = glow.Object().Get<Engine::Image>();
  glow.Init();
  glow.StartGlowAnimation();
  Pass(0.5f);
  // Green has risen from 0, so the red icon is nearly white; after the stop it must be pure red
  // again.
  EXPECT_GT(icon.color.g, 0.95f);
  EXPECT_GT(ScaleOf(glow), 1.45f);
  glow.StopGlowAnimation();
  Pass(0.6f);
  EXPECT_EQ(icon.color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(ScaleOf(glow), 1);
}

TEST_F(SmallAnimators, PulseOfAStickLeavesNoDent) {
  auto& stick = Clone<CounterStick>(R"({ "components": { "Rectangle": {}, "CounterStick": {
    "levelTypeStickImage": "Stick", "levelTypeIconImage": "Icon" } }, "children": [
    { "name": "Stick", "components": { "Rectangle": {}, "Image": {} } },
    { "name": "Icon", "components": { "Rectangle": {}, "Image": {} } }] })");
  auto& icon = stick.Object().Find("Icon")->Get<Engine::Image>();
  Pass(2.05f);
  EXPECT_NE(ScaleOf(icon), 1);
  // Switched off in mid-pulse and on again, the icon must have its full size, or the next pulse
  // would start from a dented one.
  stick.Object().SetActive(false);
  stick.Object().SetActive(true);
  EXPECT_EQ(ScaleOf(icon), 1);
}

}  // namespace Vadirivu::SmallAnimatorsTest
