/*
 * Plays frames of touches into a TouchLayer and compares what the buttons heard. The fixture puts
 * three pairs of button and shape into a scene, pair i being hit where the finger's x equals i,
 * and the buttons write their callbacks into a string in the order of arrival. The last test asks
 * FindInput directly which of several overlapping shapes wins.
 */
#include "framework/input.h"

namespace Vadirivu::InputTest {

using ToolKit::InputData;

/// Ears and shape in one. It lies where the finger's x is its own.
class Button : public ActivatableProcessorBase<IInputProcessor<>> {
 public:
  std::string said;
  bool blocks = false;
  bool IsBlocking() const override { return blocks; }
  std::function<void()> onDown = [] {};
  void OnInputDown(const InputData&) override { said += "down ", onDown(); }
  void OnInputDrag(const InputData&) override { said += "drag "; }
  void OnInputClick(const InputData&) override { said += "click "; }
  void OnInputClickFailed(const InputData&) override { said += "failed "; }
  void OnInputUp(const InputData&) override { said += "up "; }
  bool GetBaseActiveState() const override { return true; }
};
class Shape : public ActivatableProcessorBase<IInputColliderProcessor<>> {
 public:
  float x = 0, distance = 1, planeDistance = 0;
  ToolKit::IntersectInfo Intersect(const InputData& data) const override {
    return {data.TouchPosition.x == x, planeDistance, distance};
  }
  bool GetBaseActiveState() const override { return true; }
};

struct Touches : testing::Test {
  Touches() {
    for (int i = 0; i < 3; ++i) {
      buttons[i] = &scene.Root().Add<Button>();
      shapes[i] = &scene.Root().Add<Shape>();
      buttons[i]->Init();
      shapes[i]->Init();
      shapes[i]->x = static_cast<float>(i);
      inputs.push_back({*buttons[i], *shapes[i]});
    }
  }
  // TouchID stays 4, so one call after another carries on the same finger, a frame at a time.
  void Play(float x, bool isDown = false, bool isUp = false, bool isWithheld = false, bool hasMoved = true) {
    TouchFrameData touch{{.TouchPosition = {x, 0}, .TouchID = 4, .HasMoved = hasMoved}, isDown, isUp};
    layer.Process(inputs, {&touch, 1}, [=](int) { return isWithheld; });
  }
  Engine::Scene scene;
  Button* buttons[3];
  Shape* shapes[3];
  std::vector<InputObjectData> inputs;
  TouchLayer layer;
};

TEST_F(Touches, ClickWhatTheyStayedOn) {
  Play(0, true);
  Play(0);
  Play(0, false, true);
  EXPECT_EQ(buttons[0]->said, "down drag drag drag click up ");
  buttons[0]->said.clear();

  // The finger strays to button 1 and comes back: leaving once costs the click, and button 1 hears
  // nothing, as the touch stays with where it began.
  Play(0, true);
  Play(1);
  Play(0, false, true);
  EXPECT_EQ(buttons[0]->said, "down drag drag drag failed up ");
  EXPECT_EQ(buttons[1]->said, "");

  Play(7, true);
  Play(1, false, true);
  EXPECT_EQ(buttons[1]->said, "");
}

TEST_F(Touches, ThatAreTakenAwayClickNothing) {
  Play(0, true);
  // No up arrives, the finger is just missing from the list; the button still gets its failed and
  // up, without another drag.
  layer.Process(inputs, {}, [](int) { return false; });
  EXPECT_EQ(buttons[0]->said, "down drag failed up ");

  Play(1, true);
  Play(1, false, false, true);
  EXPECT_EQ(buttons[1]->said, "down drag failed up ");

  buttons[2]->blocks = true;
  Play(2, true);
  EXPECT_TRUE(layer.IsBlocking(4));
  // The layer's own block is handed back as the reason to withhold, and must not end the touch
  // that causes it.
  Play(2, false, true, layer.IsBlocking(4));
  EXPECT_EQ(buttons[2]->said, "down drag drag click up ");
  EXPECT_FALSE(layer.IsBlocking(4));
}

TEST_F(Touches, MayRegisterOthers) {
  // A thousand new entries in front make the vector move its storage while the first touch is
  // handled; the second must still reach button 1.
  buttons[0]->onDown = [this] { inputs.insert(inputs.begin(), 1000, {*buttons[2], *shapes[2]}); };
  TouchFrameData touches[] = {{{{0, 0}, {}, 1}, true, false}, {{{1, 0}, {}, 2}, true, false}};
  layer.Process(inputs, touches, [](int) { return false; });
  EXPECT_EQ(buttons[1]->said, "down drag ");
}

TEST_F(Touches, GoToTheNearest) {
  for (auto* shape : shapes) shape->x = 0;
  shapes[0]->distance = 2;
  // Distance counts before planeDistance: shape 1 ties with shape 2 at distance 1 and loses by 0.5
  // against 0, yet beats shape 0, which has planeDistance 0 but distance 2.
  shapes[1]->planeDistance = 0.5f;
  InputData data{{0, 0}, {}, 0};
  EXPECT_EQ(&FindInput(inputs, data), buttons[2]);
  shapes[2]->Deactivate();
  EXPECT_EQ(&FindInput(inputs, data), buttons[1]);
  buttons[1]->Deactivate();
  shapes[2]->Activate();
  shapes[2]->distance = 2;
  EXPECT_EQ(&FindInput(inputs, data), buttons[0]);  // of equal ones the first
  data.IsOverUI = true;
  EXPECT_EQ(&FindInput(inputs, data), &None<IInput>());
}

}  // namespace Vadirivu::InputTest
