/*
 * Checks that a level's State survives being turned into bytes and read back, and that bytes which
 * can't be read leave an empty state. ToBytes is compared with a table written out by hand, then
 * FromBytes must give a state which yields the same bytes again. The program version is part of
 * those bytes, so the fixture pins it for the length of a test.
 */
#include "puzzle/level/state.h"

#include <gtest/gtest.h>

#include "engine/platform/application.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

using Engine::FromBytes, Engine::ToBytes;

class SavedState : public testing::Test {
 protected:
  ~SavedState() override { Engine::Application::version = _version; }

 private:
  // The exchange sets the version that the byte table expects and keeps the old one for the
  // destructor, since the version is global and outlives the test.
  std::string _version = std::exchange(Engine::Application::version, "1.2.3");
};

/// Every kind of entry, once with and once without what its first fields switch off.
TEST_F(SavedState, HoldsALevelToTheByte) {
  State state;
  state.GameplayID = 0x01020304;
  state.HasCollectables = true;
  // The second point is switched off, so its 4 and {3, 3, 3} are missing from the bytes: it takes
  // 5 of them, the first one 21.
  state.Points = {{7, true, 5, {0, 1, 2}}, {8, false, 4, {3, 3, 3}}};
  state.Rubbers = {{1, false, true, {9}}, {2, true, false, {9}}, {3, true, true, {7, 8}}};
  state.Collectables = {{1, true, {0, 1, 0}}, {0, false, {1, 1, 1}}};
  state.HittableTargets = {{true, -1}};
  state.Pins = {{0.5f, 1}};
  state.ZipItemState = {4, {{0.5f, true}}};

  const std::uint8_t expected[] = {
      2, 0, 0, 0,    1, 2, 3, 0,  // layout and program version
      4, 3, 2, 1,    1,           // level, collectables count
      2, 0, 0, 0,                 // points
      7, 0, 0, 0,    1, 5, 0, 0,    0, 0, 0,    0,    0,    0,    0, 0x80, 0x3f,
      0, 0, 0, 0x40, 8, 0, 0, 0,    0, 3, 0,    0,    0,  // bands
      1, 0, 0, 0,    0, 2, 0, 0,    0, 1, 0,    3,    0,    0,    0, 1,    1,
      2, 0, 0, 0,    7, 0, 0, 0,    8, 0, 0,    0,    2,    0,    0, 0,  // collectables
      1, 0, 0, 0,    1, 0, 0, 0,    0, 0, 0,    0x80, 0x3f, 0,    0, 0,    0,
      0, 0, 0, 0,    0, 1, 0, 0,    0, 1, 0xff, 0xff, 0xff, 0xff,  // targets
      1, 0, 0, 0,    0, 0, 0, 0x3f, 0, 0, 0x80, 0x3f,              // pins
      4, 0, 0, 0,    1, 0, 0, 0,    0, 0, 0,    0x3f, 1,           // zip item
  };
  auto bytes = ToBytes(state);
  EXPECT_EQ(bytes, std::string(std::begin(expected), std::end(expected)));

  State read;
  FromBytes(bytes, read);
  EXPECT_EQ(read.Rubbers.at(2).LockIDs, (std::vector{7, 8}));
  EXPECT_EQ(ToBytes(read), bytes);
  read.Reset();
  // 13 bytes come before the lists, five empty lists take 4 each and the zip item 8: 13 + 20 + 8 =
  // 41.
  EXPECT_EQ(ToBytes(read).size(), 41u);
}

TEST_F(SavedState, IsNotReadByAnotherVersion) {
  State state;
  state.GameplayID = 5;
  auto bytes = ToBytes(state);
  Engine::Application::version = "1.2.4";
  State read;
  FromBytes(bytes, read);
  EXPECT_EQ(read.GameplayID, -1);
}

/// A level is lost then, but never the game.
TEST_F(SavedState, SurvivesDamage) {
  struct Saver : ToolKit::ISaver {
    std::optional<ToolKit::SavedValue> Read(const std::string&) const override { return text; }
    std::string text;
  } saver;
  State state;
  state.GameplayID = 5;
  state.Points.resize(3);
  auto bytes = ToBytes(state);
  auto isLost = [&](const std::string& text) {
    saver.text = text;
    State read;
    // Starts from 1, so that -1 afterwards shows that the failed load has cleared the state and
    // not merely left it alone.
    read.GameplayID = 1;
    ToolKit::Deserialize(read, saver, "state");
    return read.GameplayID == -1 && read.Points.empty();
  };
  EXPECT_TRUE(isLost("no text of bytes!"));
  // With three points the number becomes 0x7f000003, more than two thousand million, or with 0xff
  // a negative one; neither may be used as a size.
  for (std::uint8_t count : {0x7f, 0xff}) {
    auto damaged = bytes;
    damaged[16] = static_cast<char>(count);  // the highest byte of the number of points
    EXPECT_TRUE(isLost(ToolKit::ToBase64(damaged)));
  }
  EXPECT_FALSE(isLost(ToolKit::ToBase64(bytes)));
}

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
