// What players see when files are missing or cut short: the rest of the game, and a line for each in the log.

#include <filesystem>
#include <fstream>

#include "engine/render/renderer.h"
#include "engine/text/font.h"
#include "engine/ui/graphic.h"

namespace Engine {

// Gives each test an assets folder of its own and a forgiving reader. Both settings are global, so
// the destructor sets them back, and told keeps the lines logged meanwhile.
struct Damage : testing::Test {
  Damage() {
    std::filesystem::create_directories(folder);
    SetAssetsFolder(folder);
    DataReader::isForgiving = true;
  }
  ~Damage() override {
    SetAssetsFolder("assets");
    DataReader::isForgiving = false;
    std::filesystem::remove_all(folder);
  }
  // The stream is a temporary and closes at the end of the statement, so the file is complete
  // before anything reads it.
  void Write(const std::string& file, const std::string& text) { std::ofstream(folder + "/" + file) << text; }

  const std::string folder = std::filesystem::temp_directory_path() / "damage_test";
  std::vector<std::string> told;
  // Declared after told, so it never outlives the list it writes to. The scene comes last and is
  // destroyed while the listener is still there.
  LogListener listener{[this](LogLevel, const std::string& line) { told.push_back(line); }};
  Scene scene;
};

// Each damaged file is used twice but may be told once. All four children must exist, and the
// first gets its order of 7 although its template is cut off.
TEST_F(Damage, OfOneFileIsToldOnceAndTheRestGoesOn) {
  Write("cut-thing.json", R"({ "name": "Thing", "compon)");
  Write("cut-picture.svg", R"(<svg width="10" height="10"><path d="M0 0 H10 V)");
  auto& data = ParseData(R"({ "children": [
    { "template": "cut-thing.json", "components": { "SpriteRenderer": { "order": 7 } } },
    { "template": "cut-thing.json", "components": { "SpriteRenderer": { "material": "no-look.json" } } },
    { "components": { "Image": { "sprite": "cut-picture.svg" }, "MeshRenderer": { "material": "no-look.json" } } },
    { "components": { "Image": { "sprite": "cut-picture.svg" } } }
  ] })",
                         "scene");
  auto& things = Template<>(data).Clone(scene.Root()).Children();
  EXPECT_EQ(things.size(), 4u);
  EXPECT_EQ(things[0]->Get<SpriteRenderer>().order, 7);
  EXPECT_THAT(told, testing::ElementsAre(testing::HasSubstr("cut-thing.json:1: "),
                                         testing::HasSubstr("no-look.json: there is no such file"),
                                         testing::HasSubstr("cut-picture.svg: this picture breaks off")));
}

TEST_F(Damage, OfAListCostsWhatComesAfterIt) {
  Write("cut-list.json", R"([{ "center": [1, 0, 0] }, { "center": [2, 0, 0] }, { "center": [3, )");
  std::vector<Bounds> list;
  // The second reading must replace the list, not add to it, and must not log the damage again:
  // two entries, one line.
  for (int i = 0; i < 2; ++i) ReadData("cut-list.json", list);
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(list[1].center.x, 2);
  EXPECT_EQ(told.size(), 1u);
}

// A reader that called itself for each of the 400,000 brackets would run out of stack. It has to
// stop at a limit and keep the entry read before them.
TEST_F(Damage, OfBracketsDoesntFillTheStack) {
  Write("deep.json", R"([{ "center": [1, 0, 0] }, )" + std::string(400'000, '['));
  std::vector<Bounds> list;
  ReadData("deep.json", list);
  ASSERT_FALSE(list.empty());
  EXPECT_EQ(list[0].center.x, 1);
  EXPECT_THAT(told, testing::Contains(testing::HasSubstr("deep.json:1: too many brackets")));
}

// 2e9 is refused, so y keeps the 5 it had, while x and z around it are read: (1, 5, 3).
TEST_F(Damage, OfANumberLeavesItAsItWas) {
  Write("huge.json", R"({ "center": [1, 2e9, 3], "extents": [1, 1, 1] })");
  Bounds box(Vector3(5), Vector3(0));
  ReadData("huge.json", box);
  EXPECT_EQ(box.center, Vector3(1, 5, 3));
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(Damage, OfAFontLeavesItsLettersToAnother) {
  // Opened from the working directory, since the assets folder now points elsewhere.
  std::ifstream whole("assets/fonts/Quicksand-Bold.ttf", std::ios::binary);
  std::string bytes(std::istreambuf_iterator(whole), {});
  Write("whole.ttf", bytes);
  Write("cut.ttf", bytes.substr(0, bytes.size() - 100));
  auto others = std::exchange(Font::others, {"whole.ttf"});
  // The addresses show that the very same fallback font draws the letter. The second round must
  // add no lines to the log.
  for (int i = 0; i < 2; ++i)
    for (auto* file : {"cut.ttf", "gone.ttf"})
      EXPECT_EQ(&Font::Load(file).For(U'A'), &Font::Load("whole.ttf")) << file;
  // This list is shared by all fonts and would otherwise go on naming a file that is deleted with
  // the folder.
  Font::others = others;
  EXPECT_THAT(told, testing::ElementsAre("cut.ttf: this is no font",
                                         testing::StartsWith("gone.ttf: there is no such file")));
}

}  // namespace Engine
