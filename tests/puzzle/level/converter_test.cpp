/*
 * Checks how level numbers become gameplay IDs, settings and environments, and that the level
 * store answers for these IDs. The hash of a name is tested alone; the fixture then clones a
 * converter from inline data and feeds it level sequences and setting lists through the shared
 * remote configuration. As that configuration outlives a test, the fixture copies it first and
 * puts it back at the end. The last test reads the real store rather than made-up lists.
 */
#include "services/progress/converter.h"

#include <gtest/gtest.h>

#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::VodavaVozazu {

using Tornquil::RemoteConfig::LevelSettingsConfig, Tornquil::RemoteConfig::RemoteConfig,
    Tornquil::RemoteConfig::RemoteSequencesConfig;

TEST(GameplayID, IsTheHashOfTheName) {
  EXPECT_EQ(ToGameplayID(""), 371857150);
  EXPECT_EQ(ToGameplayID("abc"), 1099313834);
  // The view is five characters long, but the hash stops at the zero inside, so the result is that
  // of "abc".
  EXPECT_EQ(ToGameplayID(std::string_view("abc\0d", 5)), 1099313834);
  // Sixteen bits at a time: "é" is one of them, and what lies beyond them is two.
  EXPECT_EQ(ToGameplayID("é"), static_cast<int>((5381u * 33 ^ 0xe9) + 5381u * 1566083941u));
  // The two halves of the surrogate pair go into different sums: 0xd83d into the first, 0xde00
  // into the second, which is then multiplied. The arithmetic is unsigned, so it wraps, and the
  // cast makes it a signed ID.
  EXPECT_EQ(ToGameplayID("😀"),
            static_cast<int>((5381u * 33 ^ 0xd83d) + (5381u * 33 ^ 0xde00) * 1566083941u));
}

// The destructor also clears GameData::LevelFlags, which one of the tests sets, so the flags don't
// change the environments in later tests.
class LevelConverter : public testing::Test {
 protected:
  LevelConverter() {
    _sequence = RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence;
    _lengths = Lengths();
    _names = Names();
  }
  ~LevelConverter() override {
    RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence = _sequence;
    Lengths() = _lengths;
    Names() = _names;
    GameData::LevelFlags = LevelFlags::None;
  }
  static RemoteList<int>& Lengths() {
    return RemoteConfig::GetConfig<LevelSettingsConfig>().SettingsIntervals;
  }
  static RemoteList<std::string>& Names() { return RemoteConfig::GetConfig<LevelSettingsConfig>().Settings; }

  // Must stay above the converter: members are initialised in the order of their declaration, and
  // the converter is cloned into this scene's root.
  Engine::Scene scene;
  Game::Converter::Level::IProcessor& converter = *[this] {
    auto& data =
        Engine::ParseData(R"({ "name": "Converter", "components": { "Puzzle.Converter.Level": { "settings": {
        "envConverters": [{ "Name": "Sea", "ID": 1 }, { "Name": "Hill", "ID": 2 }, { "Name": "City", "ID": 3 }],
        "gemEnvId": 8, "neonEnvId": 9 } } } })",
                          "converter.json");
    return &Template<Game::Converter::Level::IProcessor>(data).Clone(scene.Root());
  }();

 private:
  // Copies, not references, because the tests overwrite and clear the lists themselves.
  std::vector<Sprackle::LevelModel> _sequence;
  std::vector<int> _lengths;
  std::vector<std::string> _names;
};

TEST_F(LevelConverter, GoesThroughTheSequenceAgainAndAgain) {
  // Levels count from 1, so with two entries level 3 is at index (3 - 1) % 2 = 0, "abc" again, and
  // level 4 is at index 1. Zero and below give the tutorial.
  RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence = {{"abc"}, {"kite"}};
  EXPECT_EQ(converter.ToGameplayID(1), 1099313834);
  EXPECT_EQ(converter.ToGameplayID(3), 1099313834);
  EXPECT_EQ(converter.ToGameplayID(4), ToGameplayID("kite"));
  EXPECT_EQ(converter.ToGameplayID(0), ToGameplayID(TutorialLevel));
  EXPECT_EQ(converter.ToGameplayID(-3), ToGameplayID(TutorialLevel));
}

TEST_F(LevelConverter, CutsTheLevelsIntoSettings) {
  // There are fewer lengths than names, so the last length serves for the rest: Sea has levels 1
  // to 5, Hill 6 to 15, City 16 to 25. Level 26 starts Sea again, now with a length of 10, not 5.
  Lengths() = {5, 10};
  Names() = {"Sea", "Hill", "City"};
  struct Case {
    int level, length, progress, environment, next;
  };
  // Level 0 lies before the first setting: it takes the length and environment of Sea, with a
  // progress of -1.
  for (auto [level, length, progress, environment, next] : {Case{0, 5, -1, 1, 2},
                                                            {1, 5, 0, 1, 2},
                                                            {5, 5, 4, 1, 2},
                                                            {6, 10, 0, 2, 3},
                                                            {15, 10, 9, 2, 3},
                                                            {16, 10, 0, 3, 1},
                                                            {26, 10, 0, 1, 2}}) {
    EXPECT_EQ(converter.ToSettingLength(level), length) << level;
    EXPECT_EQ(converter.ToSettingAbsoluteProgress(level), progress) << level;
    EXPECT_EQ(converter.ToEnvironmentID(level), environment) << level;
    EXPECT_EQ(converter.ToNextSettingEnvironmentID(level), next) << level;
  }
  // Flags go before the lists: level 1 would be Sea, but a gem level takes gemEnvId. With both
  // flags set, neonEnvId wins.
  GameData::LevelFlags = LevelFlags::Gem;
  EXPECT_EQ(converter.ToEnvironmentID(1), 8);
  GameData::LevelFlags = LevelFlags::Gem | LevelFlags::NeonRubbers;
  EXPECT_EQ(converter.ToEnvironmentID(1), 9);
}

/// The lists come from a server.
TEST_F(LevelConverter, DoesWithoutLists) {
  RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence.clear();
  // Level 1000 is far beyond the first three levels, where the length is 0. It has to count as 1,
  // since settings without any length would never reach the level.
  Lengths() = {3, 0};
  Names() = std::vector<std::string>();
  EXPECT_EQ(converter.ToGameplayID(7), ToGameplayID(TutorialLevel));
  EXPECT_EQ(converter.ToSettingLength(1000), 1);
  EXPECT_EQ(converter.ToEnvironmentID(7), 0);
  // Without any lengths the progress is 0, and without names the environment is 0, which is none
  // of the configured IDs.
  Lengths() = std::vector<int>();
  EXPECT_EQ(converter.ToSettingAbsoluteProgress(7), 0);
}

TEST(LevelStore, HoldsEveryLevelOfTheSequence) {
  auto& store = LevelSettings::Load();
  EXPECT_GT(store.levels.size(), 40u);
  bool isFound = false;
  for (auto& [id, record] : store.levels) {
    EXPECT_FALSE(store.GetLevelData(id, isFound).Rubbers.empty());
    EXPECT_TRUE(isFound);
  }
  EXPECT_EQ(store.GetLevelData(1, isFound).Rubbers.size(), 1u);  // the first level stands in
  EXPECT_FALSE(isFound);
}

}  // namespace Vadirivu::VodavaVozazu
