/*
 * Drives the climbing map through its progress, a level number with fractions, and checks which
 * levels and lands lie around it and how touches move it. Open clones the map and passes each
 * change of progress on to the background. The tests then set the progress directly, or activate
 * the input and feed touches frame by frame, and read the fabric's elements or the progress back.
 */
#include "map/map.h"

#include "../puzzle/flow/flow.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/renderer.h"
#include "services/progress/converter.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::Sprocklet::LevelMenu::Test {

/// Fifteen levels lie in each land, in the order of their ids.
class LongLands final : public VodavaVozazu::Game::Converter::Level::IProcessor {
  // Levels 1 to 15 give 1, 16 gives 2, 90 gives 6 and 91 gives 1 again. Anything below 1 counts as
  // level 1.
  int ToSettingEnvironmentID(int level) const override { return 1 + (std::max(level, 1) - 1) / 15 % 6; }
};
static const NamedComponent<LongLands> longLands("Test.LongLands");

class LevelMap : public VodavaVozazu::Test::Flow {
 protected:
  LevelMap() {
    Engine::Screen::Get().Resize({540, 960});
    // Touches left by an earlier test would otherwise count as fingers here.
    Engine::Input::Get().Reset();
    Template<UIMain>(
        Engine::ParseData(R"({ "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} } })",
                          "ui"))
        .Clone(scene->Root())
        .Init();
  }
  void Open(const std::string& changes = "{}") {
    map = Template<IProcessor>(
              Engine::ParseData(R"({ "template": "map/way.json", "components": )" + changes + "}", "map"))
              .Clone(scene->Root());
    map->Init();
    // The lambda holds this and reads map when it is called, so the destructor cancels the token
    // before the members go.
    map->progressChanger->ProgressChanged.Subscribe(
        end.Token(), [this](float progress) { map->background->SetProgress(progress); });
  }
  ~LevelMap() override { end.Cancel(); }

  // Sorted, so the order of the fabric's elements doesn't matter. At least one level must exist,
  // as front() of an empty vector is undefined.
  std::string Numbers() const {
    std::vector<int> numbers;
    for (auto& level : map->fabric->Elements()) numbers.push_back(level->Number());
    std::ranges::sort(numbers);
    return fmt::format(
        "{} to {}, {} steps", numbers.front(), numbers.back(),
        std::ranges::count_if(map->fabric->ElementConnectors(), [](auto& step) { return step->IsJoined(); }));
  }
  std::size_t CountObjects() const { return map->Object().All<Engine::Component>().size(); }

  Ref<IProcessor> map;
  CancellationSource end;
};

TEST_F(LevelMap, IsAsLargeForThousandsOfLevelsAsForTen) {
  Open();
  auto& way = *map->progressChanger;
  way.SetProgressImmediately(12.7f);
  EXPECT_EQ(Numbers(), "8 to 19, 11 steps");
  auto place = FindElementWithNumber(map->fabric->Elements(), 14).Position();
  way.SetProgressImmediately(13);
  EXPECT_EQ(Numbers(), "9 to 20, 11 steps");
  EXPECT_EQ(FindElementWithNumber(map->fabric->Elements(), 14).Position(), place)
      << "who stays, doesn't move";

  auto objects = CountObjects();
  // One by one up to 200, then in leaps of 97, so both a step to a neighbour and a jump to quite
  // other levels are covered. The number of components must not grow.
  for (int level = 14; level < 5000; level += level < 200 ? 1 : 97)
    way.SetProgressImmediately(static_cast<float>(level));
  EXPECT_EQ(CountObjects(), objects);
  way.SetProgressImmediately(1);
  EXPECT_EQ(Numbers(), "1 to 12, 11 steps");
}

/// Wherever the player stands, the land below him is there, and open.
TEST_F(LevelMap, LiesInTheLandOfTheLevel) {
  VodavaVozazu::Game::Converter::IProcessor* converter =
      &SharedData::DI().Resolve<VodavaVozazu::Game::Converter::IProcessor>();
  converter->level = scene->Root().AddChild("Lands").Add<LongLands>();
  Open();
  static constexpr const char* names[] = {"Beach", "Candyshop", "Fashion", "Kitchen", "Office", "RichWide"};
  for (int level = 1; level < 200; ++level) {
    map->background->startProgress = static_cast<float>(level);
    map->background->Activate();
    map->progressChanger->SetProgressImmediately(static_cast<float>(level));
    auto& land = *map->Object().Find(std::string("Lands/") + names[(level - 1) / 15 % 6]);
    EXPECT_TRUE(land.IsActive()) << level;
    // A land stands at the height of its last level, 1.5 for each: levels 1 to 15 give 15 * 1.5 =
    // 22.5, level 16 gives 45. The division of integers does the rounding.
    EXPECT_FLOAT_EQ(land.transform.LocalPosition().y, static_cast<float>((level + 14) / 15 * 15) * 1.5f)
        << level;
    auto& ahead = *map->Object().Find(std::string("Lands/") + names[((level - 1) / 15 + 1) % 6]);
    auto groundOf = [](SceneObject& land) {
      return land.Find("Ground")->Get<Engine::SpriteRenderer>().SharedMaterial();
    };
    EXPECT_NE(groundOf(land), groundOf(ahead)) << level << ": only the next one lies in the mist";
    map->background->Deactivate();
  }
}

/// Touches it, as a quick flick does.
static void Flick() {
  auto& input = Engine::Input::Get();
  input.Press(0, {270, 700});
  // Five frames, at 700, 620, 540, 460 and 380; the release follows with no pause that would slow
  // the flick.
  for (float y = 700; y > 300; y -= 80) {
    input.Move(0, {270, y});
    Engine::FrameLoop::Get().RunFrame();
  }
  input.Release(0);
  Engine::FrameLoop::Get().RunFrame();
  Engine::FrameLoop::Get().RunFrame();
}

TEST_F(LevelMap, GlidesAsFarAsItIsToldAndStaysClosed) {
  info->LastUnlockedLevelNumber.Set(100);
  for (std::string damping : {"0", "0.06"}) {
    Open(R"({ "Map": { "distributor": { "Map.InputDistributor": { "scroll": { "Map.Scroll": { "settings": {
      "speedMultiplier": 8, "speedDampingOnTouchUp": )" +
         damping + "} } } } } } }");
    map->progressChanger->SetProgressImmediately(20);
    map->input->Activate();
    Flick();
    Wait(0.3f);
    float soon = map->progressChanger->CurrentProgress();
    EXPECT_GT(soon, 22);
    if (damping == "0") {
      Wait(1);
      EXPECT_NEAR(map->progressChanger->CurrentProgress(), soon, 0.05f);
    } else {
      // With damping the glide may still be under way here. Reset has to stop it, or the progress
      // would leave 1 again.
      map->Reset();
      Wait(1);
      EXPECT_EQ(map->progressChanger->CurrentProgress(), 1);
      EXPECT_TRUE(map->fabric->Elements().empty());
    }
    // The next Open clones another map and leaves this one in the scene, where it must not answer
    // the second flick.
    map->input->Deactivate();
  }
}

TEST_F(LevelMap, AThumbStillMovesItAfterATouchOfAnotherFinger) {
  info->LastUnlockedLevelNumber.Set(100);
  Open();
  map->progressChanger->SetProgressImmediately(20);
  map->input->Activate();
  auto& input = Engine::Input::Get();
  auto frame = [] { Engine::FrameLoop::Get().RunFrame(); };
  input.Press(0, {270, 700});
  frame();
  input.Press(1, {100, 200});
  frame();
  input.Release(1);
  frame(), frame();
  // The short touch of finger 1 must neither move the map nor end the hold of finger 0.
  float rested = map->progressChanger->CurrentProgress();
  EXPECT_NEAR(rested, 20, 0.1f);
  for (float y = 700; y > 300; y -= 40) {
    input.Move(0, {270, y});
    frame();
  }
  EXPECT_GT(map->progressChanger->CurrentProgress(), rested + 1);
  input.Release(0);
  frame();
}

}  // namespace Vadirivu::Sprocklet::LevelMenu::Test
