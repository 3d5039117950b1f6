/*
 * Checks the tutorial hands with their dark zones, and the joystick. Positions are compared on the
 * screen or read back from the material, so the tests cover what is drawn and not only what was
 * set. The joystick tests send touches through the engine's input and let a frame pass after each,
 * then read the direction.
 */
#include <gtest/gtest.h>

#include "engine/render/material.h"
#include "fixture.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/joystick.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::HandsTest {

using Hands = UiTest;

// Reads the spot back from the zone's own material, the values that its shader works with.
static Vector2 Light(const SceneObject& zone, std::size_t index) {
  auto points = zone.Get<Engine::Image>().OwnMaterial().GetArray(Engine::PropertyId("_Points"));
  return {points[index].x, points[index].y};
}
static int LightCount(const SceneObject& zone) {
  return static_cast<int>(
      zone.Get<Engine::Image>().OwnMaterial().GetFloat(Engine::PropertyId("_PointsCount")));
}

/// Also in a window that is wider than high: there the spots must be round and in their places, too.
TEST_F(Hands, LightFallsWhereThePointIs) {
  for (auto size : {Vector2(500, 1000), Vector2(1000, 500)}) {
    Engine::Screen::Get().Resize(size);
    auto& hands = Clone<TutorialHands>(R"({ "template": "ui/screens/tutorial-hands.json" })");
    PassFrame();
    hands.Init();
    hands.ShowImmediately();
    auto& zone = hands.darkZone->Object();
    hands.darkZone->SetLightPoints({{0.2f, 0.3f}});
    hands.darkZone->ShowImmediately();
    auto& rectangle = zone.Get<Engine::Rectangle>();
    EXPECT_EQ(rectangle.Width(), rectangle.Height());
    // Spots are measured from the zone's lower left corner in canvas heights, on both axes. One
    // unit for x and y keeps them round in a wide window.
    auto place = rectangle.Inside().min + Light(zone, 0) * hands.CanvasResolution().y;
    auto seen = Engine::Canvas::Of(zone).ToScreen(zone.transform.PointToWorld({place, 0}));
    EXPECT_LT(glm::distance(seen, size * Vector2(0.2f, 0.3f)), 1) << size.x;

    // The hand takes canvas units where the dark zone takes shares of the screen, hence the
    // multiplication.
    hands.obliqueHand->SetPosition(Vector2(0.2f, 0.3f) * hands.CanvasResolution());
    hands.obliqueHand->ShowImmediately();
    auto& root = hands.obliqueHand->Object().Find("Root")->transform;
    EXPECT_LT(glm::distance(Engine::Canvas::Of(zone).ToScreen(root.Position()), seen), 1);
    // The next round needs hands that are built for the other window size.
    hands.Object().Destroy();
  }
}

TEST_F(Hands, MakeWayForScreensThatOpenAboveALevel) {
  auto& hands = Clone<TutorialHands>(R"({ "template": "ui/screens/tutorial-hands.json" })");
  hands.Init();
  hands.ShowImmediately();
  auto& group = hands.Object().Get<Engine::CanvasGroup>();
  {
    // The hands fade out for as long as this object lives; leaving the braces ends the block and
    // brings them back.
    InputBlock block;
    Pass(0.3f);
    EXPECT_EQ(group.alpha, 0);
  }
  Pass(0.3f);
  EXPECT_EQ(group.alpha, 1);
}

TEST_F(Hands, ALineOfLightHasEvenSteps) {
  auto& zone = Clone<LineDarkZone>(
      R"({ "components": { "Rectangle": {}, "Image": { "color": "#00000080", "material": { "shader": "shaders/spots.json" } }, "LineDarkZone": { "lineStep": 0.125 } } })");
  zone.Init();
  // With a step of 0.125 these lengths are 3.5, 2.5, 1, 0 and 80 steps. The steps are rounded,
  // halves to the even number, and one light is added for the start: 3.5 gives 4 + 1, 2.5 gives 2
  // + 1. The last case shows the limit of 50.
  struct {
    float length;
    int lights;
  } cases[] = {{0.4375f, 5}, {0.3125f, 3}, {0.125f, 2}, {0, 1}, {10, 50}};
  for (auto& [length, lights] : cases) {
    zone.SetLightLine({0, 0.5f}, {0, 0.5f + length});
    EXPECT_EQ(LightCount(zone.Object()), lights) << length;
  }
  zone.Show();
  Pass(0.25f);
  // The colour's alpha of 80 hex is about 0.5, and after 0.25 seconds some three quarters of it
  // are reached.
  EXPECT_NEAR(zone.Object().Get<Engine::Image>().color.a, 0.37f, 0.02f);
  zone.Hide();
  Pass(0.45f);
  // The object stays active until it has faded out, which takes between 0.45 and 0.55 seconds.
  EXPECT_TRUE(zone.Object().IsActive());
  Pass(0.1f);
  EXPECT_FALSE(zone.Object().IsActive());
}

/// What they point at moves when the window changes its size.
TEST_F(Hands, FollowWhatTheyShow) {
  auto& hands = Clone<TutorialHands>(R"({ "template": "ui/screens/tutorial-hands.json" })");
  hands.Init();
  Vector2 target(0.2f, 0.3f);
  // Captures target by reference, so the hands see the new place when they ask again after the
  // change below.
  auto to = [&] { return target; };
  hands.PointAt(*hands.obliqueHand, to, untilEnd.Token());
  CancellationSource shown;
  hands.Swipe(to, to, shown.Token(), true);
  Pass(0.8f);
  EXPECT_TRUE(hands.IsTeaching());
  target = {0.6f, 0.5f};
  Engine::Screen::Get().Resize({1000, 500});
  Pass(0.1f);
  auto seen = target * hands.CanvasResolution();
  EXPECT_LT(glm::distance(hands.obliqueHand->Position(), seen), 1);
  EXPECT_LT(glm::distance(hands.swipeHand->Object().Get<Engine::Rectangle>().AnchoredPosition(), seen), 1);
  // In heights of the 1000 by 500 window, x is 0.6 * 2 = 1.2. The zone is a square two heights
  // wide that begins half a height below the window, so y is 0.5 + 0.5 = 1.
  EXPECT_LT(glm::distance(Light(hands.lineDarkZone->Object(), 0), Vector2(1.2f, 1)), 0.01f);
  shown.Cancel();
  Pass(0.6f);
  EXPECT_FALSE(hands.swipeHand->IsSwiping());
  EXPECT_FALSE(hands.lineDarkZone->Object().IsActive());
}

TEST_F(Hands, ASwipeEndsWhenItIsStopped) {
  auto& hands = Clone<TutorialHands>(R"({ "template": "ui/screens/tutorial-hands.json" })");
  hands.Init();
  hands.ShowImmediately();
  auto& swipe = *hands.swipeHand;
  auto from = [] { return Vector2(0.1f); };
  auto to = [] { return Vector2(0.5f); };
  auto once = swipe.Animate(from, to, untilEnd.Token());
  // By now the hand has reached its end, but the swipe only counts as done a little later.
  Pass(2.1f);
  EXPECT_FALSE(once.IsDone());
  EXPECT_LT(glm::distance(swipe.Object().Get<Engine::Rectangle>().AnchoredPosition(),
                          0.5f * hands.CanvasResolution()),
            1);
  Pass(0.15f);
  EXPECT_TRUE(once.IsDone());
  swipe.AnimateOnAndOn(from, to);
  // Longer than two single swipes, so it must have started over by itself.
  Pass(5);
  EXPECT_TRUE(swipe.IsSwiping());
  swipe.StopAnimate();
  Pass(0.35f);
  EXPECT_FALSE(swipe.IsSwiping());
  EXPECT_EQ(swipe.Object().Get<Engine::CanvasGroup>().alpha, 0);
}

// A joystick in the middle of the 540 by 960 window, ready for touches once it is initialised,
// activated and a frame has passed.
struct Thumb : UiTest {
  Joystick& stick = Clone<Joystick>(R"({ "template": "ui/joystick.json" })");
  Thumb() {
    stick.Init();
    stick.Activate();
    PassFrame();
  }
  /// In radii, from the middle.
  void Press(Vector2 place, int finger = 0) {
    // One radius is 80 pixels, so {0.5, 0} lands on (310, 480).
    Engine::Input::Get().Press(finger, Vector2(270, 480) + place * 80.f);
    PassFrame();
  }
  void Move(Vector2 place, int finger = 0) {
    Engine::Input::Get().Move(finger, Vector2(270, 480) + place * 80.f);
    PassFrame();
  }
  void Release(int finger = 0) {
    Engine::Input::Get().Release(finger);
    PassFrame();
  }
};

TEST_F(Thumb, TheStickFollowsTheNewestFinger) {
  int clicks = 0;
  stick.Clicked.Subscribe(untilEnd.Token(), [&] { ++clicks; });
  Press({0.5f, 0});
  EXPECT_LT(glm::distance(stick.Direction(), Vector2(0.5f, 0)), 0.01f);
  // Beyond the rim the direction keeps a length of 1.
  Move({2, 0});
  EXPECT_LT(glm::distance(stick.Direction(), Vector2(1, 0)), 0.01f);
  Press({0, 0.8f}, 1);
  Move({-2, 0});
  Release();
  EXPECT_GT(stick.Direction().y, 0.7f) << "the first one only rests there";
  Release(1);
  EXPECT_EQ(stick.Direction(), Vector2(0));
  EXPECT_EQ(clicks, 2);

  stick.SetDeadZone(0.5f);
  Press({0.3f, 0});
  EXPECT_EQ(stick.Direction(), Vector2(0));
  Move({0, 0.9f});
  EXPECT_GT(stick.Direction().y, 0.8f);
  // The finger is still down here, so the direction must be cleared without a release.
  stick.Deactivate();
  EXPECT_EQ(stick.Direction(), Vector2(0)) << "it went while it was held";
}

TEST_F(Thumb, AnotherFingerOnlyInterrupts) {
  Press({0, 0.8f});
  Press({0.5f, 0}, 1);
  EXPECT_GT(stick.Direction().x, 0.4f);
  // The first finger gets the stick back at the place where it still rests, without having to
  // move.
  Release(1);
  EXPECT_GT(stick.Direction().y, 0.7f);
  Move({0, -0.8f});
  EXPECT_LT(stick.Direction().y, -0.7f);
}

TEST_F(Thumb, AFingerThatComesAndRestsLeavesTheStickAlone) {
  Press({0, 0});
  Move({0, 0.8f});
  Press({0, 0}, 1);
  // Coming down in the middle and straying by 0.3 is too little to take over; 0.9 is enough. After
  // that the first finger's small move from 0.8 to 0.75 does not win the stick back.
  Move({0.3f, 0}, 1);
  EXPECT_GT(stick.Direction().y, 0.7f);
  Move({0.9f, 0}, 1);
  EXPECT_GT(stick.Direction().x, 0.8f) << "it moves";
  Move({0, 0.75f});
  EXPECT_GT(stick.Direction().x, 0.8f) << "the other one trembles";
  Release(1);
  EXPECT_GT(stick.Direction().y, 0.7f);
}

TEST_F(Thumb, SnapsToEightDirections) {
  stick.SnapX = stick.SnapY = true;
  // Angles run clockwise from up and go to the nearest multiple of 45: 30 becomes the diagonal, 10
  // stays up. Diagonals are {1, 1} and are not shortened to length 1.
  struct {
    float degreesFromUp;
    Vector2 direction;
  } cases[] = {{30, {1, 1}}, {80, {1, 0}}, {10, {0, 1}}, {-100, {-1, 0}}, {170, {0, -1}}, {-135, {-1, -1}}};
  Press({0.1f, 0.1f});
  for (auto& [angle, direction] : cases) {
    Move(0.9f * Vector2(std::sin(glm::radians(angle)), std::cos(glm::radians(angle))));
    EXPECT_EQ(stick.Direction(), direction) << angle;
  }
}

}  // namespace Vadirivu::HandsTest
