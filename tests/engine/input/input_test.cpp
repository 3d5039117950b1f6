#include "engine/input/input.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/core/frame_loop.h"

namespace Engine::InputTest {

/// The touches of the next frame: "0 Began 3,4; 1 Moved 5,6".
static std::string Frame() {
  FrameLoop::Get().Run(Phase::Input);
  std::string all;
  const char* const names[] = {"Began", "Moved", "Stationary", "Ended", "Cancelled"};
  for (auto& touch : Input::Get().Touches())
    all += fmt::format("{}{} {} {},{}", all.empty() ? "" : "; ", touch.finger,
                       names[static_cast<int>(touch.phase)], touch.position.x, touch.position.y);
  return all;
}

TEST(Input, ShowsEachBeginningAndEndInAFrameOfItsOwn) {
  auto& input = Input::Get();
  input.Reset();
  input.Press(0, {3, 4});
  input.Move(0, {5, 4});
  input.Release(0);
  input.Press(0, {7, 7});  // the next tap, already
  EXPECT_EQ(Frame(), "0 Began 3,4");
  EXPECT_EQ(Frame(), "0 Ended 5,4");
  EXPECT_EQ(Frame(), "0 Began 7,7");
  EXPECT_EQ(Frame(), "0 Stationary 7,7");
  input.Move(0, {8, 7});
  input.Press(1, {1, 1});
  EXPECT_EQ(Frame(), "0 Moved 8,7; 1 Began 1,1");
  input.Release(0);
  EXPECT_EQ(Frame(), "0 Ended 8,7; 1 Stationary 1,1");
  input.Cancel();
  EXPECT_EQ(Frame(), "1 Cancelled 1,1");
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(input.MousePosition(), Vector2(8, 7));
}

TEST(Input, ShowsTheLastStretchOfAFingerBeforeItsEnd) {
  auto& input = Input::Get();
  input.Reset();
  input.Press(0, {3, 4});
  input.Move(0, {100, 4});
  input.Release(0);
  EXPECT_EQ(Frame(), "0 Began 3,4");
  EXPECT_EQ(Frame(), "0 Moved 100,4");
  EXPECT_EQ(Frame(), "0 Ended 100,4");
}

TEST(Input, ATouchScreenNumbersEachTouch) {
  auto& input = Input::Get();
  input.Reset();
  input.isTouchScreen = true;
  for (int i = 0; i < 2; ++i) {
    input.Press(0, {3, 4});
    input.Press(1, {1, 1});
    input.Release(0);
    input.Release(1);
  }
  Frame();
  std::set<int> numbers;
  for (auto& touch : input.Touches()) numbers.insert(touch.finger);
  EXPECT_EQ(numbers.size(), 4u);
  EXPECT_FALSE(numbers.contains(0)) << "that is the mouse";
  input.isTouchScreen = false;
}

TEST(Input, TheWheelTurnsForOneFrame) {
  auto& input = Input::Get();
  input.Reset();
  input.TurnWheel(1);
  input.TurnWheel(1);
  Frame();
  EXPECT_EQ(input.Wheel(), 2);
  Frame();
  EXPECT_EQ(input.Wheel(), 0);
}

}  // namespace Engine::InputTest
