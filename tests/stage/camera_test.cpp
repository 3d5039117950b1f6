/*
 * Checks a camera rig cloned from JSON against positions worked out by hand. A controller, either
 * bounds or sphere, computes a target and gives it to the current blender, which moves the pose
 * there at once or over several frames. The eye, the shake and the background hang below that
 * pose. Tests therefore compare the blender's position for the target and the pose for what has
 * really moved. Frames last 0.1 seconds, so speeds turn into simple steps.
 */
#include "stage/camera/camera.h"

#include "engine/platform/screen.h"
#include "stage/camera/step_rule.h"

namespace Vadirivu::Sprocklet::Camera {

namespace {

/// A camera that looks along z on a screen of 1080 x 1920, with a picture that isn't shifted.
struct CameraTest : testing::Test {
  // The members are initialised before this body, so the rig is cloned at the old size and Init
  // later runs at the new one.
  CameraTest() { Engine::Screen::Get().Resize({1080, 1920}); }
  ~CameraTest() override {
    // The screen is shared by the tests of the process, so its size is put back.
    Engine::Screen::Get().Resize({540, 960});
    scene.reset();
    NextFrame();
  }
  static void NextFrame() { Engine::FrameLoop::Get().RunFrame(0.1f); }

  // Declared first because the references below point into this scene.
  std::unique_ptr<Engine::Scene> scene = std::make_unique<Engine::Scene>();
  // The three blenders move the same pose: 1 has no motion settings, 2 goes at a constant speed of
  // 10, and 3 tweens. The normal has length 2, so distances come out right only if it is
  // normalised. Two skins share id 2.
  IProcessor& camera = Template<IProcessor>(Engine::ParseData(R"({
    "components": { "CameraRig": {
      "settings": { "defaultBlender": 1, "defaultFov": 60 },
      "main": { "MainCamera": { "camera": "Pose/Eye" } },
      "bounds": { "CameraBounds": { "settings": { "boundsOffset": 1, "east": [1, 0, 0], "north": [0, 1, 0], "normal": [0, 0, -2], "maxZoom": [4, 4] } } },
      "sphere": { "CameraSphere": {} },
      "blenders": {
        "1": { "CameraBlender": { "pose": "Pose", "camera": "Pose/Eye" } },
        "2": { "CameraBlender": { "pose": "Pose", "camera": "Pose/Eye", "settings": { "positionInfo": { "type": "ConstSpeed", "speed": 10 } } } },
        "3": { "CameraBlender.Tweening": { "pose": "Pose", "camera": "Pose/Eye" } }
      },
      "shake": { "CameraShake": { "root": "Pose/Eye", "settings": { "duration": 0.5, "PositionShakeSettings": { "Strength": 1 } } } },
      "worldUI": { "WorldUI": { "camera": "Pose/Eye", "roots": ["Pose/Eye/Back"], "levelBG": { "LevelBackground": {
        "root": "Pose/Eye/Back",
        "skins": [{ "id": 1, "root": "Pose/Eye/Back/A" }, { "id": 2, "root": "Pose/Eye/Back/B" }, { "id": 2, "root": "Pose/Eye/Back/C" }]
      } } } }
    } },
    "children": [{ "name": "Pose", "position": [0, 3, 0], "children": [{ "name": "Eye", "components": { "Camera": {} },
      "children": [{ "name": "Back", "children": [{ "name": "A" }, { "name": "B" }, { "name": "C" }] }] }] }]
  })",
                                                              "camera"))
                           .Clone(scene->Root());
  Bounds::IProcessor& bounds = *camera.bounds;
  Transform& pose = scene->Root().Find("Object/Pose")->transform;
};

void ExpectNear(const Vector3& a, const Vector3& b) {
  EXPECT_LT(glm::distance(a, b), 0.001f) << a.x << ", " << a.y << ", " << a.z;
}

}  // namespace

TEST_F(CameraTest, StartsWhereItStandsAndSwitchesBlendersOnTheWay) {
  camera.Init();
  EXPECT_EQ(camera.BlendType(), 1);
  EXPECT_EQ(camera.main->FoV(), 60);
  EXPECT_FALSE(camera.Blender().IsBlending());
  ExpectNear(pose.Position(), {0, 3, 0});

  // There is no blender 7, so the current one stays.
  camera.SetBlendType(7);
  EXPECT_EQ(camera.BlendType(), 1);
  // The target is given to blender 1 and has to pass to blender 2 at the switch. At speed 10 a
  // frame of 0.1 covers 1, so z = 3 is reached in three frames.
  camera.Blender().position = {0, 3, 3};
  camera.SetBlendType(2);
  NextFrame();
  ExpectNear(pose.Position(), {0, 3, 1});
  EXPECT_TRUE(camera.Blender().IsBlending());
  NextFrame(), NextFrame(), NextFrame();
  ExpectNear(pose.Position(), {0, 3, 3});
  EXPECT_FALSE(camera.Blender().IsBlending());
}

TEST_F(CameraTest, OneControllerAtATime) {
  camera.Init();
  EXPECT_TRUE(camera.sphere->IsActive());
  camera.sphere->pivot = {0, 10, -10};
  camera.sphere->RefreshImmediately();
  ExpectNear(camera.Blender().rotation * Vector3(0, 0, 1), Vector3(0, -1, 1) / std::sqrt(2.f));
  bounds.Activate();
  EXPECT_FALSE(camera.sphere->IsActive());
  // The sphere is inactive now, so its Refresh must not reach the blender.
  camera.sphere->pivot = {5, 5, 5};
  camera.sphere->Refresh();
  NextFrame();
  ExpectNear(camera.Blender().position, {0, 10, -10});
}

TEST_F(CameraTest, FitsABoxAndZooms) {
  camera.Init();
  bounds.Activate();
  bounds.bounds = {{1, 2, 3}, {4, 3, 0}};
  bounds.RefreshImmediately();
  // The box is 8 x 6, and the offset of 1 makes it 9 x 7. On this screen the width decides: 4.5 /
  // 0.5625 = 8 is half the visible height, and 8 / tan 30° = 13.8564.
  ExpectNear(camera.Blender().position, {1, 2, 3 - 13.8564f});
  // The camera may come near until 4 units of width are visible, at 2 / 0.5625 / tan 30° = 6.158;
  // 13.856 - 6.158 = 7.698.
  EXPECT_NEAR(bounds.MaxZoom(), 7.698f, 0.001f);
  EXPECT_EQ(bounds.ScrollSize(), Vector2(0));

  bounds.useZoom = bounds.useScroll = true;
  bounds.zoom = bounds.MaxZoom() / 2;
  bounds.Refresh();
  NextFrame();
  ExpectNear(camera.Blender().position, {1, 2, 3 - 10.0074f});
  // From 10.0074 the view is 6.5 wide, which leaves 9 - 6.5 = 2.5 to scroll.
  EXPECT_NEAR(bounds.ScrollSize().x, 2.5f, 0.001f);

  bounds.zoom = 0;
  // Now the height alone counts: 3.5 / tan 30° = 6.0622, and the sides may be cut off.
  bounds.fitHeight = true;
  bounds.RefreshImmediately();
  ExpectNear(camera.Blender().position, {1, 2, 3 - 6.0622f});
}

TEST_F(CameraTest, FitsAnyBoxAtOnce) {
  camera.Init();
  bounds.Activate();
  // The sizes run from a single point to 5000, so neither a zero extent nor a very long side may
  // break the fit.
  for (Vector3 extents : {Vector3(0), {3, 0, 0}, {0, 40, 0}, {5000, 1, 0}, {2, 5000, 0}})
    for (Vector3 center : {Vector3(0), {-900, 30, 700}}) {
      bounds.bounds = {center, extents};
      bounds.RefreshImmediately();
      // The bounds set the target and this puts the pose there, which the viewport check below
      // needs.
      camera.Blender().RefreshImmediately();
      for (float side : {-1.f, 1.f}) {
        auto corner = camera.main->WorldToViewportPoint(center + extents * side);
        EXPECT_GT(corner.z, 0);
        EXPECT_TRUE(corner.x >= 0 && corner.x <= 1 && corner.y >= 0 && corner.y <= 1)
            << corner.x << ", " << corner.y;
      }
    }
}

TEST_F(CameraTest, PinchingKeepsWhatIsUnderTheFingers) {
  camera.Init();
  bounds.Activate();
  bounds.bounds = {{0, 0, 0}, {8, 12, 0}};
  bounds.useZoom = bounds.useScroll = true;
  // Also with a camera that looks from below, and one that looks from aside.
  for (auto [shift, normal] :
       {std::pair(0.f, Vector3(0, 0, -1)), {0.3f, {0, 0, -1}}, {0, {0.2f, -0.3f, -1}}}) {
    bounds.shift.y = shift;
    bounds.normal = normal;
    bounds.zoom = 0, bounds.scroll = Vector2(0);
    // Refreshed after every step, so the next ZoomBy starts from the picture that the fingers
    // would see.
    auto refresh = [&] {
      bounds.RefreshImmediately();
      camera.Blender().RefreshImmediately();
    };
    refresh();
    ExpectNear(camera.main->WorldToViewportPoint({0, 0, 0}) * Vector3(1, 1, 0), {0.5f, 0.5f, 0});
    Vector3 finger{2, 3, 0};
    auto before = camera.main->WorldToViewportPoint(finger);
    for (int i = 0; i < 5; ++i) {
      bounds.ZoomBy(1, finger);
      refresh();
    }
    // Depth changes with the zoom, so z is multiplied away and just the place on the screen is
    // compared.
    ExpectNear(camera.main->WorldToViewportPoint(finger) * Vector3(1, 1, 0), before * Vector3(1, 1, 0));
    // Shows that the point was held by scrolling. Zooming back out must then undo the scroll
    // completely.
    EXPECT_GT(bounds.scroll.y, 0.5f);
    for (int i = 0; i < 5; ++i) {
      bounds.ZoomBy(-1, finger);
      refresh();
    }
    EXPECT_NEAR(bounds.zoom, 0, 0.001f);
    EXPECT_LT(glm::length(bounds.scroll), 0.001f);
  }
}

/// The camera looks at a board from below its middle, and at other things straight.
TEST_F(CameraTest, EachPlaceHasItsOwnShiftOfThePicture) {
  // Set before Init, so the rig starts with a shifted picture.
  camera.main->EngineCamera()->shift.y = 0.3f;
  camera.Init();
  auto expectInMiddle = [&](const Vector3& place) {
    ExpectNear(camera.main->WorldToViewportPoint(place) * Vector3(1, 1, 0), {0.5f, 0.5f, 0});
  };
  auto& back = scene->Root().Find("Object/Pose/Eye/Back")->transform;
  camera.worldUI->AdjustWorldCanvasToCamera(40);
  auto fitBoard = [&] {
    bounds.Activate();
    bounds.bounds = {{0, 0, 0}, {4, 3, 0}};
    bounds.RefreshImmediately();
    // Needed for blender 3, which doesn't start on a new target by itself.
    camera.Blender().Refresh();
  };
  for (int blender : {1, 2, 3}) {
    camera.SetBlendType(blender);
    fitBoard();
    // Two seconds let blender 2 cover 20 units, more than the way between the two places, and let
    // the tween end.
    for (int i = 0; i < 20; ++i) NextFrame();
    EXPECT_FALSE(camera.Blender().IsBlending()) << blender;
    EXPECT_LT(pose.Position().y, -3);
    expectInMiddle({0, 0, 0});
    expectInMiddle(back.Position());

    camera.sphere->Activate();
    // The look point has to be in the middle of the screen, so the shift used for the board must
    // not remain here.
    camera.sphere->pivot = {0, 10, -10}, camera.sphere->lookPoint = {0, 2, 0};
    camera.sphere->RefreshImmediately();
    camera.Blender().Refresh();
    for (int i = 0; i < 20; ++i) NextFrame();
    expectInMiddle({0, 2, 0});
    expectInMiddle(back.Position());
  }

  fitBoard();
  // Written straight to the blender while the bounds are active. The resize below must keep this
  // view: from z = -8 it looks at {0, 5, 0}.
  camera.Blender().position = {0, 5, -8};
  camera.Blender().shift = Vector2(0);
  camera.Blender().RefreshImmediately();
  Engine::Screen::Get().Resize({1080, 2400});
  expectInMiddle({0, 5, 0});  // it isn't thrown back to the board
}

TEST_F(CameraTest, ATweeningBlenderWaitsToBeTold) {
  camera.Init();
  camera.SetBlendType(3);
  auto& blender = camera.Blender();
  blender.position = {0, 3, 8};
  NextFrame();
  ExpectNear(pose.Position(), {0, 3, 0});
  blender.Refresh();
  // After 0.4 seconds the pose is about halfway from 0 to 8 and still moving.
  for (int i = 0; i < 4; ++i) NextFrame();
  EXPECT_TRUE(blender.IsBlending());
  EXPECT_NEAR(pose.Position().z, 4, 0.5f);
  // Blender 1 takes over the target and reaches it within a frame, and the tween left behind has
  // to stop.
  camera.SetBlendType(1);
  NextFrame();
  ExpectNear(pose.Position(), {0, 3, 8});
  EXPECT_FALSE(blender.IsBlending());
}

TEST_F(CameraTest, ComesToRestAfterAShake) {
  camera.Init();
  auto& eye = camera.main->EngineCamera()->Object().transform;
  for (bool isStopped : {false, true}) {
    camera.shake->Play();
    NextFrame(), NextFrame();
    EXPECT_GT(glm::length(eye.LocalPosition()), 0.01f);
    if (isStopped) camera.shake->Stop();
    // Left alone, the shake has run for 0.2 seconds, and five more frames take it past its
    // duration of 0.5. After Stop the eye must be back without another frame.
    for (int i = 0; i < 5 && !isStopped; ++i) NextFrame();
    EXPECT_FALSE(camera.shake->IsPlaying());
    ExpectNear(eye.LocalPosition(), Vector3(0));
  }
}

TEST_F(CameraTest, APictureFillsTheView) {
  camera.Init();
  camera.worldUI->AdjustWorldCanvasToCamera(10);
  auto& back = *scene->Root().Find("Object/Pose/Eye/Back");
  // At distance 10 the view is 2 * 10 * tan 30° = 11.547 high and 0.5625 times that wide.
  ExpectNear(back.transform.LocalScale(), {6.4952f, 11.547f, 1});
  ExpectNear(back.transform.LocalPosition(), {0, 0, 10});
  // This is the middle of the screen, with the depth multiplied by the width of 1080.
  ExpectNear(WorldToWidthScreenPos(*camera.main, back.transform.Position(), 1080), {540, 960, 10 * 1080});
  auto& picture = *camera.worldUI->levelBG;
  EXPECT_FALSE(picture.HasSkinVariant(3));
  picture.Show(2);
  std::string seen;
  for (auto& skin : back.Children())
    if (skin->IsActiveInTree()) seen += skin->Name();
  // B and C both have id 2, and the first one is shown.
  EXPECT_EQ(seen, "B");
  picture.Hide();
  EXPECT_FALSE(back.IsActiveInTree());
  Engine::Screen::Get().Resize({1920, 1920});
  NextFrame();
  // The size follows the window even while the picture is hidden; in a square window both sides
  // are 11.547.
  ExpectNear(back.transform.LocalScale(), {11.547f, 11.547f, 1});
}

TEST_F(CameraTest, AnotherWindowIsFittedAtOnce) {
  camera.Init();
  bounds.Activate();
  bounds.bounds = {{0, 0, 0}, {4, 3, 0}};
  bounds.RefreshImmediately();
  Engine::Screen::Get().Resize({1080, 2400});
  // No refresh or frame comes between. The screen's ratio is now 0.45, so 4.5 / 0.45 = 10 and 10 /
  // tan 30° = 17.3205.
  ExpectNear(pose.Position(), {0, 0, -17.3205f});
  Engine::Screen::Get().Resize({1920, 1080});  // as on 1080 x 1920, in the middle
  ExpectNear(pose.Position(), {0, 0, -13.8564f});

  camera.main->EngineCamera()->farPlane = 90;
  // So narrow a window puts the camera farther away than the far plane of 90, which has to move
  // out behind the board.
  Engine::Screen::Get().Resize({100, 1920});
  float distance = camera.main->WorldToViewportPoint({0, 0, 0}).z;
  EXPECT_GT(distance, 100);
  EXPECT_GT(camera.main->FarClipPlane(), distance + 10) << "the narrowest window still shows the board";
}

TEST(StepRule, GoesAtItsPace) {
  using Blender::BlenderType, Blender::StepRule;
  StepRule constant({.type = BlenderType::ConstSpeed, .speed = 10});
  EXPECT_NEAR(constant.Blend(3, 0.1f), 1, 1e-5f);
  // A step of 1 would overshoot, so it is cut to the 0.5 that is left.
  EXPECT_EQ(constant.Blend(0.5f, 0.1f), 0.5f);
  StepRule soft({.type = BlenderType::SpeedAndLerp,
                 .initialSpeed = 1,
                 .maxSpeed = 10,
                 .acceleration = 5,
                 .lerpStrength = 2});
  // The speed first grows from 1 by 5 * 0.1 to 1.5, which gives 0.15 in 0.1 seconds.
  EXPECT_NEAR(soft.Blend(100, 0.1f), 0.15f, 1e-5f);
  // Near the goal the speed is limited to distance times lerpStrength, 0.5 * 2 = 1. The next call
  // speeds up from there and gives 0.15 again.
  EXPECT_NEAR(soft.Blend(0.5f, 0.1f), 0.1f, 1e-5f);  // the speed falls to 1
  EXPECT_NEAR(soft.Blend(100, 0.1f), 0.15f, 1e-5f);
  EXPECT_EQ(soft.Blend(100, 0), 0);
  StepRule lerp({.type = BlenderType::Lerp, .lerpStrength = 4});
  // 4 * 0.5 would be twice the way, so the share is capped at the whole distance.
  EXPECT_EQ(lerp.Blend(2, 0.5f), 2);
}

}  // namespace Vadirivu::Sprocklet::Camera
