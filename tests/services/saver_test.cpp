/*
 * Pins down the exact form of what is saved: entry names made of type and key, the bytes of
 * records, and the way back from them. Tests write through the saver and read the raw preferences,
 * or the other way round, so a change of format shows up even if reading and writing still agree
 * with each other. Start creates the saver and registers it; entries of older releases have to be
 * in the store before that call. Missing or damaged data must end in a default or a reset state
 * instead of a half-read one, with an error logged for damaged entries.
 */
#include "services/saving/saver.h"

#include <filesystem>

#include "engine/platform/application.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "framework/processor_di.h"
#include "services/progress/level_flags.h"
#include "services/progress/reward_states.h"
#include "services/saving/saved_property.h"
#include "services/saving/saver_keys.h"
#include "services/saving/state_save_loader.h"
#include "services/saving/static_savers.h"

namespace Vadirivu {

using Engine::Preferences, Shared::Saver::Save;

namespace {

// The iterator constructor keeps zero bytes, which a plain C string would end at, and cuts each
// int down to one char.
std::string Bytes(std::initializer_list<int> bytes) {
  return {bytes.begin(), bytes.end()};
}

struct SaverTest : testing::Test {
  SaverTest() {
    // These three numbers reappear as 1, 2, 3 in the header of each saved state below. The version
    // is static, so the destructor puts 1.0.0 back.
    Engine::Application::version = "1.2.3";
    SharedData::Reset();
    Store().Open("");
  }
  ~SaverTest() override {
    Engine::Application::version = "1.0.0";
    SharedData::Reset();
  }

  static Preferences& Store() { return Preferences::Get(); }
  // The returned saver lives in the fixture's scene and is also known to the shared container. The
  // destructor resets that container in its body, before the scene is destroyed as a member.
  Shared::Saver::IProcessor& Start() {
    // Static, so the text is parsed once for all tests.
    static auto& data = Engine::ParseData(R"({ "components": { "Saver": { "settings": { "legacySkins": {
        "skins": [{ "Collection": "Yellow", "SkinID": 3, "SkinName": "Stripes" },
                  { "Collection": "Red", "SkinID": 1, "SkinName": "Dots" }, { "Collection": "Blue", "SkinID": 1 }],
        "collections": { "Yellow": "Lemon", "Red": "Cherry" } } } } } })",
                                          "saver");
    auto& saver = Template<Shared::Saver::IProcessor>(data).Clone(scene.Root());
    saver.Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
    return saver;
  }

  Engine::Scene scene;
  int errors = 0;
  // Only errors count here; messages of other levels are let through unnoticed.
  Engine::LogListener listener{
      [this](Engine::LogLevel level, const std::string&) { errors += level == Engine::LogLevel::Error; }};
};

struct TwoNumbers {
  int first = 0, second = 0;
  // Resets to 9 and not to 0, so a test can tell a reset state from one that was never touched.
  void Reset() { first = second = 9; }
  FIELDS(first, second)
};

struct Nested {
  std::vector<TwoNumbers> items;
  // Placed behind the list to show what happens to later fields when the list is damaged. Its two
  // bytes also show that there is no padding.
  std::int16_t last = 0;
  void Reset() { *this = {}; }
  FIELDS(items, last)
};

// The saved name is written out because it begins the entry's name in the store; another name
// would no longer find what players have saved.
NAMED_ENUM(Entrance, Map, Menu)
SAVED_AS(Entrance, "Game.Entrance")

/// Refuses what another version of the program wrote.
struct BoardState final : ToolKit::StateBase {
  int pins = 0;
  int Version() const override { return 4; }
  void OnReset() override { pins = 0; }
  // Asked about a save from a different program version: a save from the running 1.2.3 is read
  // although this returns false.
  bool ValidateApplicationVersion(int, int, int) const override { return false; }
  STATE_FIELDS(pins)
};

}  // namespace

TEST_F(SaverTest, EntriesAreNamedAndStoredByTheTypeOfTheirValue) {
  auto& saver = Start();
  // Reading a missing entry also stores the default, which is why the plain store holds 5 further
  // down without a Serialize of an int.
  EXPECT_EQ(saver.Deserialize("soft_gems", 5), 5);
  saver.Serialize(1.5f, "soft_gems");
  saver.Serialize(true, "soft_gems");
  saver.Serialize("forty", "soft_gems");
  saver.Serialize(Entrance::Menu, "soft_gems");
  EXPECT_EQ(Store().Int("System.Int32soft_gems"), 5);
  EXPECT_EQ(Store().Float("System.Singlesoft_gems"), 1.5f);
  EXPECT_EQ(Store().Int("System.Booleansoft_gems"), 1);
  EXPECT_EQ(Store().Text("System.Stringsoft_gems"), "forty");
  // Types other than int, float, bool and text are stored as Base64 of their bytes.
  EXPECT_EQ(Store().Text("Game.Entrancesoft_gems"), "AQAAAA==");
  EXPECT_EQ(saver.Deserialize("soft_gems", Entrance::Map), Entrance::Menu);
  static_assert(ToolKit::Savable<int> && !ToolKit::Savable<std::size_t>, "nobody would read a size again");

  Store().Set("System.Booleanloud", 7);
  EXPECT_TRUE(saver.Deserialize("loud", false));
  // The type is part of the name, so clearing the int leaves the bool of the same key alone.
  saver.Clear<int>("soft_gems");
  EXPECT_FALSE(saver.Has<int>("soft_gems"));
  EXPECT_TRUE(saver.Has<bool>("soft_gems"));
}

TEST_F(SaverTest, ADamagedEntryReadsAsItsDefaultAndIsTold) {
  auto& saver = Start();
  Store().Set("System.Int32soft_gems", std::string("?"));
  Store().Set("Game.Entranceentrance", std::string("no base 64"));
  EXPECT_EQ(saver.Deserialize("soft_gems", 5), 5);
  EXPECT_EQ(saver.Deserialize("entrance", Entrance::Menu), Entrance::Menu);
  Store().Set(ToolKit::GetPrefsName<std::vector<int>>("levels"),
              std::string("CQAAAAEAAAA="));  // 9 of them, but one
  // A list shorter than its stated length is given up as a whole; the number that was there does
  // not replace the default.
  EXPECT_EQ(saver.Deserialize("levels", std::vector{5}), std::vector{5});
  EXPECT_EQ(errors, 3);
}

TEST_F(SaverTest, CarriesOverWhatAnOlderReleaseKept) {
  Store().Set("level", 15);
  // Present in both the new and the old form with different amounts; the new entry is expected to
  // stay at 120, neither overwritten with 80 nor added up.
  Store().Set("System.Int32soft_gems", 120);
  Store().Set("GEM_COUNT", 80);
  Store().Set("SHOP_ITEM_STATE_Stripes_INLemon", 1);
  // The old entry for Stripes in Lemon leads through the legacy list to skin 3 of Yellow, which
  // has the number 1. Its state 1 must not push the newer state 2 back.
  Store().Set("System.Int32shop_item_state_1_3", 2);
  Store().Set("SHOP_ITEM_STATE_Dots_INCherry", 1);
  Start();
  EXPECT_EQ(Store().Int("System.Int32puzzle_level_number"), 15);
  EXPECT_EQ(Store().Int("System.Int32soft_gems"), 120);
  EXPECT_EQ(Store().Int("System.Int32shop_item_state_1_3"), 2) << "it was further";
  // Dots in Cherry is skin 1 of Red, number 0, and had no new entry, so the old state is carried
  // over.
  EXPECT_EQ(Store().Int("System.Int32shop_item_state_0_1"), 1);
  EXPECT_FALSE(Store().Has("System.Int32rubber_challenge_crushed_items_count"))
      << "there was nothing to restore";
  for (auto* name :
       {"level", "GEM_COUNT", "SHOP_ITEM_STATE_Stripes_INLemon", "SHOP_ITEM_STATE_Dots_INCherry"})
    EXPECT_FALSE(Store().Has(name)) << name;
}

TEST_F(SaverTest, KeysOfIdsReadBack) {
  using namespace SaverKeys;
  EXPECT_EQ(GetShopItemStateKey(CollectionType::Blue, 12), "shop_item_state_3_12");
  EXPECT_EQ(GetChallengeStateKey(-1), "challenge_state_-1");
  EXPECT_EQ(RevertShopItemStateKey("shop_item_state_3_12"), (KeyNumbers{3, 12}));
  EXPECT_EQ(RevertShopItemStateKey("shop_item_state_"), KeyNumbers());
  // A part that is no number reads as -1, while the number before it is kept.
  EXPECT_EQ(RevertShopItemStateKey("shop_item_state_2_x"), (KeyNumbers{2, -1}));
  // Only the first two of the three numbers are returned.
  EXPECT_EQ(RevertLastUnlockedPartKey("jigsaw_part_state_4_7_1"), (KeyNumbers{4, 7}));
}

TEST_F(SaverTest, Base64IsTheStandardOne) {
  // Covers both kinds of padding and none, and with / and + the two characters in which the URL
  // alphabet differs.
  for (auto [bytes, text] :
       {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xef\xbe", "/+++"}}) {
    EXPECT_EQ(ToolKit::ToBase64(bytes), text);
    EXPECT_EQ(ToolKit::FromBase64(text), bytes);
  }
  // Missing, misplaced or surplus padding, foreign characters and blanks make the whole text
  // invalid; nothing is skipped over.
  for (auto* damaged : {"Zg=", "Z===", "Zm9v!", "Zm 9", "====", "=Zm9"})
    EXPECT_FALSE(ToolKit::FromBase64(damaged)) << damaged;
}

TEST_F(SaverTest, RecordsAreLittleEndianWithoutNamesOrPadding) {
  TwoNumbers numbers{2, 5};
  EXPECT_EQ(Engine::ToBytes(numbers), Bytes({2, 0, 0, 0, 5, 0, 0, 0}));
  Nested nested{{{1, -1}}, 258};
  // First the length 1 in four bytes, then 1 and -1, then 258 in two bytes as 2, 1, since 258 is 1
  // * 256 + 2.
  EXPECT_EQ(Engine::ToBytes(nested), Bytes({1, 0, 0, 0, 1, 0, 0, 0, 0xff, 0xff, 0xff, 0xff, 2, 1}));

  Engine::FromBytes(Bytes({7, 0, 0, 0, 5, 0, 0}), numbers);
  EXPECT_EQ(numbers.first, 7);
  // One byte is missing from the second number. It becomes 0 instead of keeping its former 5 or
  // taking the three bytes that are there.
  EXPECT_EQ(numbers.second, 0) << "cut short";
  // Lengths of 2147483647, -2 and 3 with only two bytes behind them. The length has to be checked
  // against the remaining data before room is made for it. The two bytes are not read as last
  // either, which would have given 1.
  for (auto length : {Bytes({0xff, 0xff, 0xff, 0x7f, 1, 0}), Bytes({0xfe, 0xff, 0xff, 0xff, 1, 0}),
                      Bytes({3, 0, 0, 0, 1, 0})}) {
    Engine::FromBytes(length, nested);
    EXPECT_TRUE(nested.items.empty()) << "a damaged length";
    EXPECT_EQ(nested.last, 0);
  }
}

TEST_F(SaverTest, RewardStatesHaveTheirBytes) {
  RubberFillerSequenceState filler;
  filler.Reset();
  filler.IsOpened = true;
  filler.Value = 0.5f;
  EXPECT_EQ(Engine::ToBytes(filler),
            Bytes({1, 0, 0, 0, 1, 2, 3, 0, 1, 0, 0, 0, 0x3f, 0, 0, 0, 0, 0xff, 0xff, 0xff, 0xff}));

  FortuneWheelSequenceState wheel;
  wheel.SpinNumber = 4;
  wheel.IsRolling = true;
  // Reset comes after the two assignments on purpose: it stops the rolling but leaves the spin
  // number at 4.
  wheel.Reset();
  wheel.Reward.Gems = 25;
  EXPECT_EQ(Engine::ToBytes(wheel),
            Bytes({1, 0, 0, 0, 1,    2,    3,    0,                 // header
                   0, 0, 4, 0, 0,    0,    0,    0,    0, 0,        // rolling, spinned, number, index
                   3, 0, 0, 0, 25,   0,    0,    0,    0, 0, 0, 0,  // type, gems, multiplier
                   0, 0, 0, 0, 0xff, 0xff, 0xff, 0xff, 1}));        // collection, skin, has one

  RubberChestRoomState room;
  room.Reset();
  room.PassedAttempts = 2;
  // A chest reward writes only what its type needs: the type and the gems here, the type alone for
  // the chest that was reset, and type, collection and skin for the rubber skin.
  room.Reward.Type = RubberChestRewardType::Gems;
  room.Reward.Gems = 25;
  room.Chests.resize(2);
  room.Chests[0].Reset();
  room.Chests[1] = {6, {RubberChestRewardType::RubberSkin, 0, CollectionType::Green, 3}};
  EXPECT_EQ(Engine::ToBytes(room), Bytes({1,    0,    0,    0,    1,  2, 3, 0,                 //
                                          0,    0,    0,    0,    0,  2, 0, 0, 0, 0, 0, 0, 0,  //
                                          1,    0,    0,    0,    25, 0, 0, 0,                 // 25 gems
                                          2,    0,    0,    0,                                 // two chests
                                          0xff, 0xff, 0xff, 0xff, 0,  0, 0, 0,                 //
                                          6,    0,    0,    0,    2,  0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0}));
  RubberChestRoomState read;
  // As rewards differ in length, a reader must take the type first to know where the next chest
  // begins.
  Engine::FromBytes(Engine::ToBytes(room), read);
  EXPECT_EQ(read.Chests[1].Reward.SkinID, 3);

  RubberChestRewardState cut;
  // The skin is cut off: the collection already read is kept and the missing number becomes 0.
  Engine::FromBytes(Bytes({2, 0, 0, 0, 1, 0, 0, 0}), cut);
  EXPECT_EQ(cut.Collection, CollectionType::Yellow);
  EXPECT_EQ(cut.SkinID, 0);
}

TEST_F(SaverTest, AStateOfAnotherLayoutStartsAfresh) {
  RubberFillerSequenceState filler;
  // Layout 1 as expected, written by program 1.1.0, and ending right after the value.
  auto saved = Bytes({1, 0, 0, 0, 1, 1, 0, 0, 1, 0, 0, 0, 0x3f});
  Engine::FromBytes(saved, filler);
  EXPECT_EQ(filler.Value, 0.5f) << "another version of the program is welcome";
  // The first byte belongs to the layout version. With 2 instead of 1 the rest is not interpreted
  // and the state is reset.
  saved[0] = 2;
  Engine::FromBytes(saved, filler);
  EXPECT_EQ(filler.Value, 0);

  BoardState board;
  Engine::FromBytes(Bytes({4, 0, 0, 0, 1, 2, 3, 0, 8, 0, 0, 0}), board);
  EXPECT_EQ(board.pins, 8);
  // Same layout, but written by 1.2.4 while 1.2.3 is running, so ValidateApplicationVersion
  // decides and the 8 is dropped.
  Engine::FromBytes(Bytes({4, 0, 0, 0, 1, 2, 4, 0, 8, 0, 0, 0}), board);
  EXPECT_EQ(board.pins, 0) << "unless it refuses";
}

TEST_F(SaverTest, SlotsAreSavedLoadedAndCopied) {
  Shared::Saver::StateSaveLoader<TwoNumbers> state("tutorial");  // as a member of a feature, before the saver
  Start();
  // A failed try leaves the state untouched at 0, whereas LoadState resets it when there is no
  // save.
  EXPECT_FALSE(state.TryLoadState());
  EXPECT_EQ(state.State.first, 0);
  // The target comes first and the source second: this would copy the backup over the main save.
  state.OverrideSave(Save::Main, Save::Backup);
  EXPECT_FALSE(state.HasSave()) << "there was nothing to copy";
  state.LoadState();
  EXPECT_EQ(state.State.first, 9) << "reset";

  state.State = {2, 5};
  state.SaveState(Save::Backup);
  EXPECT_EQ(Store().Text("System.StringtutorialBackup"), "AgAAAAUAAAA=");
  state.OverrideSave(Save::Main, Save::Backup);
  // Clears only the state in memory, so the 5 read next must come from the main save that was
  // copied from the backup.
  state.ResetState();
  EXPECT_TRUE(state.TryLoadState());
  EXPECT_EQ(state.State.second, 5);

  Store().Set("System.StringtutorialMain", std::string("?"));
  // A damaged save is treated like a missing one, by a reset, but it is also reported as an error.
  state.LoadState();
  EXPECT_EQ(state.State.second, 9);
  EXPECT_EQ(errors, 1);
  state.ClearAllSaves();
  EXPECT_FALSE(state.HasSave(Save::Backup));
}

TEST_F(SaverTest, ReactiveValuesSaveThemselves) {
  auto& saver = Start();
  ToolKit::ReactiveSaveLoadProperty<int> hammers(saver, "hammers", 3);
  // Creating the property already stores its default; after that each Set is written through at
  // once.
  EXPECT_EQ(Store().Int("System.Int32hammers"), 3);
  hammers.Set(4);
  EXPECT_EQ(Store().Int("System.Int32hammers"), 4);
}

TEST_F(SaverTest, StaticSaversShareNamesButNotForms) {
  EXPECT_EQ(SDK::Systems::PrefsSaver::Deserialize<int>("a"), 0);
  EXPECT_TRUE(Store().Has("System.Int32a"));
  ToolKit::PrefsSaver::Serialize(true, "b");
  // The saver processor stores a bool under the same kind of name as a plain 1, so the two forms
  // must not be mixed for one key.
  EXPECT_EQ(Store().Text("System.Booleanb"), "AQ==");
  EXPECT_TRUE(ToolKit::PrefsSaver::Deserialize<bool>("b"));
}

TEST(LevelFlags, AreHadWhenAllBitsAreSet) {
  using enum Sprackle::LevelFlags;
  auto level = NeonRubbers | CompositeLevel;
  EXPECT_TRUE(Has(level, NeonRubbers) && Has(level, CompositeLevel) &&
              Has(level, Sprackle::LevelFlags::None));
  // One common bit is not enough: the level has NeonRubbers but lacks Gem. None, in contrast, is
  // found in each level, as it asks for no bits.
  EXPECT_FALSE(Has(level, ZipLevel) || Has(level, NeonRubbers | Gem));

  Engine::DataReader reader;
  auto flags = Sprackle::LevelFlags::None;
  reader.Read(Engine::ParseData("\"Gem + ZipVodavaVozazu\"", "flags"), flags);
  reader.Finish();
  // 524290 is 524288 + 2, so the plus sign joins the two named bits into one value.
  EXPECT_EQ(static_cast<int>(flags), 524290);
}

}  // namespace Vadirivu
