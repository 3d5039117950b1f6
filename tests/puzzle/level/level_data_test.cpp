/*
 * Pins down the binary form of a level, byte by byte. Levels are written as hexadecimal words with
 * labels between them, turned into bytes and read; the tests compare the fields and then write the
 * level again, expecting the very same bytes. Numbers are stored with the low byte first, and some
 * coordinates have only two bytes, eight of whose bits are the fraction. Any change to the order
 * or width of a field shows up here.
 */
#include <gtest/gtest.h>

#include "engine/core/bytes.h"
#include "puzzle/level/game.h"
#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu {

using Engine::FromBytes, Engine::ToBytes, Sprackle::LevelFlags;

/// "01 ff" as bytes; words that are no numbers explain them.
std::string Bytes(std::string_view text) {
  // A word counts as a byte when it has exactly two characters, so a label must be shorter or
  // longer. A label of two letters would be read as a number, or make stoi throw.
  std::string bytes;
  std::istringstream words{std::string(text)};
  for (std::string word; words >> word;)
    if (word.size() == 2) bytes += static_cast<char>(std::stoi(word, nullptr, 16));
  return bytes;
}

LevelData Read(std::string_view bytes) {
  // A fresh level each time, so whatever the bytes don't fill keeps the value that reading or the
  // default gives it.
  LevelData level;
  FromBytes(bytes, level);
  return level;
}

TEST(LevelData, HoldsPinsAndBandsToTheByte) {
  // Counts differ in width: the lists of pins, path points and targets start with four bytes, but
  // a band's own pins with one, as in "02 07 ff" for pins 7 and 255.
  auto bytes = Bytes(R"(
    Flags    08 00 00 00
    Pins     02 00 00 00
    id-group 07 fe ff blocked 01 target 01 00 00 00 y-z 80 01 ff ff
    drag     02 00 00 00  00 00 00 00 00 00 80 3f 00 00 00 40  00 00 00 00 00 00 00 c0 00 00 80 bf
    move     00 00 00 00 type-closed 03 01
    id-group ff 00 00 blocked 00 target ff ff ff ff y-z 00 00 00 00  00 00 00 00  00 00 00 00 00 00
    Rubbers  02 00 00 00
    id-colour-special-layer 01 02 03 04 targets 01 00 00 00 01 00 00 00 pins 02 07 ff tilt 80 fe
    id-colour-special-layer 05 00 00 00 targets 00 00 00 00 pins 03 07 08 09)");
  auto level = Read(bytes);

  EXPECT_EQ(level.Flags, LevelFlags::Long);
  ASSERT_EQ(level.Pins.size(), 2u);
  auto& pin = level.Pins[0];
  EXPECT_EQ(pin.ID, 7);
  // Signed, unlike the ID: fe ff is 0xfffe, which is -2 in sixteen bits, while an ID of ff is 255.
  EXPECT_EQ(pin.Group, -2);
  EXPECT_TRUE(pin.IsBlocked);
  EXPECT_EQ(pin.PinLockTargetSkin, 1);
  // Only y and z are stored, so x is 0. 80 01 is 0x0180 = 384, and 384 / 256 = 1.5; ff ff is -1,
  // the smallest step below zero.
  EXPECT_EQ(pin.Position, Vector3(0, 1.5f, -1 / 256.f));
  EXPECT_EQ(pin.DragPathPoints, (std::vector<Vector3>{{0, 1, 2}, {0, -2, -1}}));
  EXPECT_EQ(pin.PathMoveType, 3);
  EXPECT_TRUE(pin.PathMoveIsClosed);
  EXPECT_EQ(level.Pins[1].ID, 255);
  EXPECT_EQ(level.Pins[1].PinLockTargetSkin, -1);

  ASSERT_EQ(level.Rubbers.size(), 2u);
  EXPECT_EQ(level.Rubbers[0].HittableTargets, std::vector{1});
  // 80 fe is 0xfe80, which is -384 in sixteen bits, and -384 / 256 = -1.5.
  EXPECT_EQ(level.Rubbers[0].Tilt, -1.5f);
  EXPECT_EQ(level.Rubbers[1].PinIDs.size(), 3u);
  // Writing must give the input back, so fields that no expectation names are covered too.
  EXPECT_EQ(ToBytes(level), bytes);
}

/// Everything that a flag can switch on, in the order of the bytes, which is not that of the flags.
TEST(LevelData, HoldsWhatItsFlagsSay) {
  // The flags are 0x000a4b62, with nine bits set for the nine sections from gem to zip. Pins and
  // bands have no bit: their counts are there even when they are zero.
  auto bytes = Bytes(R"(
    Flags    62 4b 0a 00  no-pins 00 00 00 00 no-bands 00 00 00 00
    gem      01 00 00 00  03 01  00 00 80 3f 00 00 00 40 00 00 40 40
    zone     01 00 00 00  04  00 00 00 00 00 00 00 00 00 00 00 00  00 00 00 00 00 00 00 00 00 00 00 00
             size 00 00 00 40 00 00 80 3f colour 03 still 00
    hole     01 00 00 00  05  00 00 00 00 00 00 00 00 00 00 00 00  00 00 00 00 00 00 00 00 00 00 00 00
             size 00 00 80 3f 00 00 80 3f moves 01 speed 00 02 ease 06 way 01 00 00 00 00 00 00 00 00 00 80 3f 00 00 00 00
    gate     01 00 00 00  06  00 00 00 00 00 00 00 00 00 00 00 00  00 00 00 00 00 00 00 00 00 00 00 00
             size 00 00 80 3f 00 00 80 3f minus 01 two 02 still 00
    target   01 00 00 00  07 01 y-z 00 01 00 02 moves 01  00 00 80 3f 00 00 00 40 00 00 00 3f
    picture  09 00  00 00 80 3f 00 00 00 40 angle 00 00 00 41 size 00 00 40 40 00 00 80 40
    stack    00
    parts    01 00 00 00  02 00 flags 04 00 00 00 bands 01 00 00 00 0a 00 00 00 pins 00 00 00 00 gates 00 00 00 00
             gems 00 00 00 00 zones 00 00 00 00 holes 00 00 00 00 targets 00 00 00 00
             point 03 00 00 00 80 3f 00 00 00 00 00 00 00 00 name 0b 00 00 00
    zip      01 00  00 00 00 00 00 00 00 00 00 00 00 00  00 00 00 00 00 00 00 00 00 00 00 00
             scale 00 00 80 3f 00 00 80 3f 00 00 80 3f zips 04 00 00 00)");
  auto level = Read(bytes);

  EXPECT_EQ(level.Gems.at(0).Position, Vector3(1, 2, 3));
  EXPECT_EQ(level.ColorZones.at(0).ColorType, 3);
  EXPECT_FALSE(level.ColorZones[0].IsMoving);
  // The speed is a two-byte number with a fraction as well: 00 02 is 512, and 512 / 256 = 2. The
  // ease after it is a plain byte.
  EXPECT_EQ(level.BlackHoles.at(0).Waypoint.Speed, 2);
  EXPECT_EQ(level.BlackHoles[0].Waypoint.Ease, 6);
  EXPECT_EQ(level.BlackHoles[0].Waypoint.Waypoints, std::vector{Vector3(0, 1, 0)});
  EXPECT_EQ(level.Gates.at(0).ChangerNumber, 2);
  EXPECT_EQ(level.HittableTargets.at(0).Position, Vector3(0.5f, 1, 2));
  EXPECT_EQ(level.HittableTargets[0].StartPathProgress, 0.5f);
  EXPECT_EQ(level.Picture.ID, 9);
  EXPECT_EQ(level.Picture.Size, Vector2(3, 4));
  // A part lists the IDs of its bands, here 0a, and holds none of their data. Its name is a
  // number, too.
  EXPECT_EQ(level.CompositeLevelParts.at(0).LevelPart.RubberIDs, std::vector{10});
  EXPECT_EQ(level.CompositeLevelParts[0].nameID, 11);
  EXPECT_EQ(level.ZipItem.ZipsCount, 4);
  EXPECT_EQ(ToBytes(level), bytes);
}

TEST(LevelData, ReadsZerosBehindTheEnd) {
  // Four bytes of flags and nothing more: the missing count of pins reads as 0, so the list is
  // empty.
  EXPECT_TRUE(Read(Bytes("00 00 00 00")).Pins.empty());
  // The data ends right after the gem's ID. Its position would need twelve more bytes, which read
  // as zeros.
  auto gem = Read(Bytes("02 00 00 00  00 00 00 00 00 00 00 00  01 00 00 00 05")).Gems.at(0);
  EXPECT_EQ(gem.ID, 5);
  EXPECT_EQ(gem.Position, Vector3(0));
}

// What is beyond the eight bits is cut off towards zero: 0.003 * 256 = 0.768 and its negative both
// give 0, while -0.004 * 256 = -1.024 gives -1. Rounding down would turn -0.003 into -1.
TEST(LevelData, KeepsEightBitsBehindThePoint) {
  for (auto [value, stored] :
       {std::pair{1.5f, 384}, {0.003f, 0}, {-0.003f, 0}, {-0.004f, -1}, {-127.5f, -32640}}) {
    Fixed16 number = value;
    auto bytes = ToBytes(number);
    // The low byte is made unsigned first, as a negative char would set all the bits above it. For
    // the high byte that does no harm, since the cast to sixteen bits drops them.
    EXPECT_EQ(static_cast<std::int16_t>(static_cast<std::uint8_t>(bytes[0]) | bytes[1] << 8), stored)
        << value;
  }
}

}  // namespace Vadirivu::VodavaVozazu
