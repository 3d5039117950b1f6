/*
 * Runs the warm-up scene frame by frame and checks that it shows its things gradually, reports its
 * end and cleans up after itself. The fixture clones the template, Begin starts the optimizer, and
 * each test then drives it through FrameLoop.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "framework/module.h"
#include "framework/optimizer.h"

namespace Vadirivu::VodavaVozazu {

using Engine::FrameLoop;

struct WarmUp : testing::Test {
  Engine::Scene scene;
  SceneObject& warmUp = Template<>("puzzle/warm-up.json").Clone(scene.Root());
  IOptimizerProcessor<>& optimizer = warmUp.Get<IOptimizerProcessor<>>();
  SceneObject& things = *warmUp.Find("Things");
  SceneObject& camera = *warmUp.Find("Camera");
  // Counted before anything runs, so a larger number later means that the warm-up has added an
  // object of its own.
  std::size_t parts = warmUp.Children().size();

  void Begin() {
    optimizer.Init();
    EXPECT_TRUE(optimizer.IsComplete());
    optimizer.Optimize();
    EXPECT_FALSE(optimizer.IsComplete());
    EXPECT_TRUE(camera.IsActive());
  }
};

TEST_F(WarmUp, ShowsOneThingMoreInEachFrameAndLeavesNothing) {
  Begin();
  std::size_t most = 0;
  bool hadPin = false;
  int frames = 0;
  // The limit of 60 keeps an optimizer that doesn't complete from hanging the test; the check for
  // fewer than 20 then fails.
  for (; frames < 60 && !optimizer.IsComplete(); ++frames) {
    FrameLoop::Get().RunFrame();
    std::size_t seen = 0;
    for (auto& thing : things.Children()) seen += thing->IsActiveInTree() ? 1 : 0;
    EXPECT_LE(seen, most + 1);
    most = std::max(most, seen);
    hadPin |= warmUp.Children().size() > parts;
  }
  EXPECT_LT(frames, 20);
  EXPECT_EQ(most, things.Children().size());
  EXPECT_TRUE(hadPin);
  FrameLoop::Get().RunFrame();
  EXPECT_EQ(warmUp.Children().size(), parts);
  EXPECT_FALSE(things.IsActive());
  EXPECT_FALSE(camera.IsActive());
}

TEST_F(WarmUp, LetsNobodyWaitWhenItEnds) {
  Begin();
  FrameLoop::Get().RunFrame();
  optimizer.Dispose();
  EXPECT_TRUE(optimizer.IsComplete());
  // Goes on for as many frames as a full run may take, in case something is still added after the
  // end.
  for (int i = 0; i < 20; ++i) FrameLoop::Get().RunFrame();
  EXPECT_EQ(warmUp.Children().size(), parts);
}

}  // namespace Vadirivu::VodavaVozazu
