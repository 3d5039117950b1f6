/*
 * Exercises the registry, the life cycle of features, asynchronous loops and loaders by running
 * frames by hand. Small processors record their callbacks in a string, so the tests can compare
 * what happened and in which order. Runs are started and forgotten, and their outcome is noted in
 * a string of the test. GameTest resets the shared data first and at the end expects an idle frame
 * loop, so a test has to run enough frames for what it has started, even for waits that ignore
 * cancellation.
 */
#include "framework/module.h"

using Engine::FrameLoop;

namespace Vadirivu::Test {

// Base of the fixtures here. Its destructor takes the scene down before it runs frames, so that
// everything tied to the scene can wind up; a task that still waits after three frames fails the
// test.
struct GameTest : testing::Test {
  GameTest() { SharedData::Reset(); }
  ~GameTest() override {
    scene.reset();
    RunFrames(3);
    EXPECT_TRUE(FrameLoop::Get().IsIdle());
  }
  static void RunFrames(int count) {
    for (; count > 0; --count) FrameLoop::Get().RunFrame();
  }
  // Optional so that the destructor can end the scene before the frames that follow.
  std::optional<Engine::Scene> scene{std::in_place};
};

namespace Bell {
// The default bodies are what a caller gets when nothing is registered, so an ID of -1 tells that
// nobody was found.
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int GetID() const { return -1; }
  virtual void Ring() {}
  ReactiveProperty<int> rings;
};
// Notes each callback in `said` and opens some protected members of its base to the tests.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return 7; }
  void Ring() override { rings.Set(rings + 1); }
  // Active by default, so Init goes straight on to OnActivate, and a Reset brings it back to
  // active.
  bool GetBaseActiveState() const override { return true; }
  void OnInit() override { said += "init "; }
  void OnActivate() override { said += "on "; }
  void OnDeactivate() override { said += "off "; }
  void OnTick(float) override { said += "tick "; }
  void OnReset() override { ResetActiveState(); }
  using ModuleProcessorBase::RunTick, ModuleProcessorBase::StopTick, ModuleProcessorBase::TokenUntilReset;
  std::string said;
};
}  // namespace Bell

struct Registry : GameTest {};

TEST_F(Registry, FindsFeaturesByTheirInterfaceThroughItsScopes) {
  auto& bell = scene->Root().Add<Bell::Processor>();
  std::vector<std::string> errors;
  Engine::LogListener listener([&](auto, auto& line) { errors.push_back(line); });
  {
    ProcessorDI scope(SharedData::DI());
    scope.Register<Bell::IProcessor>(bell);
    EXPECT_EQ(scope.TryResolve<Bell::IProcessor>().GetID(), 7);
    // Has nothing of its own and finds the bell through the scope around it.
    ProcessorDI inner(scope);
    inner.TryResolve<Bell::IProcessor>().Ring();
    EXPECT_TRUE(errors.empty());
    // Entries are kept under the type they were registered with, not under the class of the
    // object.
    EXPECT_FALSE(inner.Has<Bell::Processor>());
  }
  EXPECT_EQ(SharedData::DI().Resolve<Bell::IProcessor>().GetID(), -1);
  EXPECT_TRUE(errors.empty());
  EXPECT_EQ(&SharedData::DI().TryResolve<Bell::IProcessor>(), &None<Bell::IProcessor>());
  EXPECT_EQ(errors, std::vector<std::string>{"DI doesn't contains Vadirivu::Test::Bell::IProcessor"});

  SharedData::DI().Register<Bell::IProcessor>(bell);
  // Destroying the object takes it out of the registry at once, before any frame.
  bell.Object().Destroy();
  EXPECT_FALSE(SharedData::DI().Has<Bell::IProcessor>());
}

struct Features : GameTest {};

TEST_F(Features, StartOnceTickAndEndWithAllThatTheyStarted) {
  auto& bell = scene->Root().Add<Bell::Processor>();
  int signals = 0;
  bell.Activated.Subscribe({}, [&] { ++signals; });
  bell.Init();
  // A second Init does nothing, and so does activating what is active.
  bell.Init();
  EXPECT_EQ(bell.said, "init on ");
  bell.Activate();
  // The activation that belongs to Init doesn't raise the signal, though the subscription was
  // there before.
  EXPECT_EQ(signals, 0);

  bell.RunTick();
  // RunTick doesn't tick by itself; the first tick comes with the next frame.
  EXPECT_EQ(bell.said, "init on ");
  RunFrames(2);
  bell.StopTick();
  RunFrames(2);
  EXPECT_EQ(bell.said, "init on tick tick ");

  // Two lifetimes: the first token ends with Deactivate, the second lasts until Reset.
  auto active = bell.ActivatableToken(), used = bell.TokenUntilReset();
  bell.Deactivate();
  EXPECT_TRUE(active.IsCancelled());
  bell.Reset();
  EXPECT_TRUE(used.IsCancelled());
  // Comes from Reset, which leads back to the active base state. Deactivate doesn't raise it.
  EXPECT_EQ(signals, 1);

  // Left running on purpose: Dispose has to stop it, or "tick" would turn up in the last check.
  bell.RunTick(Phase::LateUpdate);
  bell.said.clear();
  std::vector<std::string> errors;
  Engine::LogListener listener([&](auto, auto& line) { errors.push_back(line); });
  Ref<Bell::IProcessor> ref = bell;
  bell.Dispose();
  EXPECT_EQ(ref->GetID(), -1);
  EXPECT_TRUE(errors.empty());
  // Unlike a second Init, a second Dispose is reported.
  bell.Dispose();
  EXPECT_EQ(errors.size(), 1u);
  RunFrames(2);
  EXPECT_EQ(bell.said, "off ");
}

namespace Flow {
class IProcessor : public IAsyncLoopProcessor<> {};
// A loop whose body each test supplies. It records the order of the hooks around the body and
// keeps the token it was given, so that tests can look at it after the run.
class Processor final : public AsyncLoopProcessorBase<IProcessor> {
 public:
  // Must be set before a run, as calling an empty function throws. Tests replace it while an older
  // body still waits, so the lambdas here capture nothing: a coroutine would lose the captures
  // along with its lambda.
  std::function<Task<LoopResult>(AsyncTokenEXT)> body;
  std::string said;
  CancellationToken outer;
  using AsyncLoopProcessorBase::InternalToken;

 private:
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    outer = t;
    said += "before ";
    co_return;
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override { return body(t); }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    said += result == LoopResult::Success ? "after:ok " : "after:failed ";
    co_return;
  }
  void OnFail() override { said += "fail "; }
};
}  // namespace Flow

// Succeeds after so many frames, or at once for 0; cancelling the token cuts it short.
static Task<LoopResult> WaitFrames(int count, AsyncTokenEXT t) {
  for (; count > 0; --count) co_await NextFrame(t);
  co_return LoopResult::Success;
}
// Stands for a body that can't be interrupted. Its Delay goes on after the run has ended, so tests
// that use it run 70 more frames to let it finish.
static Task<LoopResult> WaitForGood(AsyncTokenEXT) {  // deaf to its token
  co_await Delay(1);
  co_return LoopResult::Success;
}
static Task<LoopResult> Throw(AsyncTokenEXT t) {
  co_await NextFrame(t);
  throw std::runtime_error("broken");
}
/// How a run has ended, once it has.
static Task<> Note(Task<LoopResult> run, std::string& end) {
  // Cancelled is caught first, to tell a run that was cut short from one that broke. The string
  // stays untouched while the run goes on and has to outlive it, as it is held by reference.
  try {
    end = co_await run == LoopResult::Success ? "success" : "failed";
  } catch (const Engine::Cancelled&) {
    end = "cancelled";
  } catch (const std::exception& error) {
    end = error.what();
  }
}

struct Loops : GameTest {
  Loops() {
    loop.Init();
    loop.Started.Subscribe({}, [this] { loop.said += "started "; });
    loop.Ended.Subscribe({}, [this](auto) { loop.said += "ended "; });
  }
  // Doesn't wait: the run goes on by itself with the frames, and `end` tells how it came out.
  void Run(std::string& end) { Note(loop.AsyncRun(), end).Forget(); }
  Flow::Processor& loop = scene->Root().Add<Flow::Processor>();
};

TEST_F(Loops, RunAreFailedFromOutsideAndRunAgain) {
  loop.body = [](auto t) { return WaitFrames(2, t); };
  std::string first, second, third;
  Run(first);
  EXPECT_TRUE(loop.IsActive());
  RunFrames(2);
  EXPECT_EQ(first, "success");
  EXPECT_EQ(loop.said, "before started ended after:ok ");
  EXPECT_FALSE(loop.IsActive());
  // The inner token ends with the run even when it succeeds, while the one handed to OnBeforeLoop
  // stays valid.
  EXPECT_TRUE(loop.InternalToken().IsCancelled());
  EXPECT_FALSE(loop.outer.IsCancelled());

  loop.said.clear();
  loop.body = WaitForGood;
  Run(second);
  loop.Fail();
  // The loop fails once: neither this call nor AsyncFail adds a second "fail" to the record.
  loop.Fail();
  AsyncFail(loop, {}).Forget();
  RunFrames(1);
  // The body is still in its Delay, so the failure doesn't wait for it.
  EXPECT_EQ(second, "failed");
  EXPECT_EQ(loop.said, "before started fail ended after:failed ");

  // Never waits, so the whole run is over inside Run, without a frame.
  loop.body = [](auto) -> Task<LoopResult> { co_return LoopResult::Success; };
  Run(third);
  EXPECT_EQ(third, "success");
  // Lets the Delay of the second body run out before the idle check.
  RunFrames(70);
}

TEST_F(Loops, EndWhateverTheirBodyDoes) {
  std::string end;
  loop.body = Throw;
  Run(end);
  RunFrames(1);
  EXPECT_EQ(end, "broken");
  EXPECT_FALSE(loop.IsActive());
  EXPECT_TRUE(loop.InternalToken().IsCancelled());
  // Nothing runs at this point; failing such a loop must leave nothing behind for the idle check
  // to find.
  AsyncFail(loop, {}).Forget();
  RunFrames(2);

  loop.body = [](auto t) { return WaitFrames(100, t); };
  Run(end);
  loop.Cancel();
  RunFrames(1);
  EXPECT_EQ(end, "cancelled");
  EXPECT_FALSE(loop.IsActive());
  // Cancel reaches the token of the hooks too, unlike an ordinary end.
  EXPECT_TRUE(loop.outer.IsCancelled());

  loop.body = WaitForGood;
  Run(end);
  // The run ends as cancelled with its object, though its body doesn't listen.
  loop.Object().Destroy();
  RunFrames(1);
  EXPECT_EQ(end, "cancelled");
  RunFrames(70);
}

TEST_F(Loops, OneThatIsReplacedDoesNotDisturbTheNext) {
  std::string first, second;
  loop.body = WaitForGood;
  Run(first);
  loop.body = [](auto t) { return WaitFrames(5, t); };
  // Starts while the first run is still on, which cancels the first.
  Run(second);
  RunFrames(2);
  EXPECT_EQ(first, "cancelled");
  // The end of the first run mustn't switch off the loop or cancel the token that now belongs to
  // the second.
  EXPECT_TRUE(loop.IsActive());
  EXPECT_FALSE(loop.InternalToken().IsCancelled());
  // With the two frames above these make the five that the second body waits for.
  RunFrames(3);
  EXPECT_EQ(second, "success");
  EXPECT_FALSE(loop.IsActive());
  RunFrames(70);
}

TEST_F(Loops, PauseWhereTheyChooseTo) {
  // The lower number goes ahead. A break is on top as long as no paused one stands before it, so
  // late loses its place when early pauses.
  auto late = loop.GetBreakSet()->Create(5), early = loop.GetBreakSet()->Create(1);
  loop.body = [](AsyncTokenEXT t) -> Task<LoopResult> {
    co_await t.WaitBreak();
    co_return LoopResult::Success;
  };
  std::string end;
  late->Pause();
  EXPECT_TRUE(loop.GetBreakSet()->IsOnTop(*early) && loop.GetBreakSet()->IsOnTop(*late));
  early->Pause();
  EXPECT_FALSE(loop.GetBreakSet()->IsOnTop(*late));
  Run(end);
  // Dropping a break takes its pause away without a Resume. The other one still holds the loop.
  early.reset();
  RunFrames(3);
  EXPECT_TRUE(end.empty() && loop.IsPaused());
  late->Resume();
  RunFrames(1);
  EXPECT_EQ(end, "success");
}

/// Its fields come after those of its base.
class Steps : public Loop {
 protected:
  int frames = 0;
  FIELDS(frames)
};
// Its Run returns no result: reaching the end is a success unless Fail was called on the way.
// FIELDS_OF adds its own field to those of Steps, so data can set both.
class Walk final : public Steps {
  Task<> Run(AsyncTokenEXT t) override {
    for (; frames > 0; --frames) co_await NextFrame(t);
    if (stumbles) Fail();
  }
  bool stumbles = false;
  FIELDS_OF(Steps, stumbles)
};
// Makes the class known under this name, by which the data below asks for it.
static const NamedComponent<Walk> walk("Test.Walk");

TEST_F(Loops, SucceedWhenTheyReturnUnlessTheyHaveFailed) {
  for (bool stumbles : {false, true}) {
    // The doubled braces are plain ones to fmt; the bool is written as true or false, as JSON
    // wants it.
    auto text =
        fmt::format(R"({{"components": {{"Test.Walk": {{"frames": 2, "stumbles": {}}}}}}})", stumbles);
    auto& walk = Template<IAsyncLoop>(Engine::ParseData(text, "walk")).Clone(scene->Root());
    std::string end;
    Note(walk.AsyncRun(), end).Forget();
    RunFrames(1);
    // Two frames were asked for, so after the first the run is still open.
    EXPECT_EQ(end, "");
    RunFrames(1);
    EXPECT_EQ(end, stumbles ? "failed" : "success");
  }
}

namespace Content {
class IProcessor : public ILoaderProcessor<NoneData, int> {};
// Keeps its content in `there`, so that tests see what an interrupted or failed load leaves
// behind.
class Processor final : public LoaderProcessorBase<IProcessor> {
 public:
  std::set<int> there;
  bool fails = false;

 private:
  void OnLoadImmediately(int id) override {
    // Filled before the throw, so a failed load has something to clean up.
    there = {id};
    if (fails) throw std::runtime_error("no such level");
  }
  Task<> OnAsyncLoad(int id, AsyncTokenEXT t) override {
    there.insert(id);
    co_await NextFrame(t);
    if (fails) throw std::runtime_error("no such level");
    // Hears no cancellation: a load that was cut short here still wakes up once, and the loader
    // has to ignore it.
    co_await NextFrame();  // deaf
    there.insert(id + 1);
  }
  void OnUnloadImmediately() override { there.clear(); }
  Task<> OnAsyncUnload(AsyncTokenEXT t) override {
    co_await NextFrame(t);
    there.clear();
  }
};
}  // namespace Content

TEST_F(Loops, LoadersAreInterruptedInTheMiddle) {
  auto& loader = scene->Root().Add<Content::Processor>();
  loader.Init();
  std::string said;
  loader.Loaded.Subscribe({}, [&](int id) { said += "loaded" + std::to_string(id) + " "; });
  loader.Unloaded.Subscribe({}, [&] { said += "unloaded "; });

  // The last wait of the first load doesn't hear that it was cut short: it must not count any more.
  loader.AsyncLoad(10, {}).Forget();
  // Takes the place of the first load, which is why 10 is never reported as loaded.
  loader.AsyncLoad(11, {}).Forget();
  RunFrames(1);
  EXPECT_EQ(loader.LoadState(), LoadState::Loading);
  loader.UnloadImmediately();
  loader.AsyncLoad(20, {}).Forget();
  RunFrames(1);
  // The deaf wait of an older load ends in this frame and mustn't pass for the end of the new one,
  // which needs a second frame.
  EXPECT_EQ(loader.LoadState(), LoadState::Loading);
  RunFrames(1);
  EXPECT_EQ(said, "unloaded loaded20 ");
  EXPECT_EQ(loader.LoadedPreset(), std::tuple(20));

  said.clear();
  loader.AsyncUnload({}).Forget();
  // Overtakes the unload that has just begun. "Unloaded" is heard once, and the rest of the older
  // unload mustn't clear what is loaded next.
  loader.UnloadImmediately();
  loader.LoadImmediately(30);
  RunFrames(2);
  EXPECT_EQ(said, "unloaded loaded30 ");
  EXPECT_EQ(loader.LoadState(), LoadState::Loaded);
  EXPECT_EQ(loader.there, std::set{30});

  // A load that fails can be tried again.
  loader.UnloadImmediately();
  loader.fails = true;
  // Kept instead of forgotten, so that await_resume can hand over the exception below.
  auto failing = loader.AsyncLoad(40, {});
  RunFrames(1);
  EXPECT_THROW(failing.await_resume(), std::runtime_error);
  EXPECT_EQ(loader.LoadState(), LoadState::Unloaded);
  // 40 was already in the set when the load broke, so the loader has cleared it.
  EXPECT_TRUE(loader.there.empty());

  EXPECT_THROW(loader.LoadImmediately(40), std::runtime_error);
  EXPECT_EQ(loader.LoadState(), LoadState::Unloaded);
  EXPECT_TRUE(loader.there.empty());

  // An unload that is cancelled takes everything away at once.
  loader.fails = false;
  loader.LoadImmediately(45);
  CancellationSource patience;
  loader.AsyncUnload(patience.Token()).Forget();
  // Impatience doesn't bring the content back: the unload is finished rather than undone.
  patience.Cancel();
  RunFrames(1);
  EXPECT_EQ(loader.LoadState(), LoadState::Unloaded);
  EXPECT_TRUE(loader.there.empty());

  said.clear();
  AsyncLoadInLoop(loader, 50, {}).Forget();
  // In the first loop it loads at once, with no frame run.
  EXPECT_EQ(said, "loaded50 ");
  AsyncUnloadInLoop(loader, {}).Forget();
  SharedData::IsFirstLoop = false;
  AsyncLoadInLoop(loader, 60, {}).Forget();
  // In later loops it loads over frames, two of them here.
  EXPECT_EQ(loader.LoadState(), LoadState::Loading);
  RunFrames(2);
  EXPECT_EQ(loader.LoadedPreset(), std::tuple(60));
}

}  // namespace Vadirivu::Test
