/*
 * Checks the rows of the debug page, first through their own get and set, then through scripts.
 * The static Rows objects below fill two sections before any test runs. Their rows work on the
 * variables above them, which both tests share. A row takes its value as text and throws if it
 * cannot read it.
 */
#include <filesystem>
#include <fstream>

#include "engine/script/script.h"
#include "services/debug/rows.h"

namespace Vadirivu {

namespace {

bool isOn = false;
int number = 1, choice = -1, pressed = 0;

const Debug::Rows first("First", [](Debug::Page& page) {
  page.Button("Press me", [] { ++pressed; });
  page.Switch("Light", isOn);
});
const Debug::Rows second("Second", [](Debug::Page& page) {
  page.Fact("Pressed", [] { return std::to_string(pressed); });
});
// A second object for the same section adds to it: 2 + 2 = 4 rows, in the order of the objects, so
// "Letter" is rows[3].
const Debug::Rows more("First", [](Debug::Page& page) {
  page.Number("Level", [] { return number; }, [](int value) { number = value; });
  page.Choice("Letter", {"A", "B"}, [] { return choice; }, [](int value) { choice = value; });
});

TEST(DebugRows, StandInTheirSectionAndTakeOnlyWhatTheyCanRead) {
  EXPECT_THAT(Debug::Sections(), testing::IsSupersetOf({"First", "Second"}));
  auto rows = Debug::RowsOf("First");
  ASSERT_EQ(rows.size(), 4u);

  struct Case {
    const char *name, *value, *shown;  // nothing when it is refused
  };
  // A number may have blanks around it but nothing else, and a letter has to match in case.
  for (auto& [name, value, shown] :
       {Case{"Light", "on", "on"}, Case{"Light", "yes"}, Case{"Level", " 12 ", "12"},
        Case{"Level", "-3", "-3"}, Case{"Level", ""}, Case{"Level", "1x"}, Case{"Letter", "B", "B"},
        Case{"Letter", "b"}}) {
    auto& row = *std::ranges::find(rows, name, &Debug::Row::name);
    auto before = row.get();
    if (shown) {
      row.set(value);
    } else {
      EXPECT_THROW(row.set(value), std::invalid_argument) << value;
    }
    EXPECT_EQ(row.get(), shown ? shown : before);
  }
  // Beyond the two letters there is nothing to show, so the row gives an empty text.
  choice = 7;
  EXPECT_EQ(rows[3].get(), "");
}

TEST(DebugRows, AreSetByScripts) {
  auto file = std::filesystem::temp_directory_path() / "debug_rows_test.txt";
  auto play = [&](const char* script) {
    std::ofstream(file) << script;
    std::string failure = "it waits";
    // The file and the failure are parameters because the lambda is gone after this statement, and
    // captures would go with it while the coroutine might still run. If the script has not ended
    // by then, "it waits" is what remains.
    [](std::string file, std::string& failure)
        -> Task<> { failure = co_await Engine::Script::Play(file); }(file, failure).Forget();
    return failure;
  };
  // A blank ends a name in a script, so the row "Press me" is called PressMe there.
  EXPECT_EQ(play("debug PressMe\ndebug Level 40"), "");
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(number, 40);
  EXPECT_THAT(play("debug Level much"), testing::HasSubstr("\"much\" is no number"));
  // It has only digits but does not fit into an int, and is refused rather than cut short.
  EXPECT_THAT(play("debug Level 99999999999"), testing::HasSubstr("is no number that"));
  EXPECT_THAT(play("debug Lamp on"), testing::HasSubstr("PressMe Light Level"));
  std::filesystem::remove(file);
}

}  // namespace

}  // namespace Vadirivu
