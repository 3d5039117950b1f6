/*
 * Runs the two loops that introduce a big board and checks that each gives back what it took. The
 * first shows the board from near, then whole, and holds the input meanwhile; the second shows a
 * hand and keeps taps from the pins until the player zooms or its patience ends. Each loop is made
 * from JSON and watched through its task, the camera and the input.
 */
#include "../hud/above_a_level.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::VodavaVozazu::Test {

struct BigBoard : AboveALevel {
  IAsyncLoop& Make(const char* loop) {
    return Template<IAsyncLoop>(
               Engine::ParseData(fmt::format(R"({{ "components": {{ {} }} }})", loop), "loop"))
        .Clone(scene->Root());
  }
  IInputManager& Input() const { return *puzzle->gameplay->input; }
  Sprocklet::Camera::Bounds::IProcessor& View() const {
    return *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().bounds;
  }
  bool TakesTaps() const {
    // Both are needed: a loop may close the layer of the pins alone and leave the input active for
    // zooming.
    return Input().IsActive() && Input().IsLayerActive(static_cast<int>(InputLayer::Pin));
  }
};

TEST_F(BigBoard, IsShownFromNearAndThenWhole) {
  auto& show = Make(R"("Challenges.ShowBigBoard": { "blendType": 2 })");
  Play("balloon");
  Input().Activate();
  int blendType = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().BlendType();
  auto far = MainCamera().Position();
  auto run = show.AsyncRun();
  Wait(0.05f);
  EXPECT_GT(MainCamera().Position().x, far.x + 3);
  EXPECT_FALSE(Input().IsActive());
  Wait(3);
  EXPECT_TRUE(run.IsDone());
  EXPECT_NEAR(MainCamera().Position().x, far.x, 0.01f);
  EXPECT_TRUE(Input().IsActive());
  EXPECT_EQ(SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().BlendType(), blendType);
}

TEST_F(BigBoard, IsLookedAtFirst) {
  auto& hand = *UIMain::Get().GetWindow<TutorialHands>().zoomHand;
  auto& teach = Make(R"("Challenges.TeachZoom": { "patience": 2 })");
  Play("balloon");
  Input().Activate();
  auto run = teach.AsyncRun();
  Wait(1);
  EXPECT_TRUE(hand.IsVisible() && hand.Object().IsActiveInTree());
  EXPECT_FALSE(TakesTaps());
  View().ZoomBy(1, Vector3(0));
  Wait(0.1f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_TRUE(TakesTaps());

  View().zoom = 0;
  run = teach.AsyncRun();
  // Longer than the patience of 2 s, and nobody zooms.
  Wait(3);
  EXPECT_TRUE(run.IsDone()) << "he can't do it";
  EXPECT_FALSE(hand.IsVisible());
  EXPECT_TRUE(TakesTaps());
}

}  // namespace Vadirivu::VodavaVozazu::Test
