#include "engine/platform/preferences.h"

#include <filesystem>

#include "engine/core/log.h"
#include "engine/platform/files.h"

using namespace Engine;

namespace {

struct PreferencesTest : testing::Test {
  PreferencesTest() {
    std::filesystem::remove_all(folder);
    Preferences preferences;
    preferences.Open(file);
    preferences.Set("gems", 40);
    preferences.Save();
    preferences.Set("a name", std::string("two\nlines, 100 % and \"ü\""));
    preferences.Set("speed", 0.1f);
    preferences.Set("zone", -7);
    preferences.Save();
  }
  ~PreferencesTest() override { std::filesystem::remove_all(folder); }

  std::string folder = testing::TempDir() + "preferences_test", file = folder + "/saves";
  int errors = 0;
  LogListener listener{[this](LogLevel level, const std::string&) { errors += level == LogLevel::Error; }};
};

}  // namespace

TEST_F(PreferencesTest, ReadsBackWhatWasSaved) {
  Preferences preferences;
  preferences.Open(file);
  EXPECT_EQ(preferences.Int("gems"), 40);
  EXPECT_EQ(preferences.Text("a name"), "two\nlines, 100 % and \"ü\"");
  EXPECT_EQ(preferences.Float("speed"), 0.1f);
  EXPECT_EQ(preferences.Int("speed", 5), 5) << "an entry of another type";
  EXPECT_EQ(errors, 0);
}

TEST_F(PreferencesTest, DamageCostsTheEntryThatItHit) {
  auto whole = *ReadFile(file);
  for (std::size_t at = 0; at + 5 < whole.size(); ++at) {
    auto damaged = whole;
    damaged[at] = damaged[at] == 'x' ? 'y' : 'x';
    WriteFile(file, damaged);
    errors = 0;
    Preferences preferences;
    preferences.Open(file);
    int found = preferences.Has("gems") + preferences.Has("a name") + preferences.Has("speed") +
                preferences.Has("zone");
    EXPECT_GE(found, whole[at] == '\n' ? 2 : 3) << "at " << at;
    EXPECT_GT(errors, 0) << "at " << at;
  }
}

TEST_F(PreferencesTest, WhatACutFileLacksComesFromTheOneBefore) {
  auto whole = *ReadFile(file);
  for (auto length : {std::size_t{0}, whole.size() / 2, whole.size() - 1}) {
    WriteFile(file, whole.substr(0, length));
    errors = 0;
    Preferences preferences;
    preferences.Open(file);
    EXPECT_EQ(preferences.Int("gems"), 40) << length;
    EXPECT_GT(errors, 0) << length;
  }
  DeleteFile(file);
  Preferences preferences;
  preferences.Open(file);
  EXPECT_EQ(preferences.Int("gems"), 40);
}
