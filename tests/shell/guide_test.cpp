/*
 * Holds the guide to the code it shows. The C++ blocks about the lamp must stand word for word in
 * the lamp's files, and the JSON block is cloned and run, so a change on either side alone fails
 * here.
 */
#include <fstream>
#include <sstream>

#include "lamp.h"
#include "lamp_values.h"
#include "shell/mode.h"

namespace Vadirivu::Lamp {

static std::string ReadFile(const std::string& name) {
  std::ifstream file(name);
  // A file that can't be opened gives an empty text, and then the count of blocks fails. The paths
  // are relative, so the tests must start in the folder that holds docs and tests.
  return (std::stringstream() << file.rdbuf()).str();
}

/// Everything that the guide shows is built here, and works.
TEST(TheGuide, ShowsAFeatureThatWorks) {
  auto guide = ReadFile("docs/features.md");
  std::string code, data;
  for (auto* file : {"lamp.h", "lamp.cpp", "lamp_test.cpp", "lamp_values.h"})
    code += ReadFile(std::string("tests/shell/") + file);
  int blocks = 0;
  // From one fence to the next: the language follows the opening fence, the block starts on the
  // line after it, and the search goes on behind the closing one.
  for (std::size_t from = 0; (from = guide.find("\n```", from)) != std::string::npos;) {
    auto begin = guide.find('\n', from + 1) + 1, end = guide.find("\n```", begin);
    auto block = guide.substr(begin, end - begin);
    // Here the lamp stands in another folder, so its headers have other names.
    if (block.starts_with("#include")) block.erase(0, block.find("\n\n") + 2);
    if (block.find("Lamp") != std::string::npos) {
      ++blocks;
      if (guide.compare(from + 4, 4, "json") == 0) data = block;
      if (guide.compare(from + 4, 3, "cpp") == 0) EXPECT_NE(code.find(block), std::string::npos) << block;
    }
    from = end + 4;
  }
  EXPECT_EQ(blocks, 5);

  SharedData::Reset();
  Engine::Scene scene;
  auto& progress = scene.Root().Add<VodavaVozazu::Game::Info::IProcessor>();
  SharedData::DI().Register<VodavaVozazu::Game::Info::IProcessor>(progress);
  Template<Sprocklet::Mode::IProcessor>(Engine::ParseData(data, "guide")).Clone(scene.Root()).Init();
  auto& lamp = *scene.Root().All<IProcessor>().at(0);
  progress.LastUnlockedLevelNumber.Set(2);
  for (int i = 0; i < 25; ++i) Engine::FrameLoop::Get().RunFrame();
  EXPECT_GE(lamp.Brightness(), 1);
  EXPECT_FALSE(IsLampLit(6));
  EXPECT_TRUE(IsLampLit(7));
}

}  // namespace Vadirivu::Lamp
