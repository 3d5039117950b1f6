/*
 * Checks what can be foretold about a board before anybody touches it: whether a band comes off
 * whole, whether a throw reaches its target, and how many bands a move leaves. Boards are plain
 * data; each case changes a copy and builds a new Foresight from it. Bands refer to pins by index,
 * and the queries take a band's index, mostly followed by that of one of its holds.
 */
#include "puzzle/level/foresight.h"

#include <gtest/gtest.h>

namespace Vadirivu::VodavaVozazu {

TEST(Foresight, KnowsWhatComesOffWhole) {
  Foresight::Board frame;  // a square, and above it a short band
  frame.pins = {{{-2, -2}}, {{2, -2}}, {{2, 2}}, {{-2, 2}}, {{-1, 0}}, {{1, 0}}};
  frame.bands = {{0, 0, {{0}, {1}, {2}, {3}}}, {0.3f, 1, {{4}, {5}}}};
  // Changes a copy, so no case sees what another has done to the frame.
  auto comesOff = [&](auto change) {
    auto board = frame;
    change(board);
    return Foresight(board).ComesOff(0);
  };
  EXPECT_FALSE(comesOff([](auto&) {})) << "whichever pin it leaves first";
  EXPECT_TRUE(comesOff([](auto& board) { board.bands[1].height = 0; })) << "only higher ones catch";
  // Moves the short band to x = 3, outside the square, whose right side is at x = 2.
  auto beside = [](auto& board) { board.pins[4].place = {3, -1}, board.pins[5].place = {3, 1}; };
  EXPECT_TRUE(comesOff(beside));
  // The pin stands outside at first, but its way leads to the middle of the square. The whole way
  // counts, not just the place where it starts.
  EXPECT_FALSE(comesOff([&](auto& board) {
    beside(board);
    board.pins[5].way = {{3, 1}, {0, 0}};
  })) << "it may come back";
  EXPECT_FALSE(comesOff([&](auto& board) {
    beside(board);
    board.bands[1].holds[0].pin = 1;
  })) << "it lies on the same pin";
  // Takes the upper band away, so that only the locks can hold the square, and locks the first
  // count of its four holds for good.
  auto lock = [&](int count) {
    return comesOff([&](auto& board) {
      board.bands.pop_back();
      for (int i = 0; i < count; ++i) board.bands[0].holds[i].lock = Foresight::Hold::never;
    });
  };
  EXPECT_TRUE(lock(1)) << "it flies off over that pin";
  EXPECT_FALSE(lock(2));
}

/// Two bars. The ring of the lower one flies up, past the end of the other, which lies across its way.
static Foresight::Board Shot() {
  // The lower bar holds the pins at y = -3 and y = -2. Letting go of hold 0 sends the ring up
  // towards the target at (0, 1); letting go of hold 1 sends it down. The other bar crosses the
  // way at y = -0.5.
  Foresight::Board board;
  board.pins = {{{0, -3}}, {{0, -2}}, {{-1, -0.5f}}, {{1, -0.5f}}};
  board.bands = {{0, 0, {{0}, {1}}}, {0, 1, {{2}, {3}}}};
  board.targets = {{0, {{0, 1}}}};
  return board;
}

TEST(Foresight, ThrowsOnlyWhenTheWayIsClear) {
  Foresight blocked(Shot());
  EXPECT_TRUE(blocked.CanWin());
  EXPECT_FALSE(blocked.PointsAt(0, 0));
  EXPECT_FALSE(blocked.IsWise(0, 0)) << "it bounces off the other";
  EXPECT_FALSE(blocked.IsWise(0, 1)) << "the wrong way";
  EXPECT_TRUE(blocked.IsWise(1, 0) && blocked.IsWise(1, 1)) << "first that has to go";

  auto behind = Shot();
  // Lifts the crossing bar from y = -0.5 to the height of the target.
  behind.pins[2].place.y = behind.pins[3].place.y = 1;
  EXPECT_TRUE(Foresight(behind).IsWise(0, 0)) << "it comes to the target first";

  auto clear = Shot();
  clear.bands.pop_back();
  EXPECT_TRUE(Foresight(clear).PointsAt(0, 0));
  EXPECT_TRUE(Foresight(clear).IsWise(0, 0));
  EXPECT_FALSE(Foresight(clear).IsWise(0, 1));

  // The hole at y = -0.5 lies between the upper pin at y = -2 and the target at y = 1, so the ring
  // is gone before it can hit.
  clear.zones = {{{{0, -0.5f}}}};
  EXPECT_FALSE(Foresight(clear).CanWin()) << "a hole takes it";
  clear.zones.clear();
  // The target now starts at (3, 1), off the line of the throw, and can be dragged to (0, 1). The
  // level can be won, but throwing at once would miss.
  clear.targets[0].places = {{3, 1}, {0, 1}};
  EXPECT_TRUE(Foresight(clear).CanWin()) << "once the player has dragged the target there";
  EXPECT_FALSE(Foresight(clear).IsWise(0, 0));
}

TEST(Foresight, KeepsThePinsThatAim) {
  auto board = Shot();
  board.bands.pop_back();
  // The band now holds a third pin, beside the line of the two that aim. That one has to be let go
  // first; leaving either of the others would spoil the aim.
  board.bands[0].holds.push_back({2});
  Foresight three(board);
  EXPECT_TRUE(three.IsWise(0, 2));
  EXPECT_FALSE(three.IsWise(0, 0) || three.IsWise(0, 1));
  board.pins[0].group = board.pins[3].group = 1;  // lets go together with one of a band that isn't there
  EXPECT_TRUE(Foresight(board).IsWise(0, 2)) << "touch by touch, too";
}

/// With the lid on, rings bounce back from the hole.
TEST(Foresight, LeavesALidOnAHole) {
  auto board = Shot();
  board.targets.clear();
  // One hole is above the crossing bar and one below the lower pins. Throwing up with the bar
  // still there leaves more bands than taking the bar off first, or than throwing down.
  board.zones = {{{{0, 0.7f}, {4, 1}}}, {{{0, -4.5f}, {4, 1}}}};
  Foresight lid(board);
  EXPECT_TRUE(lid.CanWin());
  EXPECT_GT(lid.BandsAfter(0, 0), lid.BandsAfter(1, 0));
  EXPECT_GT(lid.BandsAfter(0, 0), lid.BandsAfter(0, 1)) << "into the other hole";
}

}  // namespace Vadirivu::VodavaVozazu
