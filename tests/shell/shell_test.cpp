/*
 * Exercises the processors that decide what runs after a launch, the loops they start, and a set
 * of list helpers. Processors are reached through interfaces: the fixture clones a holder from
 * JSON that names the concrete component, and hands out what it holds. A repeated Make gives a
 * fresh instance, which stands for a new launch, so whatever it still knows must have come through
 * saved data. Loops are started with AsyncRun and moved on by running engine frames by hand, so a
 * test decides exactly when a cancelled or failed run may wind down.
 */
#include "../saving.h"
#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/saving/static_savers.h"
#include "shell/app_version_handler.h"
#include "shell/collections.h"
#include "shell/info.h"
#include "shell/loops.h"
#include "shell/preset.h"
#include "stage/camera/camera.h"
#include "ui/views/screen_loop.h"

namespace Vadirivu::Sprocklet::Game::ShellTest {

using Engine::Preferences;

// Lets JSON choose the concrete type behind an interface, under the key "held". An interface needs
// its own registration with its own name, as below.
template <class IProcessor>
class Holder final : public Engine::Component {
 public:
  Ref<IProcessor> held;
  FIELDS(held)
};
static const NamedComponent<Holder<AppVersionHandler::IProcessor>> versionHolder("Test.ShellVersion");
static const NamedComponent<Holder<Info::IProcessor>> infoHolder("Test.ShellInfo");
static const NamedComponent<Holder<Preset::IProcessor>> presetHolder("Test.ShellPreset");
static const NamedComponent<Holder<AsyncLoop::IProcessor>> loopHolder("Test.ShellLoop");

struct Shell : SavingTest {
  // Members are initialised before this body runs, so `progress` is already bound to its
  // component.
  Shell() { SharedData::DI().Register<VodavaVozazu::Game::Info::IProcessor>(progress); }

  /// `Make<Info::IProcessor>("Info", R"("Shell.Info": {})")`
  template <class IProcessor>
  IProcessor& Make(const std::string& kind, const std::string& component) {
    // For the call above this gives {"components": {"Test.ShellInfo": {"held": {"Shell.Info":
    // {}}}}}. The kind has to be the ending of a holder name registered for the same IProcessor.
    auto data = R"({"components": {"Test.Shell)" + kind + R"(": {"held": {)" + component + "}}}}";
    return *Template<Holder<IProcessor>>(Engine::ParseData(data, component)).Clone(scene->Root()).held;
  }
  Preset::IProcessor& MakePreset(const std::string& component) {
    auto& preset = Make<Preset::IProcessor>("Preset", component);
    preset.Init();
    return preset;
  }

  VodavaVozazu::Game::Info::IProcessor& progress = scene->Root().Add<VodavaVozazu::Game::Info::IProcessor>();
};

// Stays active long enough for a test to see which child was started; the tests end it through its
// token rather than wait for Success.
class Child final : public AsyncLoopProcessorBase<AsyncLoop::IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await Delay(5, t);
    co_return LoopResult::Success;
  }
};
static const NamedComponent<Child> child("Test.ShellChild");

TEST_F(Shell, KnowsWhetherTheProgramIsNew) {
  // Plays one launch and tells what is left of the saves. The three values are written after Init,
  // so their absence at the end is the work of the two Process calls.
  auto launch = [&](const std::string& build, const std::string& version) {
    Engine::Application::buildId = build;
    Engine::Application::version = version;
    auto& handler = Make<AppVersionHandler::IProcessor>("Version", R"("Shell.AppVersionHandler": {})");
    handler.Init();
    saver->Serialize(4, SaverKeys::GetLoopSequenceIndexKey(0));
    saver->Serialize(std::string("bands"), SaverKeys::PuzzleGameplayState);
    ToolKit::PrefsSaver::Serialize(true, "REMOTE_CONFIG_DATA_SAVED");
    handler.ProcessRemoteConfig();
    handler.ProcessGameplayData(*saver);
    auto& stored = Preferences::Get();
    std::string kept;
    if (saver->Has<int>(SaverKeys::GetLoopSequenceIndexKey(0))) kept += "place ";
    if (saver->Has<std::string>(SaverKeys::PuzzleGameplayState)) kept += "board ";
    if (ToolKit::PrefsSaver::Deserialize<bool>("REMOTE_CONFIG_DATA_SAVED")) kept += "config ";
    return std::tuple(stored.Int("new_build"), stored.Int("new_version"), kept);
  };
  auto [build, version] = std::pair(Engine::Application::buildId, Engine::Application::version);
  // The first launch counts as a new build and a new version, and nothing is kept. After that a
  // new build alone costs the place and the board, and a new version alone costs the remote
  // config.
  EXPECT_EQ(launch("a", "1.0.0"), std::tuple(1, 1, ""));
  EXPECT_EQ(launch("a", "1.0.0"), std::tuple(0, 0, "place board config "));
  EXPECT_EQ(launch("b", "1.0.0"), std::tuple(1, 0, "config "));
  EXPECT_EQ(launch("b", "1.0.1"), std::tuple(0, 1, "place board "));
  Engine::Application::buildId = "c";  // killed before it came to its saves
  // Init sees build "c", but the gameplay data isn't processed. The next launch must still report
  // a new build and clear the saves, so Init alone may not mark the build as dealt with.
  Make<AppVersionHandler::IProcessor>("Version", R"("Shell.AppVersionHandler": {})").Init();
  EXPECT_EQ(launch("c", "1.0.1"), std::tuple(1, 0, "config "));
  // These are globals, so later tests need the old values back.
  Engine::Application::buildId = build;
  Engine::Application::version = version;
}

TEST_F(Shell, TheMapComesUntilTheStartIsPressed) {
  auto makeInfo = [&]() -> Info::IProcessor& {
    auto& info = Make<Info::IProcessor>("Info", R"("Shell.Info": {})");
    info.Init();
    return info;
  };
  // This instance is dropped from use with its change unsaved; the one registered below must still
  // show the map.
  makeInfo().CanShowLevelMenu.Set(false);  // but not saved
  auto& start = MakePreset(R"("Preset.GameStart": {})");
  SharedData::DI().Register<Info::IProcessor>(makeInfo());
  auto& map = MakePreset(R"("Preset.LevelMenu": {})");
  // The start preset is ready for the first pass alone, whatever its result. The map stays ready
  // through Failed and Exception and is done after Success.
  for (auto result : {LoopResult::Failed, LoopResult::Exception, LoopResult::Success}) {
    EXPECT_EQ(start.IsReady(), result == LoopResult::Failed) << "only the first pass is the first";
    EXPECT_TRUE(map.IsReady());
    start.Complete(result), map.Complete(result);
  }
  EXPECT_FALSE(map.IsReady());
  EXPECT_FALSE(makeInfo().CanShowLevelMenu) << "also after the next launch";
}

// Levels 0 and 1 have no flags set, level 2 is Big, and level 3 gives no answer at all, which
// differs from None.
class TwoKinds final : public ModuleProcessorBase<VodavaVozazu::Game::Converter::Level::IProcessor> {
  std::optional<Sprackle::LevelFlags> ToFlags(int level) const override {
    if (level == 3) return {};
    return level == 2 ? Sprackle::LevelFlags::Big : Sprackle::LevelFlags::None;
  }
};

TEST_F(Shell, EachKindOfLevelHasItsPresetAndItsLoop) {
  auto& converter = scene->Root().Add<VodavaVozazu::Game::Converter::IProcessor>();
  converter.level = scene->Root().Add<TwoKinds>();
  SharedData::DI().Register<VodavaVozazu::Game::Converter::IProcessor>(converter);
  // Without "flags" a preset accepts every level tried here, even level 3, for which the converter
  // has no flags.
  auto& any = MakePreset(R"("Preset.Level": {})");
  auto& big = MakePreset(R"("Preset.Level": {"flags": "Big"})");
  auto& splitter = Make<AsyncLoop::IProcessor>("Loop", R"("Shell.SplitterLevelFlags": {"AB": {
    "elements": {"Big": {"Test.ShellChild": {}}}, "fallbackModule": {"Test.ShellChild": {}}}})");
  splitter.Init();
  // The order follows the JSON: index 0 is the child for Big and index 1 the fallback, which also
  // takes level 3.
  auto children = scene->Root().All<Child>();
  for (int level = 0; level < 4; ++level) {
    progress.CurrentLevelNumber.Set(level);
    EXPECT_TRUE(any.IsReady());
    EXPECT_EQ(big.IsReady(), level == 2) << level;
    splitter.AsyncRun().Forget();
    EXPECT_TRUE(children[level == 2 ? 0 : 1]->IsActive()) << level;
    splitter.Cancel();
    // Gives the cancelled child a frame to wind down before the splitter is started for the next
    // level.
    Engine::FrameLoop::Get().RunFrame();
  }
}

class CameraRig final : public ModuleProcessorBase<Camera::IProcessor> {};

TEST_F(Shell, BackgroundsTakeTurns) {
  auto& camera = scene->Root().Add<CameraRig>();
  camera.main = scene->Root().Add<Camera::Main::IProcessor>();
  SharedData::DI().Register<Camera::IProcessor>(camera);
  // Both loops must finish inside AsyncRun, since no frame is run. Init is repeated on every turn,
  // so the place in the sequence has to survive it.
  auto run = [](AsyncLoop::IProcessor& loop) {
    loop.Init();
    EXPECT_TRUE(loop.AsyncRun().IsDone());
  };
  auto& load = Make<AsyncLoop::IProcessor>("Loop", R"("Shell.BackgroundLoad": {
    "sequence": [{"id": 0, "color": "#ff0000"}, {"id": 1, "color": "#00ff00"}, {"id": 7, "color": "#000000"}], "defaultColor": "#0000ff"})");
  auto& unload = Make<AsyncLoop::IProcessor>(
      "Loop", R"("Shell.BackgroundUnload": {"defaultCameraBackgroundColor": "#ffffff"})");
  std::string seen;
  for (int i = 0; i < 8; ++i) {
    run(i % 2 ? unload : load);
    auto color = camera.main->BackgroundColor();
    // White is tested first because it contains red too. A colour with neither red nor green,
    // black included, is noted as blue.
    seen += color == Color(1) ? "white " : color.r > 0 ? "red " : color.g > 0 ? "green " : "blue ";
  }
  // Loads fall on the even turns and give red, green, blue and red again: the sequence wraps after
  // its three entries, and each unload puts white in between.
  EXPECT_EQ(seen, "red white green white blue white red white ");
}

/// Records in which of its steps the tasks of the body still run.
class ScreenLoop final : public ScreenLoopProcessorBase<AsyncLoop::IProcessor, ScreenView> {
 public:
  std::string running;
  // A step is written down only while the screen token is alive, so the missing words show when it
  // was cancelled.
  void Note(const char* step) {
    if (!ScreenToken().IsCancelled()) running += step;
  }

 private:
  // "idle " is noted before the base call, when the token is still that of the previous run. It
  // therefore appears in the first run and not in the second; the base call brings a new token.
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    Note("idle ");
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    Note("before ");
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await Delay(1, t);
    co_return LoopResult::Success;
  }
  // The token still lives on entry, and the base call cancels it, so "never " must not show up.
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    Note("after ");
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    Note("never ");
  }
};

TEST_F(Shell, WhatAScreenLoopStartsOutlivesItsBody) {
  auto& loop = scene->Root().Add<ScreenLoop>();
  loop.Init();
  // The loop is ended right after its start, while the body waits in Delay. "body " is noted at
  // once and the two frames let OnAfterLoop run. Fail leaves the token alive until then, but
  // Cancel ends it immediately, so just "before " remains.
  auto run = [&](void (IAsyncLoop::*end)()) {
    loop.running.clear();
    loop.AsyncRun().Forget();
    (loop.*end)();
    loop.Note("body ");
    for (int i = 0; i < 2; ++i) Engine::FrameLoop::Get().RunFrame();
    return loop.running;
  };
  EXPECT_EQ(run(&IAsyncLoop::Fail), "idle before body after ") << "before the first run nothing is cancelled";
  EXPECT_EQ(run(&IAsyncLoop::Fail), "before body after ");
  EXPECT_EQ(run(&IAsyncLoop::Cancel), "before ");
}

TEST_F(Shell, ASplitterEndsTheLoopThatItHasStarted) {
  auto& splitter = Make<AsyncLoop::IProcessor>("Loop", R"("Shell.SplitterRemote": {"AB": {
    "abKey": "test_version", "modules": {"1": {"Test.ShellChild": {}}}, "fallbackModule": {"Test.ShellChild": {}}}})");
  splitter.Init();
  auto children = scene->Root().All<Child>();
  ASSERT_EQ(children.size(), 2u);
  Preferences::Get().Set("test_version", 1);
  auto run = splitter.AsyncRun();
  EXPECT_TRUE(children[0]->IsActive() != children[1]->IsActive());
  // The key changes during the run. Fail must reach the child chosen for 1, not the fallback that
  // a fresh look at the key would give.
  Preferences::Get().Set("test_version", 2);
  splitter.Fail();
  for (int i = 0; i < 2; ++i) Engine::FrameLoop::Get().RunFrame();
  EXPECT_FALSE(children[0]->IsActive() || children[1]->IsActive());
  // The result can be taken without awaiting because the two frames have let the run finish.
  EXPECT_EQ(run.await_resume(), LoopResult::Failed);
}

TEST(Collections, HaveTheirOddRules) {
  // The first five rows give the smallest free number from 0. Seven equal entries give 6, although
  // 0 is free.
  for (auto& [ids, free] : std::vector<std::pair<std::vector<int>, int>>{
           {{}, 0}, {{0, 1, 2}, 3}, {{0, 2}, 1}, {{1}, 0}, {{3}, 0}, {{5, 5, 5, 5, 5, 5, 5}, 6}})
    EXPECT_EQ(FindNewId(ids), free);
  // The highest number behind the prefix counts, plus one: 3 gives "Level4". "Levelx" has no
  // number and "Other9" another prefix, so both are passed over.
  EXPECT_EQ(FindDefaultName(std::vector<std::string>{"Level1", "Level3", "Levelx", "Other9"}, "Level"),
            "Level4");
  EXPECT_EQ(FindDefaultName({}, "Level"), "Level0");

  EXPECT_EQ(FindDefaultName(std::vector<std::string>{"Level 4"}, "Level", " "), "Level 5");
  EXPECT_EQ(FindMinId(std::vector{4, -1, 7}), -1);
  EXPECT_EQ(FindMinId(std::vector{4, 3}), 3);
  // An empty list gives -1 as well, which can't be told from a real id of -1.
  EXPECT_EQ(FindMinId(std::vector<int>{}), -1);

  std::vector list{1, 2, 3, 4};
  // Results follow the order of the ids asked for, with null for the missing 9. They point into
  // the list, so they are compared before it is resized.
  EXPECT_EQ(FindByIds(list, std::vector{3, 9, 1}), (std::vector<int*>{&list[2], nullptr, &list[0]}));
  // Shrinking drops elements from the front, while growing adds zeros at the back.
  ResizeFromTop(list, 2);
  EXPECT_THAT(list, testing::ElementsAre(3, 4));
  ResizeFromTop(list, 3);
  EXPECT_THAT(list, testing::ElementsAre(3, 4, 0));

  // The 5 lands behind index 0, not at it. An index past the end adds a default element instead of
  // the 6, so {3, 4, 0} becomes {3, 5, 4, 0, 0}.
  AddAt(list, 5, 0);
  AddAt(list, 6, 9);
  EXPECT_THAT(list, testing::ElementsAre(3, 5, 4, 0, 0));
  // These are values, not indices, and both zeros go.
  RemoveList(list, {0, 3});
  EXPECT_THAT(list, testing::ElementsAre(5, 4));

  int a = 1, b = 2;
  std::vector<int*> places{&a, nullptr};
  // The null slot is filled first. With no slot left, the list grows by the given 2, and the rest
  // stays null.
  AddOrPopulate(places, &b);
  AddOrPopulate(places, &a, 2);
  EXPECT_THAT(places, testing::ElementsAre(&a, &b, &a, nullptr));

  // The second list is excluded, unless that would leave nothing to choose from: then 5 comes back
  // after all. An empty source gives a default value.
  EXPECT_EQ(ReturnRandom<int>({5, 6}, {5}), 6);
  EXPECT_EQ(ReturnRandom<int>({5}, {5}), 5);
  EXPECT_EQ(ReturnRandom<int>({}), 0);
  // The choice is random, so it is repeated to show that zero weights aren't picked.
  for (int i = 0; i < 50; ++i) EXPECT_EQ(PickWeighted(std::vector{0.f, 1.f, 0.f}), 1);
  EXPECT_EQ(PickWeighted(std::vector{0.f, 0.f}), 0);
  EXPECT_EQ(PickWeighted(std::vector<float>{}), -1);
}

}  // namespace Vadirivu::Sprocklet::Game::ShellTest
