/*
 * Simulates starts of the program with changing server values, then compares the config objects,
 * the preferences and Levels.json. Values are kept from the first start until ResetConfigs runs
 * ahead of InitConfigs, apart from a few that follow the server at each start. Input that cannot
 * be read must be logged and replaced, and the level list must survive damaged or missing files.
 * The remaining tests work without that fixture: they ask period helpers about level numbers,
 * splitters about variants and flags, and ids about their bytes.
 */
#include "services/remote/remote_config.h"

#include <filesystem>

#include "engine/core/bytes.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/json.h"
#include "services/variants/ab_splitter.h"
#include "toolkit/id.h"

namespace Vadirivu::Tornquil::RemoteConfig {

using namespace RemoteConfigExtensions;

namespace {

/// Starts of the program, with a folder of saves and a publisher who may change his mind in between.
struct RemoteConfigTest : testing::Test {
  // The folder is emptied first, since saves left by an earlier run would count as values this
  // player already received. The members, with the log listener among them, exist before this body
  // runs, so complaints of the first Start are counted too.
  RemoteConfigTest() {
    std::filesystem::remove_all(folder);
    Engine::SetDataFolder(folder);
    OmbKit::Use(&kit);
    Start();
  }
  ~RemoteConfigTest() override {
    // The kit dies with the fixture, so the global pointer to it has to be cleared here.
    OmbKit::Use(nullptr);
    Engine::SetDataFolder("");
    Engine::Preferences::Get().Open("");
    std::filesystem::remove_all(folder);
  }

  // Opening the preferences anew and running InitConfigs plays a restart within one process.
  // ResetConfigs has to come before InitConfigs, otherwise the stored values would win again over
  // the newly sent ones.
  void Start(bool isNewVersion = false) {
    Engine::Preferences::Get().Open(folder + "/preferences");
    if (isNewVersion) RemoteConfig::ResetConfigs();
    RemoteConfig::InitConfigs();
  }
  static std::vector<std::string> Levels() {
    std::vector<std::string> names;
    for (auto& level : RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence)
      names.push_back(level.Name);
    return names;
  }

  std::string folder = testing::TempDir() + "remote_config_test";
  OmbKit kit;
  // A reference into the kit: what a test writes here is what the next Start finds as the server's
  // answer.
  OmbKitGameConfig& sent = kit.gameConfig;
  // Bound before the first Start and used across later ones, which relies on GetConfig handing out
  // the same object and InitConfigs refilling it in place.
  LevelConfig& level = RemoteConfig::GetConfig<LevelConfig>();
  int complaints = 0;
  // Counts messages of whatever level the listener hears, so an additional log line during loading
  // would upset the expected counts.
  Engine::LogListener listener{[this](Engine::LogLevel, const std::string&) { ++complaints; }};
};

}  // namespace

TEST_F(RemoteConfigTest, APlayerKeepsHisFirstValuesUntilTheProgramIsNew) {
  EXPECT_EQ(level.GemsPerLevel, 10);
  EXPECT_EQ(level.SpawnKeyPeriodsOnLevel->at(1).Interval, 3);
  EXPECT_EQ(GetABVariant("main_menu_version"), 2);
  auto& rubbers = RemoteConfig::GetConfig<RubberChallengeConfig>();
  auto& ads = RemoteConfig::GetConfig<AdsConfig>();

  sent["gems_per_level"] = 20;
  sent["main_menu_version"] = 1;
  sent["rate_me_window_level"] = 9;
  sent["spawn_key_periods_on_level"] = "[]";
  sent["settings_intervals"] = "1,2";
  sent["rubber_challenge_item_move_up"] = 5;
  sent["idler_version"] = 7;
  sent["levels_sequence"] = R"([{"name": "star"}, {"name": "kite"}])";
  // Taken before the restart, when the sequence sent one line above has not been applied yet.
  auto levels = Levels();
  // An ordinary restart: the stored values beat the sent ones, except for the two that are
  // expected to follow the server below.
  Start();
  EXPECT_EQ(level.GemsPerLevel, 10);
  EXPECT_EQ(level.SpawnKeyPeriodsOnLevel->at(1).Interval, 3);
  EXPECT_EQ(RemoteConfig::GetConfig<LevelSettingsConfig>().SettingsIntervals->size(), 11u);
  EXPECT_EQ(GetABVariant("main_menu_version"), 2);
  EXPECT_EQ(rubbers.RubberChallengeItemMoveUp, 5) << "this one is never kept";
  EXPECT_EQ(GetABVariant("idler_version"), 7) << "nor is this";
  // A variant that nobody has sent or stored answers -1.
  EXPECT_EQ(GetABVariant("who_knows"), -1);
  EXPECT_EQ(Levels(), levels);

  Start(true);
  EXPECT_EQ(level.GemsPerLevel, 20);
  // An empty JSON list is a valid answer for periods: it is taken as sent and causes no complaint.
  EXPECT_TRUE(level.SpawnKeyPeriodsOnLevel->empty());
  EXPECT_EQ(*RemoteConfig::GetConfig<LevelSettingsConfig>().SettingsIntervals, (std::vector{1, 2}));
  EXPECT_EQ(GetABVariant("main_menu_version"), 1);
  EXPECT_EQ(ads.RateMeWindowLevel, 9);
  EXPECT_EQ(Levels(), (std::vector<std::string>{"star", "kite"}));
  Start();
  EXPECT_EQ(Levels(), (std::vector<std::string>{"star", "kite"})) << "now read back from their names";
  EXPECT_EQ(complaints, 0);
}

TEST_F(RemoteConfigTest, StoresValuesUnderTheirKeysInTheirForms) {
  auto& store = Engine::Preferences::Get();
  EXPECT_EQ(store.Int("gems_per_level"), 10);
  EXPECT_EQ(store.Float("finish_screen_maybe_later_delay"), 1.5f);
  // Lists of numbers and names are stored with bare commas, while periods below are stored as JSON
  // indented by two blanks.
  EXPECT_EQ(store.Text("settings_intervals"), "7,7,9,9,9,11,11,11,13,13,15");
  EXPECT_EQ(store.Text("settings"), "Beach,Candyshop,Fashion,Kitchen,Office,RichWide");
  EXPECT_EQ(store.Text("spawn_gem_periods_on_level"),
            "[\n  {\n    \"fromLevel\": 0,\n    \"toLevel\": 500,\n    \"interval\": 2,\n    \"chance\": "
            "0.0\n  }\n]");
  EXPECT_FALSE(store.Has("rubber_challenge_announcer"));
  sent["interstitial_display_periods"] = "[ { \"fromLevel\":3 } ]";
  Start(true);
  EXPECT_EQ(store.Text("interstitial_display_periods"), "[ { \"fromLevel\":3 } ]") << "to the letter";
  // The same text that ToolKit::PrefsSaver writes for true, not the plain 1 that the saver
  // processor stores for a bool.
  EXPECT_EQ(store.Text("System.BooleanREMOTE_CONFIG_DATA_SAVED"), "AQ==");
  // The file holds the names of the levels and nothing else about them.
  EXPECT_EQ(*Engine::ReadFile(folder + "/Levels.json"),
            ToJson(*std::make_unique<std::vector<std::string>>(Levels())));
}

TEST_F(RemoteConfigTest, WhatCannotBeReadIsToldAndReplaced) {
  sent["triple_chest_chances"] = "20, many, 50";
  sent["spawn_gem_periods_on_level"] = "[{";
  sent["connect_random_conditions_threshold"] = "none";
  sent["duck_race_config"] = "";
  sent["challenges_sequence"] = "{}";
  Start(true);
  EXPECT_EQ(*RemoteConfig::GetConfig<TripleChestConfig>().TripleChestChances, (std::vector{20, 30, 50}));
  // Broken JSON yields an empty list, not the default period from 0 to 500 that is stored when
  // nothing was sent.
  EXPECT_TRUE(level.SpawnGemPeriodsOnLevel->empty());
  EXPECT_EQ(level.ConnectRandomConditionsThreshold->Max, 50);
  EXPECT_EQ(RemoteConfig::GetConfig<RacesConfig>().DuckRace->Rewards, (std::vector{100, 50, 30}));
  EXPECT_FALSE(RemoteConfig::GetConfig<RemoteSequencesConfig>().ChallengeSequence.empty());
  // One complaint for each of the five bad values sent above.
  EXPECT_EQ(complaints, 5);
  // What gets stored is the replacement, so the next start does not meet the broken text again.
  EXPECT_EQ(Engine::Preferences::Get().Text("spawn_gem_periods_on_level"), "[]");

  // MIN must fill Min although it is written in capitals, and the single threshold is taken out of
  // a list.
  sent["connect_random_conditions_threshold"] = R"([{"MIN": 3, "max": 4}])";
  Start(true);
  EXPECT_EQ(level.ConnectRandomConditionsThreshold->Min, 3);
}

/// Whatever the server says, each level has a name, a setting and an environment.
TEST_F(RemoteConfigTest, LevelsSurviveAnEmptyList) {
  auto& settings = RemoteConfig::GetConfig<LevelSettingsConfig>();
  // Both references are used again after another key has been added, so the map must not move its
  // values when it grows.
  auto &lengths = sent["settings_intervals"], &names = sent["settings"];
  // Lengths of 0 and below are dropped, which leaves 5 and 10. Among the names, blanks around a
  // name are cut off and empty ones skipped, and a level without a name is left out.
  lengths = "5, 0, -3, 10";
  names = "Beach, , Office ";
  sent["levels_sequence"] = R"([{"name": "star"}, {}, {"name": "kite"}])";
  Start(true);
  EXPECT_EQ(*settings.SettingsIntervals, (std::vector{5, 10}));
  EXPECT_EQ(*settings.Settings, (std::vector<std::string>{"Beach", "Office"}));
  EXPECT_EQ(Levels(), (std::vector<std::string>{"star", "kite"}));

  // Now nothing usable remains in any of the three lists, so each falls back to its defaults
  // instead of staying empty.
  lengths = "0";
  names = "";
  sent["levels_sequence"] = "[{}]";
  Start(true);
  EXPECT_EQ(settings.SettingsIntervals->size(), 11u);
  EXPECT_EQ(settings.Settings->size(), 6u);
  EXPECT_GE(Levels().size(), 40u);
}

TEST_F(RemoteConfigTest, LevelsSurviveTheLossOfAnyFile) {
  auto levels = Levels();
  ASSERT_GE(levels.size(), 40u);
  auto& things = RemoteConfig::GetConfig<RemoteSequencesConfig>().RubberChallengeItemsSequence;
  auto thingsBefore = things.size();
  ASSERT_GE(thingsBefore, 30u);
  auto whole = *Engine::ReadFile(folder + "/Levels.json");
  // Empty, cut in half, valid but without levels, and not even UTF-8: each damage has to give back
  // the same levels with exactly one complaint, hence the count is set to 0 on each round.
  for (auto& damaged :
       {std::string(), whole.substr(0, whole.size() / 2), std::string("[]"), std::string("\xff")}) {
    Engine::WriteFile(folder + "/Levels.json", damaged);
    complaints = 0;
    Start();
    EXPECT_EQ(Levels(), levels);
    EXPECT_EQ(complaints, 1);
  }
  // Whether files removed or written during the walk are visited is left open by the standard
  // library, so the checks must hold whichever order comes up.
  for (auto& file : std::filesystem::directory_iterator(folder)) {
    std::filesystem::remove(file.path());
    Start();
    EXPECT_EQ(Levels(), levels) << file.path();
    EXPECT_EQ(things.size(), thingsBefore);
  }
}

TEST_F(RemoteConfigTest, SomeFlagsMeanTheOpposite) {
  EXPECT_FALSE(level.ResetRubberStackOnLevelStart());
  EXPECT_FALSE(RemoteConfig::GetConfig<ChallengesConfig>().FirstChallengeIsFree());
  // The stored 0 means that all props are shown and 1 that none are, so the number cannot be read
  // as an on switch.
  for (auto [stored, expected] : {std::pair(0, EnvironmentPropsVersion::All),
                                  {1, EnvironmentPropsVersion::None},
                                  {2, EnvironmentPropsVersion::Up},
                                  {3, EnvironmentPropsVersion::Bottom}}) {
    Engine::Preferences::Get().Set("environment_props_version", stored);
    // Only InitConfigs, without opening the file again: the entry just set counts as a value the
    // player already has.
    RemoteConfig::InitConfigs();
    EXPECT_EQ(level.EnvironmentPropsVersion(), expected);
  }
}

TEST(Periods, CoverLevels) {
  // Each period gives its first level, its last level and the interval between hits. In ads,
  // levels 1 to 5 hit at 1, 3 and 5, and from 6 on each level hits.
  std::vector<DisplayPeriod> ads{{1, 5, 2}, {6, 1000, 1}}, challenges{{9, 1000, 7}}, odd{{-2000000000, 4, 0}};
  std::vector<int> covered;
  for (int n = -1; n < 8; ++n)
    if (CanDisplay(ads, n)) covered.push_back(n);
  EXPECT_EQ(covered, (std::vector{1, 3, 5, 6, 7}));
  EXPECT_FALSE(CanDisplay(ads, 1001));
  EXPECT_EQ(GetPrevLevel(ads, 6), 5);
  // Level 4 lies within the period but misses its interval of 2, so the hit before 5 is 3. When
  // there is none before, the answer is 0.
  EXPECT_EQ(GetPrevLevel(ads, 5), 3);
  EXPECT_EQ(GetPrevLevel(ads, 1), 0);

  int index = 0;
  EXPECT_TRUE(TryGetIndex(challenges, 23, index));
  // 23 is 9 + 2 * 7, hence index 2. Level 22 fits no step, and then index is set to -1 instead of
  // keeping its old value.
  EXPECT_EQ(index, 2);
  EXPECT_FALSE(TryGetIndex(challenges, 22, index));
  EXPECT_EQ(index, -1);
  EXPECT_TRUE(TryGetIndex(odd, 3, index)) << "an interval of 0 counts as 1";
  // Counted from 0 and not from the start at -2000000000, which would have given 2000000003.
  EXPECT_EQ(index, 3);
  EXPECT_EQ(GetLowBorder(ads, 6), 6);
  // Without periods the border is the largest int, so no level number lies above it.
  EXPECT_EQ(GetLowBorder({}), INT_MAX);

  std::vector<RubbersRewardPerLevelPeriod> rubbers{{0, 23, 2}, {24, 48, 3}};
  // Two checks in one number: 2 * 10 + 3. Level 23 still belongs to the first period and 24 to the
  // second, so both ends are included.
  EXPECT_EQ(GetCount(rubbers, 23) * 10 + GetCount(rubbers, 24), 23);
  EXPECT_EQ(GetCount(rubbers, 49), 0);
  std::vector<SpawnPeriod> keys{{0, 10, 1, 0}, {11, 1000, 3, 1}};
  // 14 is 11 + 3 and hits the interval, while 15 lies in the same period but between two hits and
  // so gets 0.
  EXPECT_EQ(GetChance(keys, 14), 1);
  EXPECT_EQ(GetChance(keys, 15), 0);
}

TEST(Splitters, ChooseByVariantAndByFlags) {
  OmbKit kit;
  kit.gameConfig["lock_version"] = 2;
  OmbKit::Use(&kit);
  Engine::Preferences::Get().Open("");
  ABSplitter<int> lock;
  Engine::DataReader reader;
  reader.Read(
      Engine::ParseData(
          R"({ "abKey": "lock_version", "modules": { "1": 10, "2": 20 }, "fallbackModule": 5 })", "ab"),
      lock);
  reader.Finish();
  // Nothing is stored yet, so the variant 2 from the server decides. GetCached holds on to this
  // answer, while Get asks again each time and follows the stored entry.
  EXPECT_EQ(lock.GetCached(), 20);
  Engine::Preferences::Get().Set("lock_version", 1);
  EXPECT_EQ(lock.Get(), 10) << "what the player first received";
  EXPECT_EQ(lock.GetCached(), 20);
  Engine::Preferences::Get().Set("lock_version", 3);
  // There is no module for variant 3, so the fallback 5 is used.
  EXPECT_EQ(lock.Get(), 5);
  EXPECT_TRUE((ABValidator{"lock_version", 3}.Validate()));
  // The kit is a local variable, so the global pointer must be cleared before the test returns.
  OmbKit::Use(nullptr);
  Engine::Preferences::Get().Open("");

  using enum Sprackle::LevelFlags;
  Splitters::LevelFlagsSplitter<int> level;
  level.elements.assign({{Gates | Gem, 1}, {Gates, 2}, {Picture, 3}});
  level.fallbackModule = 4;
  EXPECT_EQ(level.Get(Gates | Gem | Big), 1);
  // Both the second and the third element match, and the earlier one wins. An element matches only
  // when the level has all its flags, so Gem alone does not satisfy Gates | Gem and gets the
  // fallback.
  EXPECT_EQ(level.Get(Gates | Picture), 2);
  EXPECT_EQ(level.Get(Gem), 4);
}

/// A part of the game that comes back later may be the only one that knows the name.
TEST(Ids, AreSavedAsNumbersThatNeedNoName) {
  // One id gets its number from a name, the other is a bare number; both must come back from their
  // bytes with the same value.
  ID known("PlayLevel"), unknown, read;
  unknown.value = 12345;
  for (auto& id : {known, unknown}) {
    auto written = id;
    ASSERT_TRUE(Engine::FromBytes(Engine::ToBytes(written), read));
    EXPECT_EQ(read, id);
    ToJson(read);
    EXPECT_EQ(read, id) << "to be looked at changes nothing";
  }
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
