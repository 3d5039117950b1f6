/*
 * Checks the tools that judge a level before it is shipped, and the reader that turns its text
 * into data. A small level with two crossing bands is the starting point: tests change a copy and
 * compare the complaints, measure whether it can be won, or convert it to a record and look at the
 * flags. The last test feeds the reader broken data and expects one error that lists the mistakes
 * with their places.
 */
#include "../../../tools/levels/rules.h"

#include <gmock/gmock.h>

#include "../../../tools/levels/solver.h"
#include "engine/assets/data.h"
#include "engine/tween/ease.h"
#include "puzzle/board/collectable/collectable.h"

namespace Vadirivu::VodavaVozazu {

using testing::Contains, testing::ElementsAre, testing::IsEmpty;

/// Two bands that cross, the second one above.
static LevelText::Level Crossed() {
  // The pins are the corners of a rectangle and the bands its diagonals, which meet in the middle.
  // Separate layers are what keeps the level free of complaints.
  LevelText::Level level;
  level.pins = {{1, -2, 1.8f}, {2, 2, -1.8f}, {3, 2, 1.8f}, {4, -2, -1.8f}};
  level.bands = {{1, 3, 0, {1, 2}}, {2, 0, 1, {3, 4}}};
  return level;
}

TEST(LevelRules, NameWhatAPlayerWouldStumbleOver) {
  // Starts from a new level each time, so a complaint comes from the one change that was made.
  auto complaintsOf = [](auto change) {
    auto level = Crossed();
    change(level);
    return LevelTool::Complaints(level);
  };
  EXPECT_THAT(complaintsOf([](auto&) {}), IsEmpty());
  EXPECT_THAT(complaintsOf([](auto& level) { level.bands[1].layer = 0; }),
              Contains("touch on one layer: bands 1 and 2"));
  EXPECT_THAT(complaintsOf([](auto& level) { level.pins[2].z = 4; }), ElementsAre("off the board: pin 3"));
  EXPECT_THAT(complaintsOf([](auto& level) { level.pins.push_back({5, 3.5f, 0}); }),
              ElementsAre("without a band: pin 5"));
  EXPECT_THAT(complaintsOf([](auto& level) { level.blackHoles.push_back({1, 0, 0, 3}); }),
              ElementsAre("no band can be thrown there: black hole 1"));
  // No pin has the ID 9. A broken reference is no matter of taste to complain about: it throws.
  EXPECT_ANY_THROW(complaintsOf([](auto& level) { level.bands[0].pins[0] = 9; }));
}

TEST(LevelRules, ABandLeavesABlockedPinByItsOthers) {
  auto level = Crossed();
  // Pins 3 and 4 belong to the upper band. With one of them blocked it still gets off by the
  // other; with both it stays for good, and the level can't be won.
  level.pins[2].isBlocked = true;
  EXPECT_TRUE(LevelTool::Measure(LevelTool::Freeze(level)).isWinnable);
  level.pins[3].isBlocked = true;
  EXPECT_FALSE(LevelTool::Measure(LevelTool::Freeze(level)).isWinnable);
}

TEST(LevelText, TellsTheMapAndTheBoardWhatIsSpecial) {
  auto level = Crossed();
  level.pins[2].isBlocked = true;
  // Both kinds of gem go into one list of the record, the ordinary ones first, so the big one is
  // at index 1. They share a single flag.
  level.gems = {{1, 1}};
  level.bigGems = {{2, 2}};
  level.gates = {{.id = 1, .path = {{0, 1}, {0, -1}}}};
  auto record = LevelText::ToRecord(level);
  EXPECT_EQ(record.Flags, LevelFlags::BlockedPins | LevelFlags::Gem | LevelFlags::Gates);
  EXPECT_TRUE(record.Pins[2].IsBlocked);
  EXPECT_EQ(record.Gems[1].Type, static_cast<int>(CollectableType::BigGem));
  EXPECT_EQ(record.Gates[0].Waypoint.Ease, static_cast<int>(Engine::Ease::Linear));
}

/// The author of a level learns where its mistakes are. Players never get it, and have the other levels.
TEST(LevelText, RefusesWhatWouldBreakTheBoard) {
  // Both mistakes are in the third line of the text, which is why each message starts with
  // "broken.json:3". Reading goes on after the first mistake, so one error carries both.
  auto& data = Engine::ParseData(R"({ "name": "Broken", "pins": [{ "id": 1 }, { "id": 2, "y": 1 }],
    "bands": [{ "id": 1, "pins": [1, 2] },
              { "id": 2, "pins": [1, 9], "layer": 300 }],
    "targets": [{ "id": 1 }] })",
                                 "broken.json");
  // Forgiving or not makes no difference here: a missing pin and a layer out of range are refused
  // in both modes.
  for (bool isForgiving : {false, true}) {
    Engine::DataReader::isForgiving = isForgiving;
    try {
      LevelText::Read(data);
      // Reached only if the reader accepts the data, which must count as a failure.
      ADD_FAILURE();
    } catch (const Engine::DataError& error) {
      EXPECT_STREQ(error.what(),
                   "broken.json:3: bands[1].pins[1]: \"Broken\" has no pin 9\n"
                   "broken.json:3: bands[1].layer: layers go from 0 to 8");
    }
  }
  // The setting is static, so it would stay on for whatever reads data after this test.
  Engine::DataReader::isForgiving = false;
}

}  // namespace Vadirivu::VodavaVozazu
