/*
 * Checks the sequence that plays loops one after another or side by side, and the main loop that
 * picks sequences by their presets. Loops made of a few frames write "+name" when they begin and
 * "-name" when they get through, so the order of events is one text to compare. The fixture finds
 * loops for a sequence by id and keeps saves in memory. Its destructor demands that no task is
 * left running, so each test also checks the cleaning up.
 */
#include "shell/main_loop.h"

#include "services/progress/info.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/info.h"

namespace Vadirivu::Sprocklet::Game::Test {

using Engine::FrameLoop;

// Shared by the loops and the progress; a new fixture empties it.
std::string said;

class MemorySaver final : public ModuleProcessorBase<Shared::Saver::IProcessor> {
  std::optional<ToolKit::SavedValue> Read(const std::string& name) const override {
    auto found = _values.find(name);
    return found == _values.end() ? std::nullopt : std::optional(found->second);
  }
  void Write(const std::string& name, const ToolKit::SavedValue& value) override { _values[name] = value; }
  void Delete(const std::string& name) override { _values.erase(name); }
  std::map<std::string, ToolKit::SavedValue> _values;
};

/// Takes some frames, and ends as it is told.
class TestLoop final : public AsyncLoopProcessorBase<AsyncLoop::IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    said += "+" + ID::NameOf(GetID()) + " ";
    // A deaf loop waits with an empty token, so cancelling doesn't reach it. Any other is cut off
    // at this wait and never writes its "-". With 0 frames the loop ends without waiting at all.
    for (int i = 0; i < frames; ++i) co_await NextFrame(isDeaf ? AsyncTokenEXT() : t);
    said += "-" + ID::NameOf(GetID()) + " ";
    if (end == "throw") throw std::runtime_error("broken");
    co_return end == "fail" ? LoopResult::Failed : LoopResult::Success;
  }
  /// Nothing can hurry it.
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    // A deaf loop takes its frames a second time here: "A55,deaf" needs 110 in all.
    if (isDeaf)
      for (int i = 0; i < frames; ++i) co_await NextFrame();
  }
  void OnFail() override {
    if (end == "throw") throw std::runtime_error("it can't even fail");
  }
  int frames = 0;
  bool isDeaf = false;
  std::string end;
  FIELDS(frames, isDeaf, end)
};
static const NamedComponent<TestLoop> testLoop("Test.Loop");

struct Loops : testing::Test, ILoopDistributor {
  Loops() {
    said.clear();
    SharedData::Reset();
    saver.Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
  }
  ~Loops() override {
    // The scene goes first, and then there are frames enough for what is still waiting to end.
    // Something that hangs for good fails the check for idleness.
    scene.reset();
    RunFrames(200);
    EXPECT_TRUE(FrameLoop::Get().IsIdle());
  }
  IAsyncLoop& GetLoop(int id) override {
    // Sequences may still ask while the scene is being taken down.
    if (!scene) return None<IAsyncLoop>();
    for (auto* loop : scene->Root().All<IAsyncLoop>())
      if (loop->GetID() == id) return *loop;
    return None<IAsyncLoop>();
  }
  static void RunFrames(int count) {
    for (; count > 0; --count) FrameLoop::Get().RunFrame();
  }

  std::optional<Engine::Scene> scene{std::in_place};
  // Lives in the scene, so it must be declared after it and not be used once the scene is reset.
  Shared::Saver::IProcessor& saver = scene->Root().Add<MemorySaver>();
};

struct Sequences : Loops {
  /// Reads "A2 B3,Parallel C0,AwaitAll,fail": loops with their frames, how they begin and end, and their
  /// flags.
  void Play(const std::string& text) {
    settings.elements.clear();
    std::istringstream words(text);
    for (std::string word; words >> word;) {
      Sequence::Element element;
      // The first letter is the id, so a text can hold at most one loop for each letter.
      element.loop = ID(word.substr(0, 1));
      auto has = [&](const char* part) { return word.find(part) != std::string::npos; };
      if (has("Parallel")) element.blend = Sequence::BlendType::Parallel;
      if (has("AwaitAll")) element.blend = Sequence::BlendType::AwaitAll;
      if (has("patient")) element.patience = 1;
      if (has("Save")) element.flags = Sequence::PriorityFlags::Save;
      if (has("Required")) element.flags = Sequence::PriorityFlags::Required;
      settings.elements.push_back(element);
      // The number is read up to the first character that isn't a digit: "B50,Parallel" gives 50.
      auto data =
          fmt::format(R"({{"components": {{"Test.Loop": {{"frames": {}, "isDeaf": {}, "end": "{}"}}}}}})",
                      std::atoi(word.c_str() + 1), has("deaf"),
                      has("throw")  ? "throw"
                      : has("fail") ? "fail"
                                    : "");
      auto& loop = Template<AsyncLoop::IProcessor>(Engine::ParseData(data, word)).Clone(scene->Root());
      loop.SetID(element.loop);
      loop.Init();
    }
    sequence = Sequence::Make(scene->Root(), {*this, settings});
    Run();
  }
  void Run() {
    result.reset();
    Note(*this).Forget();
  }
  // The result stays empty until the sequence has ended, which is how tests see that it still
  // runs.
  static Task<> Note(Sequences& self) { self.result = co_await self.sequence->AsyncRun({}); }

  Sequence::Settings settings;
  Ref<Sequence::IProcessor> sequence;
  std::optional<LoopResult> result;
};

TEST_F(Sequences, OverlapAsTheirElementsSay) {
  Play("A1 B2 C1,Parallel D0,AwaitAll");
  EXPECT_EQ(said, "+A ");
  // C begins together with B and ends a frame earlier, but D awaits all and so comes after B.
  RunFrames(5);
  EXPECT_EQ(said, "+A -A +B +C -C -B +D -D ");
  EXPECT_EQ(result, LoopResult::Success);
}

TEST_F(Sequences, OfLoopsThatNeedNoTimeTakeNone) {
  Play("A0 B0 C0");
  // No frame has run yet: the three loops passed within the call itself.
  EXPECT_EQ(result, LoopResult::Success);
}

TEST_F(Sequences, EndWithTheFirstFailureButForWhatIsRequired) {
  // It may take longer than the failing ones.
  Play("A1,fail B50,Parallel C0 D3,Required");
  RunFrames(6);
  // The failure of A cuts off B, which has no "-", and passes over C. D is required, so it plays
  // in full.
  EXPECT_EQ(said, "+A +B -A +D -D ");
  EXPECT_EQ(result, LoopResult::Failed);

  said.clear();
  Play("E0,throw F5,Parallel G0,Parallel");
  RunFrames(3);
  // E throws before its first wait, so F and G don't even begin.
  EXPECT_EQ(said, "+E -E ");
  EXPECT_EQ(result, LoopResult::Exception);
}

TEST_F(Sequences, LeaveALoopBehindThatDoesNotEnd) {
  Play("A55,deaf B100,deaf,Parallel C1,Parallel,fail");
  RunFrames(50);
  // C fails after a frame. A and B don't hear that they should end, and the sequence gives its
  // result without waiting for all their frames.
  EXPECT_EQ(result, LoopResult::Failed);
  // B is used again while A still ends: that is none of its business.
  auto last = sequence;
  // A new sequence of B alone, while the first one is kept and its A is still ending.
  sequence = Sequence::Make(scene->Root(), {*this, {{settings.elements[1]}}});
  Run();
  // B needs 100 frames and another 100 afterwards, so 80 are too few and the 220 in all are
  // enough.
  RunFrames(80);
  EXPECT_FALSE(result);
  RunFrames(140);
  EXPECT_EQ(result, LoopResult::Success);
}

TEST_F(Sequences, LosePatienceWithALoopThatHangs) {
  // Later loops may take their time.
  Play("A9999 B90,Parallel C9,patient D90");
  // A would take 9999 frames and is given up, so it has no "-". The others need 90 + 9 + 90 = 189:
  // there is no result at 185, and there is one by 205.
  RunFrames(185);
  EXPECT_FALSE(result);
  RunFrames(20);
  EXPECT_EQ(said, "+A +B -B +C -C +D -D ");
  EXPECT_EQ(result, LoopResult::Success);
}

TEST_F(Sequences, EndAllLoopsThoughOneCanNotEvenFail) {
  // Loops told to throw also throw when they are made to fail. Both A and B do so here, and the
  // result must still be the failure of C.
  Play("A50,throw B50,Parallel,throw C1,Parallel,fail");
  RunFrames(5);
  EXPECT_EQ(result, LoopResult::Failed);
}

TEST_F(Sequences, GoOnAtTheirSavedPlace) {
  auto key = SaverKeys::GetLoopSequenceIndexKey(0);
  Play("A1,Required B1 C1,Save D9,Parallel E0");
  RunFrames(2);
  // Places count from 0, so C, the loop with the Save flag, is at 2.
  EXPECT_EQ(saver.Deserialize<int>(key), 2);
  sequence->AsyncFail({}).Forget();
  RunFrames(3);
  // A sequence that has failed forgets its place, so the next run would begin at the start.
  EXPECT_FALSE(saver.Has<int>(key));
  EXPECT_EQ(result, LoopResult::Failed);

  said.clear();
  // Place 3 is D. A is played all the same because it is required, while B and C are passed over.
  saver.Serialize(3, key);
  Run();
  RunFrames(20);
  EXPECT_EQ(said, "+A -A +D -D +E -E ");
  EXPECT_EQ(result, LoopResult::Success);
}

/// Ready so many times, if nothing breaks.
class TestPreset final : public ModuleProcessorBase<Preset::IProcessor> {
  // Each step can be made to throw by its name, before it has any result.
  bool IsReady() override {
    Do("IsReady");
    return times > 0;
  }
  void Start() override { Do("Start"); }
  void Complete(LoopResult) override {
    // Counted before the break, so a preset that throws here has still used up one of its times.
    --times;
    Do("Complete");
  }
  void Do(const std::string& step) const {
    if (breaks == step) throw std::runtime_error("no " + step);
  }
  int times = 0;
  std::string breaks;
  FIELDS(times, breaks)
};
static const NamedComponent<TestPreset> testPreset("Test.Preset");

class PuzzleInfo final : public ModuleProcessorBase<VodavaVozazu::Game::Info::IProcessor> {
  // Makes a save of the progress visible, so that a test can check that there was none.
  void Save() override { said += "saved "; }
};

struct MainLoops : Loops {
  /// Each preset has one loop, whose id is its name.
  MainLoop::IProcessor& Start(const std::string& presets, const std::string& loops) {
    auto data = R"({"components": {"Mode": {"presets": [)" + presets + R"(], "loops": {)" + loops + "}}}}";
    Ref<Mode::IProcessor> mode =
        Template<Mode::IProcessor>(Engine::ParseData(data, "mode")).Clone(scene->Root());
    return Run({mode});
  }
  MainLoop::IProcessor& Run(std::vector<Ref<Mode::IProcessor>> modes) {
    // Registered before the modules are initialized, so that they can resolve both.
    SharedData::DI().Register<VodavaVozazu::Game::Info::IProcessor>(progress);
    SharedData::DI().Register<Info::IProcessor>(info);
    progress.CurrentLevelNumber.Set(1);
    InitModules(modes);
    // The main loop becomes a child of the first mode's object, so destroying that object takes
    // the loop with it.
    auto& loop = Template<MainLoop::IProcessor>(
                     Engine::ParseData(R"({"components": {"Shell.MainLoop": {}}})", "main loop"))
                     .Clone(modes[0]->Object());
    loop.Init({modes});
    loop.AsyncRun().Forget();
    return loop;
  }
  VodavaVozazu::Game::Info::IProcessor& progress = scene->Root().Add<PuzzleInfo>();
  Info::IProcessor& info = scene->Root().Add<Info::IProcessor>();
};

// Without "times" this preset is never ready, yet it plays: it stands last, and the last one is
// taken when no other is ready.
const std::string levelPreset =
    R"({"preset": {"Test.Preset": {}}, "sequence": {"elements": [{"loop": "Play"}]}})";

TEST_F(MainLoops, TakesTheFirstPresetThatIsReady) {
  Start(R"({"preset": {"Test.Preset": {"times": 1}}, "sequence": {"elements": [{"loop": "Splash"}]}},)" +
            levelPreset,
        R"("Splash": {"Test.Loop": {"frames": 1}}, "Play": {"Test.Loop": {"frames": 2}})");
  EXPECT_TRUE(SharedData::IsFirstLoop);
  RunFrames(1);
  EXPECT_FALSE(SharedData::IsFirstLoop);
  // Splash took the one frame and Play takes two at a time, so 1 + 4 frames end two levels and
  // begin a third, with no frame lost in between.
  RunFrames(4);
  EXPECT_EQ(said, "+Splash -Splash +Play -Play +Play -Play +Play ");
}

/// The data of two folders. Neither knows the other, and the shell knows none.
TEST_F(MainLoops, AModeJoinsByItsDataAlone) {
  // The outer mode is listed first, but its order of 1000 puts its preset behind the one of Zip.
  // That one is ready twice, and then only the outer preset is left.
  auto& modes = Template<>(Engine::ParseData(R"({ "components": { "Mode": {
      "loops": { "Play": { "Test.Loop": { "frames": 1 } } },
      "presets": [{ "preset": { "Test.Preset": {} }, "sequence": { "elements": [{ "loop": "Play" }] }, "order": 1000 }] } },
    "children": [{ "name": "Zip", "components": { "Mode": {
      "loops": { "Zip": { "Test.Loop": { "frames": 1 } }, "Play": { "Test.Loop": {} } },
      "presets": [{ "preset": { "Test.Preset": { "times": 2 } }, "sequence": { "elements": [{ "loop": "Zip" }, { "loop": "Play" }] } }] } } }] })",
                                             "modes"))
                    .Clone(scene->Root());
  std::string errors;
  Engine::LogListener listener([&](auto, auto& line) { errors += line; });
  std::vector<Ref<Mode::IProcessor>> all;
  for (auto* mode : modes.All<Mode::IProcessor>()) all.push_back(*mode);
  Run(all);
  RunFrames(9);
  EXPECT_TRUE(said.starts_with("+Zip -Zip +Play -Play +Zip -Zip +Play -Play +Play -Play ")) << said;
  EXPECT_EQ(errors, "there are two loops of the name \"Play\": only the first one plays");
}

TEST_F(MainLoops, GoesOnWhateverALoopDoes) {
  for (std::string end : {"throw", "fail", ""}) {
    said.clear();
    Start(levelPreset, fmt::format(R"("Play": {{"Test.Loop": {{"end": "{}"}}}})", end));
    RunFrames(10);
    EXPECT_GE(std::ranges::count(said, '+'), 5) << end;
    // The loop here needs no frame of its own, so unless the main loop waited between rounds, one
    // frame would never end. About one round in each of the 10 frames is right.
    EXPECT_LE(std::ranges::count(said, '+'), 12) << end;
    // A level that can't be played is passed over, one that is over at once is not.
    EXPECT_EQ(progress.CurrentLevelNumber > 1, !end.empty()) << end;
    // When none can be, the player doesn't lose his place for it.
    RunFrames(300);
    // After 310 frames of failing, the level has moved on by a few at most, and nothing was saved.
    EXPECT_LT(progress.CurrentLevelNumber, 10) << end;
    EXPECT_EQ(said.find("saved"), std::string::npos) << end;
    scene->Root().Children().back()->Destroy();
  }
}

TEST_F(MainLoops, PlaysTheLevelWhenWhatComesBeforeItIsBroken) {
  // The preset breaks in each of its three steps, and the last time only its loop does. Whichever
  // it is, the level must be playing within 20 frames, and its number must not change.
  for (auto preset : {R"("times": 9, "breaks": "IsReady")", R"("times": 9, "breaks": "Start")",
                      R"("times": 99, "breaks": "Complete")", R"("times": 9)"}) {
    said.clear();
    auto map = fmt::format(
        R"({{"preset": {{"Test.Preset": {{{}}}}}, "sequence": {{"elements": [{{"loop": "Map"}}]}}}},)",
        preset);
    Start(map + levelPreset,
          R"("Map": {"Test.Loop": {"end": "throw"}}, "Play": {"Test.Loop": {"frames": 60}})");
    RunFrames(20);
    EXPECT_TRUE(said.ends_with("+Play ")) << preset;
    EXPECT_EQ(progress.CurrentLevelNumber, 1);
    scene->Root().Children().back()->Destroy();
  }
}

TEST_F(MainLoops, AsksAgainForWhatHasFailedOnce) {
  Start(R"({"preset": {"Test.Preset": {"times": 99}}, "sequence": {"elements": [{"loop": "Map"}]}},)" +
            levelPreset,
        R"("Map": {"Test.Loop": {"end": "throw"}}, "Play": {"Test.Loop": {"frames": 2}})");
  RunFrames(30);
  // Looks for a Map, the end of a level behind it and another Map behind that: a failed sequence
  // is put off for a level, not dropped.
  auto first = said.find("+Map"), level = said.find("-Play", first);
  EXPECT_NE(said.find("+Map", level), said.npos) << said;
  EXPECT_EQ(progress.CurrentLevelNumber, 1);
}

TEST_F(MainLoops, CleansUpWhenItIsEndedFromOutside) {
  auto& loop = Start(
      R"({"preset": {"Test.Preset": {}}, "sequence": {"elements": [{"loop": "Play", "flags": "Save"}, {"loop": "Hide", "flags": "Required"}]}})",
      R"("Play": {"Test.Loop": {"frames": 99}}, "Hide": {"Test.Loop": {"frames": 1}})");
  EXPECT_TRUE(saver.Has<int>(SaverKeys::GetLoopSequenceIndexKey(0)));
  loop.Fail();
  RunFrames(5);
  // Play is cut off and has no "-", while Hide is required and gets its frame.
  EXPECT_EQ(said, "+Play +Hide -Hide ");
  EXPECT_FALSE(saver.Has<int>(SaverKeys::GetLoopSequenceIndexKey(0)));
  EXPECT_FALSE(loop.IsActive());
}

TEST_F(MainLoops, TellsOfLoopsThatThereAreNot) {
  std::string errors;
  Engine::LogListener listener([&](auto, auto& line) { errors += line; });
  Start(levelPreset, "");
  EXPECT_EQ(errors, "a sequence names the loop \"Play\", which doesn't exist");
  // A few frames more, to show that the main loop lives on with nothing to play.
  RunFrames(3);
}

}  // namespace Vadirivu::Sprocklet::Game::Test
