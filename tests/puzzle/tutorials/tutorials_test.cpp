/*
 * Stops each tutorial in its middle and checks that nothing of it stays on the screen or goes on
 * listening. A Lesson pairs a loop with a board on which it has something to show. Shown lists the
 * hints that can be seen and CountTouchable adds up what reacts to touch, and the test looks at
 * both before and after the loop fails.
 */
#include "../hud/above_a_level.h"
#include "puzzle/tutorials/tutorial.h"

namespace Vadirivu::VodavaVozazu::Test {

struct Lesson {
  const char *loop, *board;
};

class CutShort : public AboveALevel, public testing::WithParamInterface<Lesson> {
 protected:
  CutShort() : AboveALevel("puzzle/tutorials/tutorials.json") {}

  // An empty string means that no hint is to be seen; otherwise a failing check prints which ones
  // are.
  static std::string Shown() {
    auto& hands = Tutorials::Hands();
    std::string shown;
    for (auto& hand : {hands.verticalHand, hands.tinyHand, hands.obliqueHand})
      if (hand->IsVisible()) shown += "hand ";
    if (hands.zoomHand->IsVisible()) shown += "zoom ";
    if (hands.swipeHand->IsSwiping()) shown += "swipe ";
    if (hands.darkZone->Object().IsActive()) shown += "dark ";
    for (auto& zone : Board().zones)
      if (zone->animator->tutorialAttention->IsPlaying()) shown += "zone ";
    return shown;
  }
  std::size_t CountTouchable() const {
    std::size_t count = 0;
    for (auto& pin : level->pins)
      for (auto& connector : pin->Connectors()) count += connector->input->IsActive();
    for (int layer : puzzle->gameplay->input->Layers())
      count += puzzle->gameplay->input->IsLayerActive(layer);
    return count;
  }
};
// Each test is named after its loop, so a loop can appear only once here. The board names wouldn't
// do, as gtest allows no hyphen in a test's name.
INSTANTIATE_TEST_SUITE_P(, CutShort,
                         testing::Values(Lesson{"TeachFirstTap", "first-tap"},
                                         Lesson{"TeachReturn", "crossed"}, Lesson{"TeachBlackHoles", "comet"},
                                         Lesson{"TeachColorZones", "zo1"}, Lesson{"TeachTargets", "hit2"},
                                         Lesson{"TeachZoom", "balloon"}, Lesson{"TeachTracks", "bow"},
                                         Lesson{"TeachPinGroups", "cherries"}),
                         [](auto& info) { return std::string(info.param.loop); });

/// Bands and pins come back on other boards.
TEST_P(CutShort, LeavesNothingBehind) {
  auto [loop, board] = GetParam();
  Play(board);
  puzzle->gameplay->input->Activate();
  Wait(0.1f);
  auto touchable = CountTouchable();
  auto run = Beside(loop).AsyncRun();
  bool isCaught = std::string(board) == "crossed";
  if (isCaught) Release(1, 0);
  Wait(0.7f);
  EXPECT_NE(Shown(), "");

  Beside(loop).Fail();
  Wait(0.7f);
  EXPECT_TRUE(run.IsDone());
  // A handler that the loop forgot to remove would bring its hints back when a band is locked or
  // unlocked.
  for (auto& band : level->rubbers) {
    band->provider->Locked.Raise();
    band->provider->Unlocked.Raise();
  }
  EXPECT_EQ(Shown(), "");
  // On "crossed" the release comes after the first count, so the two counts are not compared
  // there.
  if (!isCaught) EXPECT_EQ(CountTouchable(), touchable);
}

}  // namespace Vadirivu::VodavaVozazu::Test
