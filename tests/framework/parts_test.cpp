/*
 * Checks how processors are started, reset, ended and awaited, with small processors that write
 * down their calls. Notes and a board are cloned from JSON under their registered names and run
 * through bridges and pools; further tests cover the list of living features, a door that is shown
 * and hidden, restartable async methods and break points. FrameLoop and PreLoadQueue are reached
 * through Get, so time passes when a test runs a frame, and a changed setting has to be put back.
 */
#include "framework/module.h"

using Engine::FrameLoop;

namespace Vadirivu::PartsTest {

/// Writes its calls into the log of its holder.
namespace Note {
struct InData {
  // Held by reference: the tests declare the string before the scene, so that it outlives the
  // processors writing to it.
  std::string& log;
};
class IProcessor : public IModuleProcessor<InData> {};
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { Data().log += "+" + name; }
  void OnReset() override { Data().log += "~" + name; }
  void OnDispose() override { Data().log += "-" + name; }
  std::string name;
  FIELDS(name)
};
static const NamedComponent<Processor> note("Test.Note");
}  // namespace Note

struct Board final : Engine::Component {
  BridgeContainer<Note::IProcessor> notes;
  FIELDS(notes)
};
static const NamedComponent<Board> board("Test.Board");

TEST(Bridges, StartInTheirOrderAndEndInTheOpposite) {
  std::string log;
  Engine::Scene scene;
  auto& data = Engine::ParseData(R"({"components": {"Test.Board": {"notes": [
    {"Test.Note": {"name": "a"}}, {"Test.Note": {"name": "b"}}]}}})",
                                 "board");
  auto& board = Template<Board>(data).Clone(scene.Root());
  board.notes.InitBridges({log});
  board.notes.DisposeBridges();
  EXPECT_EQ(log, "+a+b-b-a");
}

TEST(Pools, ResetWhatGoesOutAgain) {
  std::string log;
  Engine::Scene scene;
  auto& data = Engine::ParseData(R"({"components": {"Test.Note": {"name": "n"}}})", "note");
  ProcessorBehaviourPool<Note::IProcessor> pool(Template<Note::IProcessor>(data), scene.Root(), {log});
  auto &first = pool.Pop(), &second = pool.Pop();
  EXPECT_EQ(scene.Root().Children().size(), 2u);
  // Push neither resets nor disposes; the reset waits for the next Pop, which hands out the last
  // one pushed first.
  pool.Push(first);
  pool.Push(second);
  EXPECT_EQ(log, "+n+n");
  EXPECT_EQ(&pool.Pop(), &second);
  EXPECT_EQ(&pool.Pop(), &first);
  EXPECT_EQ(log, "+n+n~n~n");
}

TEST(Pools, AreFilledAheadWithinTheTimeOfAFrame) {
  std::string log;
  Engine::Scene scene;
  auto& objects = scene.Root().Children();
  auto& queue = PreLoadQueue::Get();
  float usual = std::exchange(queue.maxMilliseconds, 0);  // one in each frame
  auto& data = Engine::ParseData(R"({"components": {"Test.Note": {"name": "n"}}})", "note");
  // Optional, so that the pool can be destroyed below while the queue still holds a request of it.
  std::optional<ProcessorBehaviourPool<Note::IProcessor>> pool;
  pool.emplace(Template<Note::IProcessor>(data), scene.Root(), Note::InData{log});
  pool->PreLoad(3);
  auto loaded = queue.AsyncPreLoad({});
  EXPECT_EQ(objects.size(), 0u);
  FrameLoop::Get().RunFrame();
  EXPECT_EQ(objects.size(), 1u);
  EXPECT_EQ(log, "") << "they are started when they are used";
  // The first Pop takes the one made ahead, the second has to create its own. That one counts
  // towards the three ordered, so one is left to make and the total ends at 3, not 4.
  pool->Pop(), pool->Pop();
  EXPECT_EQ(objects.size(), 2u) << "one of them came before its turn";
  EXPECT_EQ(log, "+n+n");
  for (int i = 0; i < 3; ++i) FrameLoop::Get().RunFrame();
  EXPECT_EQ(objects.size(), 3u);
  EXPECT_TRUE(loaded.IsDone());

  queue.maxMilliseconds = 1000;
  pool->PreLoad(20);
  FrameLoop::Get().RunFrame();
  EXPECT_EQ(objects.size(), 23u);
  pool->PreLoad(1);
  // The request outlives its pool and must be dropped: the count stays at 3 + 20 = 23.
  pool.reset();
  FrameLoop::Get().RunFrame();
  EXPECT_EQ(objects.size(), 23u);
  queue.maxMilliseconds = usual;
}

namespace Family {
struct InData {
  std::vector<IModuleProcessor<>*> children;
};
class Parent final : public ModuleProcessorBase<IModuleProcessor<InData>> {
  // Starting the children from here is what makes the list name this parent as their starter.
  void OnInit() override { InitModules(Data().children); }
};
class Child final : public ModuleProcessorBase<IModuleProcessor<>> {};
}  // namespace Family

TEST(LivingFeatures, AreListedBelowThoseThatStartedThem) {
  Engine::Scene scene;
  auto& parent = scene.Root().Add<Family::Parent>();
  // One child sits on an object of its own, the other on the root beside the parent; nesting in
  // the list follows who started whom, not where the objects hang.
  auto &first = scene.Root().AddChild("First").Add<Family::Child>(),
       &second = scene.Root().Add<Family::Child>();
  parent.Init({{&first, &second}});
  FrameLoop::Get().RunFrame(2);
  auto names = [](FeatureOrder order, const Engine::Component* below) {
    std::string names;
    for (auto& feature : LivingFeatures(order, below)) names += feature.Describe() + "\n";
    return names;
  };
  const std::string child = "PartsTest::Family::Child, 2.0 s, by PartsTest::Family::Parent: ";
  EXPECT_EQ(names(FeatureOrder::FromRoot, &parent), "PartsTest::Family::Parent, 2.0 s, by nobody: Scene\n  " +
                                                        child + "Scene/First\n  " + child + "Scene\n");
  EXPECT_EQ(LivingFeatures<Engine::Component>(FeatureOrder::FromLeaves, &parent),
            (std::vector<Engine::Component*>{&first, &second, &parent}));
  // Ending the parent leaves its second child alive; it moves to the top level, without
  // indentation, and still names its starter.
  parent.Dispose();
  first.Dispose();
  EXPECT_EQ(names(FeatureOrder::FromRoot, nullptr), child + "Scene\n");
  EXPECT_EQ(LivingFeatures<Family::Parent>().size(), 0u);
}

/// A door that opens so far, in two frames.
class Door final : public ShowHideAnimatorProcessorBase<IShowHideAnimatorProcessor<NoneData, int>, int> {
 public:
  std::string said;
  CancellationToken shown;
  bool IsPlaying() const override { return FrameLoop::Get().Frame() < _end; }

 private:
  // The token is fetched anew for this show; hiding cancels it.
  void OnShow(int width) override { Move(fmt::format("open{} ", width)), shown = ShowHideToken(); }
  void OnShowImmediately(int width) override { said += fmt::format("opened{} ", width); }
  void OnHide() override { Move("close "); }
  void OnHideImmediately() override { said += "closed "; }
  void Move(const std::string& what) {
    said += what;
    _end = FrameLoop::Get().Frame() + 2;
  }
  std::int64_t _end = 0;
};

TEST(Animators, ShowAndHideOnceAndAreAwaited) {
  Engine::Scene scene;
  auto& door = scene.Root().Add<Door>();
  door.Showing.Subscribe({}, [&] { door.said += "! "; });
  door.Init();
  door.HideImmediately();
  auto shown = AsyncShow(door, 3, {});
  // The door already counts as shown while it still opens, so this call does nothing and the width
  // 4 never appears in the log.
  door.ShowImmediately(4);
  EXPECT_FALSE(shown.IsDone());
  for (int i = 0; i < 3; ++i) FrameLoop::Get().RunFrame();
  EXPECT_TRUE(shown.IsDone());
  EXPECT_FALSE(door.shown.IsCancelled());
  AsyncHide(door, {}).Forget();
  EXPECT_TRUE(door.shown.IsCancelled());
  EXPECT_EQ(door.said, "closed open3 ! close ");
  for (int i = 0; i < 3; ++i) FrameLoop::Get().RunFrame();
}

TEST(ActivatableAsyncMethod, RunsAnewEachTimeItIsSwitchedOn) {
  std::vector<CancellationToken> runs;
  ActivatableAsyncMethod method([&](CancellationToken token) -> Task<> {
    runs.push_back(token);
    co_return;
  });
  method.Activate();
  // Already on, so no second run; ReActivate then cancels the first token and starts another run,
  // which makes two.
  method.Activate();
  method.ReActivate();
  ASSERT_EQ(runs.size(), 2u);
  EXPECT_TRUE(runs[0].IsCancelled());
  EXPECT_FALSE(runs[1].IsCancelled());
}

TEST(Breaks, HoldATaskBeforeItsStartAndAfterItsEnd) {
  auto set = std::make_shared<AsyncBreakSet>();
  auto point = set->Create(0);
  point->Pause();
  bool isStarted = false;
  auto task = AsyncTokenEXT({}, set).WaitTask([&]() -> Task<int> {
    isStarted = true;
    // Paused from inside, the point now holds back the end: the 7 is returned, but the task isn't
    // done until the set is disposed.
    point->Pause();
    co_return 7;
  });
  FrameLoop::Get().RunFrame();
  EXPECT_FALSE(isStarted);
  point->Resume();
  FrameLoop::Get().RunFrame();
  EXPECT_TRUE(isStarted);
  EXPECT_FALSE(task.IsDone());
  set->Dispose();
  FrameLoop::Get().RunFrame();
  EXPECT_EQ(task.await_resume(), 7);
}

}  // namespace Vadirivu::PartsTest
