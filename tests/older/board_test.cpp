#include "engine/platform/preferences.h"
#include "older/data/options.h"
#include "older/data/test_group.h"
#include "puzzle/level/gameplay.h"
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
    auto& gameplay = Template<Gameplay::IProcessor>("older/board/board.json").Clone(scene.Root());
    gameplay.Init();
    level = gameplay.level;
  }
  ~OlderBoard() override {
    Engine::Preferences::Get().DeleteAll();
    SharedData::Reset();
  }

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
    auto& point = *pin.Connectors()[0]->point;
    point.Collapse();
    Wait(1.5f);
    return point;
  }
  static void Wait(float seconds) {
    for (int i = 0; i < seconds * 60; ++i) Engine::FrameLoop::Get().RunFrame();
  }
  static ToolKit::InputData Finger(const Vector3& place) {
    return {.WorldRay = {place - Vector3(20, 0, 0), {1, 0, 0}}, .TouchID = 0};
  }

  struct LastFrame {
    ~LastFrame() { Engine::FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Engine::Scene scene;
  Ref<VodavaVozazu::Level::IProcessor> level;
};

TEST_F(OlderBoard, ATouchedPinLetsAllItsBandsGo) {
  auto *pin = AddPin(0, 0), *left = AddPin(-2, 2), *right = AddPin(2, 2);
  auto &lower = AddBand(0, {pin, left}), &higher = AddBand(1, {pin, right});
  Release(*pin);
  EXPECT_FALSE(lower.HasActivePoints());
  EXPECT_FALSE(higher.HasActivePoints());
}

/// A band hangs on a second one, which hangs on a third.
struct Chain : OlderBoard {
  Chain() {
    AddBand(0, {left, AddPin(3, -1)});
    AddBand(1, {top, AddPin(-1, -3), AddPin(1, -3)});
    AddBand(2, {AddPin(-3, 1), AddPin(3, 1)});
  }
  Pin::IProcessor *left = AddPin(-3, -1), *top = AddPin(0, 3);
};

TEST_F(Chain, AGripIsDeadWhileItsBandIsHeldUnlessGripsAreFree) {
  auto &second = Release(*top), &first = Release(*left);
  auto& grip = *top->Connectors()[0];
  ASSERT_TRUE(first.Has(Flags::Stuck) && second.Has(Flags::Stuck));
  EXPECT_EQ(grip.State(), ConnectionState::Locked);
  EXPECT_EQ(left->Connectors()[0]->State(), ConnectionState::Stuck) << "that one can always be drawn home";

  Options::FreeGrips.Set(true);
  second.Set(Flags::Locked, false), second.Set(Flags::Locked, true);
  ASSERT_EQ(grip.State(), ConnectionState::Stuck);
  float hung = first.Position().z;
  Ref hand = grip.input;
  hand->OnInputDown(Finger(second.Position()));
  hand->OnInputDrag(Finger(second.Position() + Vector3(0, 1.2f, 0)));
  Wait(0.1f);
  EXPECT_GT(first.Position().z, hung + 0.05f) << "it moves with the band that it hangs on";
  EXPECT_TRUE(first.Has(Flags::Stuck));
  hand->OnInputUp(Finger(second.Position()));
}

TEST_F(Chain, WhoHasAButtonForItCannotDrawAnythingHome) {
  TestsConfig::SetConfig(TestType::B);
  EXPECT_TRUE(Release(*top).Has(Flags::Stuck));
  EXPECT_FALSE(top->Connectors()[0]->input->IsActive());
}

}  // namespace Vadirivu::Older
