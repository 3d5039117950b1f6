/*
 * Sets up pins and bands of the older board by hand, lets them go by a direct call or a finger,
 * and checks flags, gems, the view and the saved state. Places come from Place, and time passes in
 * frames through Wait. OlderFinger adds touches on the screen and a framed camera, Chain adds
 * three bands that cross. Preferences and shared data are global, so they are wiped before and
 * after each test.
 */
#include "../saving.h"
#include "engine/input/input.h"
#include "engine/platform/preferences.h"
#include "older/board/capture.h"
#include "older/board/spawner.h"
#include "older/data/options.h"
#include "puzzle/level/camera_setup.h"
#include "puzzle/level/gameplay.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;
using Pin::Connector::ConnectionState, Rubber::Point::Flags;

/// The older game's pins and bands. Places are width and height as the player sees them.
struct OlderBoard : testing::Test {
  OlderBoard() {
    Engine::Preferences::Get().DeleteAll();
    SharedData::Reset();
    SharedData::IsFirstLoop = false;
    TestsConfig::Init();
    auto& camera = Template<Sprocklet::Camera::IProcessor>("stage/camera.json").Clone(scene.Root());
    camera.Init();
    SharedData::DI().Register<Sprocklet::Camera::IProcessor>(camera);
    gameplay = Template<Gameplay::IProcessor>("older/board/board.json").Clone(scene.Root());
    gameplay->Init();
    level = gameplay->level;
  }
  ~OlderBoard() override {
    Engine::Preferences::Get().DeleteAll();
    SharedData::Reset();
  }

  // The board lies in the plane x = 0, and width runs against z: Place(2, 1) is {0, 1, -2}.
  static Vector3 Place(float width, float height) { return {0, height, -width}; }
  Pin::IProcessor* AddPin(float width, float height) {
    auto& pin = level->CreatePin();
    pin.root->SetPosition(Place(width, height));
    pin.animator->main->ShowImmediately();
    return &pin;
  }
  Rubber::IProcessor& AddBand(int layer, const std::vector<Pin::IProcessor*>& pins) {
    auto& band = level->CreateRubber();
    for (auto* pin : pins) EXPECT_TRUE(pin->TryRegister(band, layer));
    band.animator->main->ShowImmediately();
    Wait(0.05f);
    return band;
  }
  static Rubber::Point::IProcessor& Release(Pin::IProcessor& pin) {
    // Takes the first connector, so the pin must hold a band already. The 1.5 seconds let the band
    // go home or get stuck before a test reads the point's flags.
    auto& point = *pin.Connectors()[0]->point;
    point.Collapse();
    Wait(1.5f);
    return point;
  }
  static void Wait(float seconds) {
    // Sixty frames make a second, and a part of a frame counts as a whole one: 0.01 gives one
    // frame, 0.02 two.
    for (int i = 0; i < seconds * 60; ++i) Engine::FrameLoop::Get().RunFrame();
  }
  static ToolKit::InputData Finger(const Vector3& place) {
    return {.WorldRay = {place - Vector3(20, 0, 0), {1, 0, 0}}, .TouchID = 0};
  }

  // Members go in reverse order, so this one, declared before scene, runs its frame after the
  // scene is gone. Declared below scene, it would run too early.
  struct LastFrame {
    ~LastFrame() { Engine::FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Engine::Scene scene;
  Ref<Gameplay::IProcessor> gameplay;
  Ref<VodavaVozazu::Level::IProcessor> level;
};

TEST_F(OlderBoard, ATouchedPinLetsAllItsBandsGo) {
  auto *pin = AddPin(0, 0), *left = AddPin(-2, 2), *right = AddPin(2, 2);
  auto &lower = AddBand(0, {pin, left}), &higher = AddBand(1, {pin, right});
  // Collapses the point of the first connector alone; the other band has to follow by itself.
  Release(*pin);
  EXPECT_FALSE(lower.HasActivePoints());
  EXPECT_FALSE(higher.HasActivePoints());
}

/// A finger on the screen, over a board that the camera frames.
struct OlderFinger : OlderBoard {
  OlderFinger() {
    for (float height : {-3.f, -1.f, 1.f, 3.f})
      bands.push_back(AddBand(0, {AddPin(-3, height), AddPin(3, height)}));
    // The camera is framed by the field's bounds, so these are refreshed after the bands are in
    // and before SetFlags.
    gameplay->field->Refresh();
    gameplay->input->Activate();
    SetFlags(LevelFlags::None);
  }
  ~OlderFinger() override {
    Engine::Input::Get().Reset();
    GameData::LevelFlags = LevelFlags::None;
  }
  void SetFlags(LevelFlags flags) const {
    GameData::LevelFlags = flags;
    Gameplay::Loader::SetupCamera(Rig(), gameplay->field->Bounds());
    // Otherwise the camera could still be on its way, and Draw would turn places into the wrong
    // pixels.
    Rig().Blender().RefreshImmediately();
  }
  static Sprocklet::Camera::IProcessor& Rig() {
    return SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
  }
  /// Returns how many bands trembled at the same time, at most.
  int Draw(const Vector3& from, const Vector3& to) const {
    auto& input = Engine::Input::Get();
    auto pixel = [](const Vector3& place) { return Vector2(Rig().main->WorldToScreenPoint(place)); };
    // Both ends are fixed before the press, as the view of a big board moves under the finger.
    auto start = pixel(from), end = pixel(to);
    input.Press(0, start);
    int most = 0;
    for (int i = 0; i <= 20; ++i) {
      Wait(0.01f);
      input.Move(0, glm::mix(start, end, static_cast<float>(i) / 20));
      most = std::max(most, static_cast<int>(std::ranges::count_if(
                                bands, [](auto& band) { return band->animator->vibration->IsPlaying(); })));
    }
    input.Release(0);
    Wait(0.02f);
    return most;
  }
  std::vector<Ref<Rubber::IProcessor>> bands;
};

TEST_F(OlderFinger, PlucksTwoBandsAtMostWhenItCrossesThem) {
  EXPECT_EQ(Draw(Place(-2, 1.05f), Place(2, 0.95f)), 0) << "along a band";
  // The way crosses four bands, at -3, -1, 1 and 3, and yet no more than two tremble together.
  EXPECT_EQ(Draw(Place(0, -4), Place(0, 4)), 2);
  // The bands must be at rest, or the next count would still see them tremble.
  Wait(3);
  SetFlags(LevelFlags::Big);
  EXPECT_EQ(Draw(Place(0, -4), Place(0, 4)), 0) << "there it looks round";
}

TEST_F(OlderFinger, ThrowsTheViewOfABigBoard) {
  SetFlags(LevelFlags::Big);
  auto& bounds = *Rig().bounds;
  bounds.zoom = bounds.MaxZoom();
  bounds.RefreshImmediately();
  Rig().Blender().RefreshImmediately();
  Draw(Place(0, -0.5f), Place(0, 0.3f));
  float released = bounds.scroll.y;
  EXPECT_LT(released, 0);
  Wait(0.2f);
  EXPECT_LT(bounds.scroll.y, released - 0.05f);
  Wait(3);
  float rest = bounds.scroll.y;
  EXPECT_LE(std::abs(rest), bounds.ScrollSize().y / 2 + 0.001f);
  Wait(0.5f);
  EXPECT_EQ(bounds.scroll.y, rest);
}

TEST_F(OlderBoard, EachBandCanTakeAGemOfALevelForGems) {
  std::vector<Ref<Rubber::IProcessor>> bands{
      AddBand(0, {AddPin(-3, 2), AddPin(-3, -1), AddPin(-1, -1)}),
      AddBand(0, {AddPin(0, 3), AddPin(0, 1)}),
      AddBand(1, {AddPin(1, -3), AddPin(3, -3), AddPin(3, 0)}),
  };
  SpawnItems(*level, {}, 7, true);
  ASSERT_EQ(level->collectables.size(), 3u);
  auto isOnWay = [](auto& band, auto& gem) {
    return std::ranges::any_of(band->path->ToLines(), [&](auto& line) {
      // The cross product with a unit vector is as long as the distance to the line; x is dropped,
      // since it is depth here.
      auto way = Engine::Normalized(line.right->Position() - line.left->Position()),
           to = gem->Position() - line.right->Position();
      to.x = 0;
      return glm::length(glm::cross(way, to)) < 0.01f;
    });
  };
  for (auto& band : bands)  // one may also lie where two ways meet
    EXPECT_TRUE(std::ranges::any_of(level->collectables, [&](auto& gem) { return isOnWay(band, gem); }));
}

/// The board is kept each second, and a key at once.
TEST_F(OlderBoard, AKeyThatWasTakenBeforeAKillDoesNotComeAgain) {
  StartSaver(scene);
  auto* pin = AddPin(0, 0);
  AddBand(0, {pin, AddPin(0, 3), AddPin(1, 1)});
  PutItem(*level, CollectableType::Key, Place(-2, 2));
  PutItem(*level, CollectableType::Gem, Place(-2, 0));
  Release(*pin);
  CancellationSource playing;
  Capture::Watch(*level, 21, "ladder", [] { return 3; }, playing.Token()).Forget();
  Wait(1.2f);
  auto countThings = [] { return Capture::Find(21, "ladder")->state.Collectables.size(); };
  ASSERT_TRUE(Capture::Find(21, "ladder"));
  EXPECT_EQ(countThings(), 2u);
  Saver().Serialize(true, "SPAWN_KEY_ITEM_SPAWNED");
  // No Wait in between: writing the flag alone takes the key out of the capture.
  EXPECT_EQ(countThings(), 1u);
}

/// A band hangs on a second one, which hangs on a third.
struct Chain : OlderBoard {
  Chain() {
    // The band of top crosses that of left on a higher layer, and the last band crosses the band
    // of top on a higher one still. Once released, each of the lower two is caught by the one over
    // it.
    AddBand(0, {left, AddPin(3, -1)});
    AddBand(1, {top, AddPin(-1, -3), AddPin(1, -3)});
    AddBand(2, {AddPin(-3, 1), AddPin(3, 1)});
  }
  Pin::IProcessor *left = AddPin(-3, -1), *top = AddPin(0, 3);
};

TEST_F(Chain, AGripIsDeadWhileItsBandIsHeldUnlessGripsAreFree) {
  // top goes first, so its band already hangs on the third when the band of left comes against it.
  auto &second = Release(*top), &first = Release(*left);
  auto& grip = *top->Connectors()[0];
  ASSERT_TRUE(first.Has(Flags::Stuck) && second.Has(Flags::Stuck));
  EXPECT_EQ(grip.State(), ConnectionState::Locked);
  EXPECT_EQ(left->Connectors()[0]->State(), ConnectionState::Stuck) << "that one can always be drawn home";

  Options::FreeGrips.Set(true);
  // The grip was locked before the option changed. Taking the flag off and setting it again has
  // the state worked out anew.
  second.Set(Flags::Locked, false), second.Set(Flags::Locked, true);
  ASSERT_EQ(grip.State(), ConnectionState::Stuck);
  float hung = first.Position().z;
  Ref hand = grip.input;
  hand->OnInputDown(Finger(second.Position()));
  hand->OnInputDrag(Finger(second.Position() + Vector3(0, 1.2f, 0)));
  Wait(0.1f);
  // z is minus the width, so a growing z is a move to the left, back towards the pin it was
  // released from.
  EXPECT_GT(first.Position().z, hung + 0.05f) << "it moves with the band that it hangs on";
  EXPECT_TRUE(first.Has(Flags::Stuck));
  hand->OnInputUp(Finger(second.Position()));
}

TEST_F(Chain, WhoHasAButtonForItCannotDrawAnythingHome) {
  // Set before the release, so it holds when the band gets stuck. The band hangs as in the test
  // above, but its grip takes no input.
  TestsConfig::SetConfig(TestType::B);
  EXPECT_TRUE(Release(*top).Has(Flags::Stuck));
  EXPECT_FALSE(top->Connectors()[0]->input->IsActive());
}

}  // namespace Vadirivu::Older
