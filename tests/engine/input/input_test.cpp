/*
 * Feeds presses, moves and releases into the shared Input and checks what it shows frame by frame.
 * Events wait in a queue until the input phase runs, which turns them into the list of touches.
 * Frame() runs that phase alone, while the test of taps and drags runs whole frames because it
 * needs time to pass. Input and Screen outlive a test, so each test starts with Reset() and puts
 * back the settings it changed.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/core/frame_loop.h"
#include "engine/platform/screen.h"

namespace Engine::InputTest {

/// The touches of the next frame: "0 Began 3,4; 1 Moved 5,6".
static std::string Frame() {
  FrameLoop::Get().Run(Phase::Input);
  std::string all;
  // Indexed by the touch's phase, so the order must be that of the enum.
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
  // The short move from 3 to 5 has no frame of its own and shows in the end's position; the next
  // test's move of 97 does get one. The second press waits until this end has been shown.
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
  // The mouse stays where finger 0 was last, whatever finger 1 did.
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
  // With a number for each touch, the second press of a finger needn't wait for the first to end,
  // so one frame shows all four.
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

TEST(Input, TellsTapsDragsAndRestingHandsApart) {
  auto& input = Input::Get();
  auto frames = [](int count, float length = 0.1f) {
    while (count-- > 0) FrameLoop::Get().RunFrame(length);
  };
  // A finger may tremble by the first distance without counting as moved, but not by the second.
  // Both screens of 96 dots per inch have different limits, so the size of the screen matters too.
  struct {
    Vector2 screen;
    float dotsPerInch, trembles, drags;
  } cases[] = {{{540, 960}, 96, 16, 22}, {{1080, 2400}, 400, 55, 65}, {{1536, 2048}, 96, 50, 58}};
  for (auto& [screen, dotsPerInch, trembles, drags] : cases) {
    Screen::Get().Resize(screen, dotsPerInch);
    input.Reset();
    input.Press(0, {200, 200});
    frames(1);
    for (int i = 0; i < 12; ++i) input.Move(0, {200 + (i % 2 ? trembles : 0), 200}), frames(1);
    auto& touch = input.Touches().at(0);
    EXPECT_FALSE(touch.hasMoved) << screen.x;
    EXPECT_TRUE(touch.IsResting());
    input.Move(0, {200 + drags, 200}), frames(1);
    EXPECT_TRUE(touch.hasMoved && touch.IsGoing() && !touch.IsResting()) << screen.x;
    // 1.1 s without a move make the touch rest again, at its new place.
    frames(11);
    EXPECT_TRUE(touch.IsResting()) << "where it has been dragged";
  }
  Screen::Get().Resize({540, 960});

  // A quick double tap on a slow phone: the first finger has lifted.
  input.Reset();
  input.Press(1, {50, 50});
  frames(1);
  input.Release(1);
  input.Press(2, {50, 50});
  frames(1);
  EXPECT_TRUE(input.Find(1)->isQuick);
  EXPECT_TRUE(input.Find(2)->isQuick);
  // Finger 2 is still down here, unlike finger 1 at the second press, so neither of the two counts
  // as quick.
  input.Press(3, {60, 50});
  frames(1);
  EXPECT_FALSE(input.Find(2)->isQuick || input.Find(3)->isQuick) << "a hand comes down";
  input.Reset();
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
