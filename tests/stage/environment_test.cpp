/*
 * Builds a small stage from the camera and environment templates and checks what the player would
 * see of it: skins, ground, positioners, a falling picture and props. The camera is put into
 * shared data before the environment is initialised, and its bounds and blender are refreshed at
 * once, so positions are known when a test starts. Tests then load a level, move the camera or
 * resize the window, run frames and compare world places with viewport or screen points. Shared
 * data, level flags, the screen and the frame loop are global, so changes to them outlast a scene.
 */
#include "stage/environment/environment.h"

#include "engine/platform/screen.h"
#include "engine/render/renderer.h"
#include "services/progress/game_data.h"
#include "stage/environment/background.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::Sprocklet::Environment {

namespace {

/// The environment of the game, before its camera.
struct EnvironmentTest : testing::Test {
  EnvironmentTest() {
    // The order matters: the camera is registered before the environment is initialised, so that a
    // lookup made during Init can find it.
    camera.Init();
    SharedData::DI().Register<Camera::IProcessor>(camera);
    environment.Init();
    camera.bounds->Activate();
    // A centre and half sizes: the view spans y from -3 to 5 and z from -1 to 5, and is flat along
    // x, the axis of depth on this stage.
    camera.bounds->bounds = {{0, 1, 2}, {0, 4, 3}};
    camera.bounds->RefreshImmediately();
    camera.Blender().RefreshImmediately();
  }
  // The registration goes before the scene that owns the camera, so shared data never refers to a
  // destroyed one. The last frame runs with the scene gone and gives work still waiting on the
  // loop its turn before the next test.
  ~EnvironmentTest() override {
    VodavaVozazu::GameData::LevelFlags = Sprackle::LevelFlags::None;
    SharedData::Reset();
    scene.reset();
    Engine::FrameLoop::Get().RunFrame();
  }
  // The given JSON is pasted in as the only child of a canvas, so it must be one complete object.
  // A frame runs before returning, so callers meet the HUD after its first update.
  void ShowHud(const std::string& hud) {
    auto& ui = Engine::ParseData(
        R"({ "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} }, "children": [)" +
            hud + "] }",
        "ui");
    Template<UIMain>(ui).Clone(scene->Root()).Init();
    Engine::FrameLoop::Get().RunFrame();
  }
  /// The visible things, by name.
  std::string Skins() const {
    // Each name is followed by a space, hence "Beach " in the expectations. The ground is left
    // out, so an empty string means that no skin is shown.
    std::string names;
    for (auto& child : environment.background->Object().Children())
      if (child->IsActiveInTree() && child->Name() != "Ground") names += child->Name() + " ";
    return names;
  }

  // The scene must stay first: members are initialised in this order, the templates are cloned
  // into its root, and the loader is reached through the environment.
  std::unique_ptr<Engine::Scene> scene = std::make_unique<Engine::Scene>();
  Camera::IProcessor& camera = Template<Camera::IProcessor>("stage/camera.json").Clone(scene->Root());
  IProcessor& environment = Template<IProcessor>("stage/environment.json").Clone(scene->Root());
  Loader::IProcessor& loader = *environment.loader;
};

}  // namespace

TEST_F(EnvironmentTest, EachHasALookOfItsOwn) {
  EXPECT_EQ(Skins(), "");
  std::set<std::string> colors;
  for (auto [id, skin] : {std::pair(1, "Beach "),
                          {2, "Candyshop "},
                          {3, "Fashion "},
                          {4, "Kitchen "},
                          {5, "Office "},
                          {6, "RichWide "},
                          {7, "Neon "},
                          {42, "Office "}}) {
    loader.LoadImmediately(id);
    EXPECT_EQ(Skins(), skin);
    auto color = environment.background->view->GroundColor();
    colors.insert(fmt::format("{} {} {}", color.r, color.g, color.b));
    // Loading over a level that is still loaded changes nothing; the skin can only be replaced
    // after an unload.
    loader.LoadImmediately(1);
    EXPECT_EQ(Skins(), skin) << "it is unloaded first";
    loader.UnloadImmediately();
    EXPECT_EQ(Skins(), "");
  }
  // Eight levels give seven colours, since 42 wears the same Office skin as 5.
  EXPECT_EQ(colors.size(), 7);

  auto& view = *environment.background->view;
  auto own = view.GroundColor();
  // With pure red behind, the red channel stays as it was and only the blue one drops.
  view.SetColorBehind({1, 0, 0});
  EXPECT_EQ(view.GroundColor().r, own.r);
  EXPECT_LT(view.GroundColor().b, own.b) << "what lies behind shines through";
}

TEST_F(EnvironmentTest, TheGroundIsAsWideAsTheView) {
  loader.LoadImmediately(1);
  auto& ground = environment.background->view->ScaleRoot();
  // The width of the view depends on depth, so it is measured at the centre of the bounds. From
  // 0.02 to 0.98 the ground takes 96% of the viewport.
  float depth = glm::distance(camera.Blender().position, Vector3(0, 1, 2));
  float width = glm::distance(camera.main->ViewportToWorldPoint({0.02f, 0.5f, depth}),
                              camera.main->ViewportToWorldPoint({0.98f, 0.5f, depth}));
  EXPECT_NEAR(ground.LocalScale().x, width, 0.001f);
  EXPECT_LT(glm::distance(ground.Position(), Vector3(0.4f, 1, 2)), 0.001f);
}

TEST_F(EnvironmentTest, HasThingsInTheCornersOfAnyWindow) {
  ShowHud(R"({ "template": "ui/screens/hud.json" })");
  loader.LoadImmediately(1);
  auto& starfish = scene->Root().Find("Environment/Background/Beach/Starfish 1")->transform;
  auto& screen = Engine::Screen::Get();
  // Multiplying x by the aspect puts both axes in units of window height, and dividing by the
  // played aspect makes windows of different shapes comparable. The frames let a resize reach the
  // starfish before it is measured.
  auto fromCorner = [&] {
    for (int frame = 0; frame < 2; ++frame) Engine::FrameLoop::Get().RunFrame();
    auto place = camera.main->WorldToViewportPoint(starfish.Position());
    return Vector2(place.x * screen.Aspect(), place.y) / Camera::PlayedAspect();
  };
  auto onAPhone = fromCorner();
  for (auto size : {Vector2(1080, 2400), {1920, 1080}}) {
    screen.Resize(size);
    EXPECT_LT(glm::distance(fromCorner(), onAPhone), 0.001f) << size.x;
  }
  // The screen outlives the test, so a portrait size is set again for whoever runs next.
  screen.Resize({1080, 1920});
}

TEST_F(EnvironmentTest, CanStandWhereTheCameraLooks) {
  // The kind is appended to the component's name, so an empty one makes the plain positioner.
  // Refreshing before activation must leave the scale at 1.
  auto make = [&](const std::string& kind) -> Background::Positioner::IProcessor& {
    auto& data = Engine::ParseData(R"({ "position": [7, 0, 0], "components": { "BackgroundPositioner)" +
                                       kind + R"(": { "root": "." } } })",
                                   kind);
    auto& positioner = Template<Background::Positioner::IProcessor>(data).Clone(scene->Root());
    positioner.Init();
    positioner.Refresh();
    EXPECT_EQ(positioner.Object().transform.LocalScale(), Vector3(1)) << "it isn't active yet";
    positioner.Activate();
    return positioner;
  };
  auto& box = make("").Object().transform;
  camera.bounds->bounds = {{0, 50, 50}, {0, 1.5f, 2}};  // beside the view
  auto& aside = make("").Object().transform;
  // The scale is 0.35 of the diagonal of the bounds. Half sizes 4 and 3 give sides 8 and 6 and a
  // diagonal of 10, so 3.5; half sizes 1.5 and 2 give 5, so 1.75. No frame has run since the
  // bounds changed, so the first box keeps its old scale.
  EXPECT_NEAR(box.LocalScale().x, 0.35f * 10, 0.001f);
  EXPECT_EQ(box.Position().x, 7);
  EXPECT_NEAR(aside.LocalScale().x, 1.75f, 0.001f);
  EXPECT_EQ(aside.Position(), Vector3(7, 50, 50));

  auto& fixed = make(".ShrinkWidthStatic");
  auto& root = fixed.Object().transform;
  auto before = root.Position();
  // The shift is counted from the first place, not from the last call. The second call therefore
  // expects the same (0, 1, 2): after Deactivate the camera moves on alone.
  auto move = [&] {
    camera.Blender().position += Vector3(0, 1, 2);
    camera.Blender().RefreshImmediately();
    Engine::FrameLoop::Get().RunFrame();
    return root.Position() - before;
  };
  EXPECT_LT(glm::distance(move(), Vector3(0, 1, 2)), 0.001f);
  fixed.Deactivate();
  EXPECT_LT(glm::distance(move(), Vector3(0, 1, 2)), 0.001f);
}

TEST_F(EnvironmentTest, MayFollowTheCameraOnSomeLevels) {
  auto& data = Engine::ParseData(
      R"({ "components": { "Background": { "presets": { "1": {} },
           "cameraFollower": { "elements": { "Long": { "CameraFollower": { "root": "." } } } } } } })",
      "by level");
  auto& background = Template<Background::IProcessor>(data).Clone(scene->Root());
  background.Init();
  // The camera rises by 2 in each round, 4 in all, yet the background ends at 2: it follows only
  // with the Long flag, even beside another flag, and ignores the earlier rise.
  for (auto flags : {Sprackle::LevelFlags::Gem, Sprackle::LevelFlags::Long | Sprackle::LevelFlags::Gem}) {
    VodavaVozazu::GameData::LevelFlags = flags;
    background.SetPreset(1);
    background.cameraFollower->Play();
    camera.Blender().position.y += 2;
    camera.Blender().RefreshImmediately();
    Engine::FrameLoop::Get().RunFrame();
    EXPECT_NEAR(background.Object().transform.Position().y, Has(flags, Sprackle::LevelFlags::Long) ? 2 : 0,
                0.001f);
  }
  background.Reset();
  EXPECT_FALSE(background.cameraFollower->IsPlaying());
}

TEST(CameraFollower, WaitsForACamera) {
  SharedData::Reset();
  {
    // The scene dies at the end of this block while the follower is still waiting, so the frame
    // after it runs without the object that was to be moved.
    Engine::Scene scene;
    auto& data = Engine::ParseData(R"({ "components": { "CameraFollower": { "root": "." } } })", "follower");
    auto& follower = Template<IAnimatorProcessor<>>(data).Clone(scene.Root());
    follower.Init();
    follower.Play();
    Engine::FrameLoop::Get().RunFrame();
    EXPECT_TRUE(follower.IsPlaying());
    EXPECT_EQ(follower.Object().transform.Position(), Vector3(0));
  }
  Engine::FrameLoop::Get().RunFrame();
}

TEST_F(EnvironmentTest, HasAPictureThatFallsOffTheWall) {
  auto& picture = *environment.picture;
  // Seconds become frames at 60 a second, so 0.3 runs 18 of them.
  auto wait = [](float seconds) {
    for (int i = 0; i < seconds * 60; ++i) Engine::FrameLoop::Get().RunFrame();
  };
  EXPECT_EQ(picture.view->Bounds(), Engine::Bounds());
  // An unknown skin leaves the ID at -1 instead of failing.
  picture.view->SetSkin(99);
  EXPECT_EQ(picture.view->SkinID(), -1);
  picture.view->SetSkin(2);
  EXPECT_EQ(picture.view->SkinID(), 2);
  picture.SetPosition({3, 4});
  picture.SetSize({2, 5});
  picture.SetRotation(30);
  // The wall lies in the plane of y and z: the first coordinate, 3, becomes z, and the second, 4,
  // becomes y.
  EXPECT_EQ(picture.Object().transform.Position(), Vector3(0, 4, 3));
  EXPECT_EQ(picture.Size(), Vector2(2, 5));
  EXPECT_NEAR(picture.Rotation(), 30, 0.01f);

  picture.main->Show();
  auto bounds = picture.view->Bounds();
  EXPECT_NEAR(bounds.center.y, 4, 0.01f);
  EXPECT_NEAR(bounds.center.z, 3, 0.01f);
  EXPECT_EQ(bounds.extents.x, 0);
  EXPECT_GT(bounds.extents.y, 1);
  picture.attention->Play();
  wait(0.1f);
  EXPECT_TRUE(picture.attention->IsPlaying());
  // The task is done before the picture is out of sight, so code that awaits it can't take the
  // picture for hidden. It is still visible after 0.3 seconds and gone by 1.6.
  auto hidden = AsyncHide(*picture.main, {});
  wait(0.3f);
  EXPECT_TRUE(hidden.IsDone()) << "from now on it only falls";
  EXPECT_TRUE(picture.main->IsVisible());
  wait(1.3f);
  EXPECT_FALSE(picture.main->IsVisible());

  picture.main->Show();
  // A level's load and unload take the picture away without any frame for falling, and its skin 2
  // is forgotten.
  loader.LoadImmediately(1);
  loader.UnloadImmediately();
  EXPECT_FALSE(picture.main->IsVisible());
  EXPECT_EQ(picture.view->SkinID(), -1);
}

/// In the world, where the player sees a point of the screen.
TEST_F(EnvironmentTest, PropsStandBehindPointsOfTheScreen) {
  Engine::Screen::Get().Resize({540, 960});
  ShowHud(R"({
    "template": "ui/screens/hud.json",
    "components": { "EnvironmentPropsPoints": { "points": [{ "ID": 7, "point": "Corner" }] }, "HUD": { "environmentPropsPoints": "." } },
    "children": [{ "name": "Corner", "components": { "Rectangle": { "anchor": "TopLeft", "size": [0, 0], "position": [108, -192] } } }]
  })");
  // Only 7 is listed among the points of the HUD, so 8 shows what happens to a prop whose point
  // can't be found.
  for (int id : {7, 8}) {
    auto& prop =
        Template<Prop::IProcessor>(
            Engine::ParseData(
                R"({ "components": { "Environment.Prop": { "positionFlags": "TopLeft", "main": { "Switch": { "root": "." } }, "PropPositionerID": )" +
                    std::to_string(id) + "} } }",
                "prop"))
            .Clone(scene->Root());
    prop.Init();
    prop.Refresh();
    auto place = prop.Object().transform.Position();
    EXPECT_NEAR(place.x, 0.12f, 1e-4f) << "it lies on the ground";
    auto seen = camera.main->WorldToScreenPoint(place);
    if (id == 7) {
      // The window is half of 1080 by 1920, so 108 from the left becomes 54, and 192 from the top
      // becomes 96, which is 960 - 96 = 864 from the bottom.
      EXPECT_NEAR(seen.x, 54, 1);
      EXPECT_NEAR(seen.y, 864, 1);
    } else {
      auto& middle = camera.bounds->bounds.center;
      EXPECT_EQ(place, Vector3(0.12f, middle.y, middle.z)) << "there is no such point";
    }
  }
}

}  // namespace Vadirivu::Sprocklet::Environment
