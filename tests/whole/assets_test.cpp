#include <filesystem>
#include <set>
#include <sstream>

#include "../saving.h"
#include "../ui/fixture.h"
#include "engine/assets/data.h"
#include "engine/ui/theme.h"
#include "services/saving/saver.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::AssetsTest {

struct AllFiles : UiTest {
  std::string messages;
  Engine::LogListener listener{[this](Engine::LogLevel level, auto& text) {
    if (level != Engine::LogLevel::Info) messages += text + "\n";
  }};
  Shared::Saver::IProcessor& saver = StartSaver(*scene);
  static std::vector<std::string> Files() {
    std::vector<std::string> files;
    for (auto& entry : std::filesystem::recursive_directory_iterator("assets"))
      if (entry.path().extension() == ".json")
        files.push_back(entry.path().lexically_relative("assets").string());
    std::ranges::sort(files);
    return files;
  }
};

/// Of the object that a file describes, with those of its template. None for materials and others.
static void FindComponents(const Engine::Data& data, std::string& names) {
  if (data.Find("children")) names += " ";
  if (auto* components = data.Find("components"))
    for (auto& component : components->items) names += component.name + " ";
  if (auto* base = data.Find("template"))
    FindComponents(base->text.empty() ? *base : Engine::LoadData(base->text), names);
}

/// The files that others build on.
static void FindTemplates(const Engine::Data& data, std::set<std::string>& files) {
  if (data.name == "template") files.insert(data.text);
  for (auto& item : data.items) FindTemplates(item, files);
}

/// What belongs to the world may hang on its neighbours.
static std::string WithoutNeighbours(const std::string& messages) {
  std::string others;
  std::istringstream lines(messages);
  for (std::string line; std::getline(lines, line);)
    if (line.find(" has no \"") == line.npos) others += line + "\n";
  return others;
}

/// Letters on a screen have one of the sizes that all screens share.
static std::string OwnSizes(const SceneObject& screen) {
  std::string others;
  for (auto* label : screen.All<Engine::Label>()) {
    auto isMeant = [&](auto& size) { return size.second == label->size; };
    bool isInWorld = Engine::Canvas::Of(label->Object()).place == Engine::CanvasPlace::World;
    if (!isInWorld && std::ranges::none_of(Engine::Theme::Get().sizes, isMeant))
      others += label->Object().Path() + fmt::format(" has letters of size {}\n", label->size);
  }
  return others;
}

/// Wrong names, paths and pictures are reported when a file is read. Each screen also comes and goes once.
TEST_F(AllFiles, OfObjectsAreRight) {
  int screens = 0;
  std::set<std::string> shown;
  for (auto& file : Files()) FindTemplates(Engine::LoadData(file), shown);
  for (auto& file : Files()) {
    std::string components;
    FindComponents(Engine::LoadData(file), components);
    if (components.empty()) continue;
    SharedData::DI().Register<Shared::Saver::IProcessor>(
        saver);  // a whole scene has brought its own, and taken it away
    try {
      auto& object = Clone(fmt::format(R"({{ "template": "{}" }})", file));
      if (auto* screen = object.TryGet<ScreenView>()) {
        ++screens;
        // What builds on another screen only shows a state of it, for pictures.
        EXPECT_TRUE(shown.contains(file) || Engine::LoadData(file).Find("template"))
            << "nobody sees " << file << ": assets/screens.json lacks it";
        screen->Init();
        screen->Show();
        Pass(0.1f);
        screen->Hide();
        Pass(0.1f);
        if (file != "ui/screens/logo.json" && !file.starts_with("debug/")) messages += OwnSizes(object);
      }
      object.Destroy();
    } catch (const std::exception& error) {
      messages += error.what();
    }
    if (components.find("Rectangle ") == components.npos) messages = WithoutNeighbours(messages);
    EXPECT_EQ(std::exchange(messages, {}), "") << file;
  }
  EXPECT_GT(screens, 30);
  UI::UISettings::I();
  EXPECT_EQ(messages, "");
}

TEST_F(AllFiles, OfMotionsAreRight) {
  for (auto& file : Engine::AssetsIn("ui/motions")) {
    if (file.find("/switch-o") != file.npos) continue;  // their targets are parts of a switch
    Engine::DataReader reader;
    ToolKit::Motion motion;
    reader.Read(Engine::LoadData(file), motion.steps);
    EXPECT_NO_THROW(reader.Finish()) << file;
  }
}

/// Nobody would play the others.
TEST_F(AllFiles, OfModesAreNamedByTheShell) {
  auto& modes = *Clone(R"({ "template": "shell/shell.json" })").Find("Modes");
  for (auto& file : Files()) {
    auto& data = Engine::LoadData(file);
    std::string components = " ";
    FindComponents(data, components);
    if (components.find(" Mode ") != components.npos)
      EXPECT_TRUE(modes.Find(data.Find("name")->text)) << file << " isn't named in shell/shell.json";
  }
}

}  // namespace Vadirivu::AssetsTest
