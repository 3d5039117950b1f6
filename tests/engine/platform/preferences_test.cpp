/*
 * Saves preferences twice, so that an older file lies behind the newest, then damages, cuts or
 * deletes the newest and checks what can still be read. The fixture writes both in a folder of its
 * own and counts the errors logged; the tests set that count to 0 before each start they measure.
 * The last test leaves preferences aside and checks how a failed write is repeated.
 */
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
    preferences.Set("board", 16);
    preferences.Set("gems", 40);
    preferences.Save();
    preferences.Open(file);  // now it is surely on the disk, and may push an older one out
    preferences.Delete("board");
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
  // The type is part of an entry, so the default is returned and the float isn't converted.
  EXPECT_EQ(preferences.Int("speed", 5), 5) << "an entry of another type";
  EXPECT_EQ(errors, 0);
}

TEST_F(PreferencesTest, WhatIsDamagedComesFromTheFileBefore) {
  auto whole = *ReadFile(file);
  // The start of the line that holds speed. From there on, damage must not bring back board, which
  // the older file still has.
  auto speed = whole.find("float speed") - 9;
  for (std::size_t at = 0; at + 5 < whole.size(); ++at) {
    auto damaged = whole;
    damaged[at] = damaged[at] == 'x' ? 'y' : 'x';
    WriteFileSoon(file, damaged);
    errors = 0;
    Preferences preferences;
    preferences.Open(file);
    EXPECT_EQ(preferences.Int("gems"), 40) << "at " << at;
    int found = preferences.Has("a name") + preferences.Has("speed") + preferences.Has("zone");
    // One damaged line costs one of the three entries; a damaged line break joins two lines and
    // may cost both.
    EXPECT_GE(found, whole[at] == '\n' ? 1 : 2) << "at " << at;
    EXPECT_EQ(errors, 1) << "at " << at;
    if (at >= speed) EXPECT_FALSE(preferences.Has("board")) << "what was deleted has come back, at " << at;
  }
}

TEST_F(PreferencesTest, NoFileIsNeededAsLongAsTheOneBeforeIsThere) {
  auto whole = *ReadFile(file);
  // Empty, cut to a third, one character short, and, for npos, no file at all.
  for (auto length : {std::size_t{0}, whole.size() / 3, whole.size() - 1, whole.npos}) {
    length == whole.npos ? DeleteFile(file) : (void)WriteFileSoon(file, whole.substr(0, length));
    for (int start = 0; start < 2; ++start) {  // nor does a kill in the first moments of a start take it
      errors = 0;
      Preferences preferences;
      preferences.Open(file);
      EXPECT_EQ(preferences.Int("gems"), 40) << length;
      EXPECT_EQ(errors, 1) << length;
    }
    Preferences preferences;
    preferences.Open(file);
    // This save must not keep the damaged file as the older one, or nothing would be left after
    // the deletion.
    preferences.Save();
    DeleteFile(file);
    preferences.Open(file);
    EXPECT_EQ(preferences.Int("gems"), 40) << "what was damaged has pushed it out: " << length;
  }
}

TEST_F(PreferencesTest, WhatCouldNotBeWrittenIsTriedAgain) {
  auto folder = this->folder + "/later";
  // A file where a folder is needed makes the write fail; its content is kept and written once the
  // way is free.
  WriteFile(folder, "in the way");
  EXPECT_FALSE(WriteFile(folder + "/levels", "1 2 3"));
  EXPECT_FALSE(WriteFailedFiles());
  DeleteFile(folder);
  EXPECT_TRUE(WriteFailedFiles());
  EXPECT_EQ(ReadFile(folder + "/levels"), "1 2 3");
  EXPECT_EQ(errors, 1);
}
