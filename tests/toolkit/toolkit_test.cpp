/*
 * Pins down the edge cases of the toolkit's helpers: reactive values and signals, events that ask
 * their listeners, lists and queues, geometry, text and packed numbers. The tests are independent
 * and mostly call a helper directly. Where something is awaited, the frame loop must run before
 * the result can be seen, because a raised signal doesn't resume its waiter on the spot.
 * Preferences outlive a test, so their keys are deleted again.
 */
#include "engine/core/bytes.h"
#include "engine/physics/physics.h"
#include "framework/module.h"
#include "toolkit/async_loop.h"
#include "toolkit/containers.h"
#include "toolkit/events.h"
#include "toolkit/geometry.h"
#include "toolkit/id.h"
#include "toolkit/lazy_value.h"
#include "toolkit/text.h"

namespace Vadirivu::ToolkitTest {

using testing::ElementsAre;

// Handlers run by their kind, not in the order of subscription: first those with the old value,
// then those without arguments, then those with the value alone. The nested Set(3) goes through
// all three before the outer Set(2) resumes, and the outer one then reports the current value, so
// "value2" is never said.
TEST(Reactive, TellsEverySetInItsStagesAndANestedOneFirst) {
  ReactiveProperty<int> property{1};
  std::string said;
  property.Subscribe({}, [&](int value) { said += "value" + std::to_string(value) + " "; });
  property.Subscribe({}, [&] { said += "set "; });
  property.Subscribe({}, [&](int value, int old) {
    said += std::to_string(old) + "->" + std::to_string(value) + " ";
    if (value == 2) property.Set(3);
  });
  property.Set(2);
  EXPECT_EQ(said, "1->2 2->3 set value3 set value3 ");
  said.clear();
  // Setting an equal value still tells everybody, while Setup changes both the value and the old
  // one silently.
  property.Set(3);
  EXPECT_EQ(said, "3->3 set value3 ");
  property.Setup(5);
  EXPECT_EQ(property.OldValue(), 5);
  EXPECT_EQ(said, "3->3 set value3 ");
}

TEST(Reactive, AHandlerMayDeleteTheProperty) {
  auto property = std::make_unique<ReactiveProperty<int>>(1);
  int calls = 0;
  // The property is destroyed while two calls of Set are still on the stack. Both must notice and
  // stop, so the handler without arguments never runs and the count stays at 2.
  property->Subscribe({}, [&](int value, int) {
    ++calls;
    if (value == 2) property->Set(3);
    if (value == 3) property.reset();
  });
  property->Subscribe({}, [&] { ++calls; });
  property->Set(2);
  EXPECT_EQ(calls, 2);
}

// Set leaves by an exception, and the property is destroyed only after this function has returned.
// A pointer to a local of Set that was still kept would by then refer to a dead stack frame.
static std::unique_ptr<ReactiveProperty<int>> FailOnce() {
  auto property = std::make_unique<ReactiveProperty<int>>(1);
  property->Subscribe({}, [](int) { throw std::runtime_error("broken"); });
  EXPECT_THROW(property->Set(2), std::runtime_error);
  return property;
}
/// What `Set` has kept of its stack is gone by then.
TEST(Reactive, OutlivesAHandlerThatFails) {
  FailOnce().reset();
}

TEST(Reactive, WaitsForACall) {
  Signal<int> signal;
  std::optional<int> heard;
  // The coroutine takes its references as parameters, since captures would live in the lambda
  // object and not in the coroutine's own frame.
  auto wait = [](Signal<int>& signal, std::optional<int>& heard) -> Task<> {
    heard = co_await AsyncWaitCallsUntil(signal, [](int value) { return value > 2; }, {});
  };
  wait(signal, heard).Forget();
  // The 1 fails the condition, 5 is the first to pass and 7 comes too late. The result is still
  // empty until a frame has run.
  for (int value : {1, 5, 7}) signal.Raise(value);
  EXPECT_FALSE(heard);
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(heard, 5);

  int calls = 0;
  SubscribeForSingleCall(signal, {}, [&](int) { ++calls; });
  Engine::CancellationSource owner;
  Subscriptions<int> subscriptions(owner.Token());
  signal.Subscribe(subscriptions.Start(3), [&](int) { calls += 10; });
  // The first raise adds 1 + 10; the single call is then used up, so the second adds only 10,
  // which makes 21.
  signal.Raise(1);
  signal.Raise(1);
  EXPECT_EQ(calls, 21);
  subscriptions.End(3);
  signal.Subscribe(subscriptions.Start(4), [&](int) { calls += 100; });
  // Cancelling the owner ends subscription 4, and one started afterwards is dead from the outset,
  // so the last raise adds nothing.
  owner.Cancel();
  signal.Subscribe(subscriptions.Start(5), [&](int) { calls += 100; });
  signal.Raise(1);
  EXPECT_EQ(calls, 21);
}

TEST(Reactive, KeepsTheFirstCallForWhoeverWaits) {
  Signal<int> signal;
  EventAwaiter<int> awaiter;
  signal.Subscribe({}, awaiter);
  signal.Raise(3);
  signal.Raise(4);
  std::optional<int> heard;
  auto wait = [](EventAwaiter<int> awaiter, std::optional<int>& heard) -> Task<> {
    heard = co_await awaiter.WaitCall({});
  };
  // Waiting begins after both raises, yet the 3 is still delivered; the 4 hasn't replaced it.
  wait(awaiter, heard).Forget();
  Signal<> bell;
  EventAwaiter<> rung;
  bell.Subscribe({}, rung);
  auto waiting = rung.WaitCall({});
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(heard, 3);
  EXPECT_FALSE(waiting.IsDone());
  bell.Raise();
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_TRUE(waiting.IsDone());
}

TEST(AsyncLoop, RepeatsUntilItIsCancelledAndRunsAnew) {
  int sum = 0;
  ToolKit::AsyncLoop<int> loop([&](int step, CancellationToken) -> Task<> {
    sum += step;
    co_await NextFrame();
  });
  auto frame = [] { Engine::FrameLoop::Get().RunFrame(); };
  // The first step runs inside Run itself and each frame adds one more: 1 + 2 * 1 = 3. After the
  // cancel, the second run adds 10 at once and 10 in its frame, so 23.
  auto first = loop.Run(1);
  frame(), frame();
  EXPECT_EQ(sum, 3);
  loop.Cancel();
  frame();
  EXPECT_TRUE(first.IsDone());
  auto second = loop.Run(10);
  frame();
  EXPECT_EQ(sum, 23);
  loop.Cancel();
  frame();
  EXPECT_TRUE(second.IsDone());
}

TEST(LazyValue, StaysAsItWasFirstRead) {
  auto& stored = Engine::Preferences::Get();
  // Both are made before the preference changes, but each reads it at its first Value. So the one
  // read early keeps 1.5 and the other gets 2.
  LazyValue<float> speed("lazy speed", 1.5f), later("lazy speed", 1.5f);
  EXPECT_EQ(speed.Value(), 1.5f);
  stored.Set("lazy speed", 2.f);
  EXPECT_EQ(speed.Value(), 1.5f);
  EXPECT_EQ(later.Value(), 2);
  stored.Delete("lazy speed");

  stored.Set("switch", 2);
  // The two readers differ on a stored 2: PrefsBool takes it for true, GetBool doesn't.
  EXPECT_TRUE(PrefsBool("switch", false).Value() && !GetBool("switch"));
  SetBool("switch", true);
  EXPECT_TRUE(GetBool("switch"));
  stored.Delete("switch");
}

TEST(Reactive, ListsTellWhatHasComeAndGone) {
  ReactiveList<int> list;
  std::string said;
  // The size is read inside the handlers, which shows that they run after the list has changed. A
  // failed Remove and Clear say nothing.
  list.Added.Subscribe({}, [&](int item) { said += fmt::format("+{} of {} ", item, list.size()); });
  list.Removed.Subscribe({}, [&](int item) { said += fmt::format("-{} of {} ", item, list.size()); });
  list.Add(5);
  list.Insert(0, 6);
  EXPECT_FALSE(list.Remove(7));
  EXPECT_TRUE(list.Remove(5));
  list.Clear();
  EXPECT_EQ(said, "+5 of 1 +6 of 2 -5 of 1 ");
}

TEST(Events, AListenerMayEndItselfAndAskAgain) {
  auto ask = [](auto event) {
    int asked = 0;
    Engine::CancellationSource first;
    // The first listener cancels itself and invokes the event again, which reaches only the second
    // one. An AllEvent must then go on to the second in the outer call too, making 3; an AnyEvent
    // has its answer already and stops at 2.
    event.AddListener(first.Token(), [&] {
      ++asked;
      first.Cancel();
      return event.Invoke();
    });
    event.AddListener({}, [&] { return ++asked > 0; });
    EXPECT_TRUE(event.Invoke());
    return asked;
  };
  EXPECT_EQ(ask(AllEvent<>()), 3);
  EXPECT_EQ(ask(AnyEvent<>()), 2);
}

TEST(Events, AskNoMoreThanNeeded) {
  int asked = 0;
  auto say = [&](bool answer) { return [&asked, answer] { return ++asked, answer; }; };
  AllEvent<> all;
  EXPECT_TRUE(all.Invoke());
  // The false in the middle settles the answer, so the third listener isn't asked.
  for (bool answer : {true, false, true}) all.AddListener({}, say(answer));
  EXPECT_FALSE(all.Invoke());
  EXPECT_EQ(asked, 2);

  AnyEvent<> any;
  EXPECT_FALSE(any.Invoke());

  // Without listeners the answer depends on the type: IsEvent<> says no, IsEvent<int> says yes.
  IsEvent<> mixed;
  EXPECT_FALSE(mixed.Invoke());
  EXPECT_TRUE(IsEvent<int>().Invoke(1));
  mixed.AddListener({}, say(true), IsEvent<>::IsType::All);
  EXPECT_TRUE(mixed.Invoke());
  CancellationSource gone;
  // Both groups must agree: every All listener, and one of the AtLeastOne listeners as soon as
  // there are any. When the only consenting one is cancelled, the answer falls back to no.
  mixed.AddListener({}, say(false), IsEvent<>::IsType::AtLeastOne);
  EXPECT_FALSE(mixed.Invoke());
  mixed.AddListener(gone.Token(), say(true), IsEvent<>::IsType::AtLeastOne);
  EXPECT_TRUE(mixed.Invoke());
  gone.Cancel();
  EXPECT_FALSE(mixed.Invoke());
}

TEST(Dictionary, TheFirstEntryOfAKeyCounts) {
  ListedDictionary<std::string, int> dictionary;
  dictionary.push_back({"k", 1});
  dictionary.push_back({"j", 2});
  dictionary.push_back({"k", 3});
  EXPECT_EQ(dictionary.Get("k"), 1);
  EXPECT_EQ(dictionary.Get("x"), 0);
  EXPECT_EQ(*dictionary.FindKey(3), "k");
  // Set changes only the first "k" and leaves the 3 further on; for a missing key it appends.
  // SetValue ignores a missing key, so "new" doesn't appear.
  dictionary.Set("k", 4);
  dictionary.Set("l", 5);
  EXPECT_FALSE(dictionary.Add("l", 6));
  EXPECT_EQ(dictionary.size(), 4u);
  EXPECT_EQ(dictionary[2].second, 3);
  dictionary.SetValue("new", 7);
  EXPECT_THAT(dictionary.Keys(), ElementsAre("k", "j", "k", "l"));
  EXPECT_THAT(dictionary.Values(), ElementsAre(4, 2, 3, 5));
  EXPECT_THROW(dictionary.CreateDictionary(), std::invalid_argument);
  // Both entries of "k" go, which takes the size from 4 to 2 and lets the dictionary be built
  // without a duplicate.
  dictionary.Remove("k");
  EXPECT_EQ(dictionary.CreateDictionary().at("l"), 5);
  EXPECT_EQ(dictionary.size(), 2u);
}

TEST(RandomList, GivesEachItemOnceBeforeAnyComesAgain) {
  RandomList<int> list({1, 2, 3});
  int last = 0;
  for (int round = 0; round < 20; ++round) {
    std::set<int> round_items;
    // The item given last is held back when the list starts over, so the first round has three
    // items and each later one only two.
    for (int i = 0; i < (round == 0 ? 3 : 2); ++i) {
      int item = list.GetRandomNotUsed();
      EXPECT_NE(item, last);
      round_items.insert(last = item);
    }
    EXPECT_EQ(round_items.size(), round == 0 ? 3u : 2u);
  }
  RandomList<int> single({7});
  for (int i = 0; i < 3; ++i) EXPECT_EQ(single.GetRandomNotUsed(), 7);
  EXPECT_EQ(RandomList<int>().GetRandomNotUsed(), 0);

  RandomList<int> marked({1, 2});
  marked.AddRange({3, 4});
  marked.MarkAsUsedBy([](int item) { return item != 2; });
  EXPECT_THAT(marked.NotUsedItems(), ElementsAre(2));
}

TEST(Containers, KeepToTheirBounds) {
  ListedQueue<char> queue({'a', 'b', 'c'});
  EXPECT_EQ(queue.Dequeue(), 'a');
  EXPECT_EQ(queue[0], 'b');
  queue.Enqueue('d');
  EXPECT_THAT(queue.Elements(), ElementsAre('b', 'c', 'd'));
  queue.Clear();
  // An empty queue gives the default value instead of throwing, while a matrix throws for an index
  // beyond its size.
  EXPECT_EQ(queue.Dequeue(), 0);
  EXPECT_FALSE(queue.TryPeek());

  MatrixArray<int> grid(2, 3);
  EXPECT_THROW(grid.At(0, 3), std::out_of_range);
  RandomList<int> list({1, 2, 3, 4});
  EXPECT_EQ(list.GetRandomNotUsed(2, 3, true), 3);
}

TEST(Geometry, Clamps) {
  // Whole numbers wrap with both ends included: 0 to 2 holds three values, so -1 becomes 2 and 5
  // becomes 5 - 3 = 2. If min is above max, the value comes back unchanged.
  for (auto [value, min, max, clamped] :
       {std::array{-3, 0, 2, 0}, {-1, 0, 2, 2}, {5, 0, 2, 2}, {2, 3, 5, 5}, {9, 3, 5, 3}, {7, 5, 3, 7}})
    EXPECT_EQ(ClampLooped(value, min, max), clamped);
  EXPECT_EQ(ClampLooped(2.25f, 0.f, 1.f), 0.25f);
  EXPECT_EQ(ClampLooped(-0.25f, 0.f, 1.f), -0.25f);
  EXPECT_EQ(RemoveMaxAllowedValue(10, 3, 8), 2);
  EXPECT_EQ(RemoveMaxAllowedValue(7, 1, 8), -1);
  EXPECT_EQ(ClampAngle(350, -45, 45), -10);
  EXPECT_EQ(ClampAngle(10, 20, 80), 20);
  EXPECT_EQ(ClampAngle(200, -45, 45), -45);
  EXPECT_EQ(To180Deg(190), -170);
  // The range excludes -180 and includes 180, whereas To360Deg can return either of its ends.
  EXPECT_EQ(To180Deg(-180), 180);
  for (auto [angle, turned] : {std::array{-30, 330}, {720, 360}, {-360, 0}, {390, 30}})
    EXPECT_EQ(To360Deg(static_cast<float>(angle)), turned);
  // A fraction moves -1.5 to 0, one further than ceil would.
  for (auto [value, rounded] : {std::array{2.f, 2.f}, {2.0001f, 3}, {-1.5f, 0}})
    EXPECT_EQ(RoundToMaxInt(value), rounded);
  EXPECT_EQ(ClampAxis(Vector3(5), 2, 0, 1), Vector3(5, 5, 1));
  std::array points{Vector3(0), Vector3(4, 0, 0)};
  EXPECT_EQ(ReturnNearestIndex(points, {3, 0, 0}), 1);
  // This is a ratio of distances and not a projection: the point is 1 away from the start and the
  // ends are 2 apart. Ends that coincide give 0.
  EXPECT_EQ(InverseLerp(Vector2(0), Vector2(2, 0), Vector2(0, 1)), 0.5f);
  EXPECT_EQ(InverseLerp(Vector2(1), Vector2(1), Vector2(0, 1)), 0);
  // WithLength ignores the sign of the length, but IncLength lets 5 - 10 = -5 turn the vector
  // round.
  EXPECT_EQ(WithLength(Vector2(3, 4), -10), Vector2(6, 8));
  EXPECT_EQ(IncLength(Vector2(3, 4), -10), Vector2(-3, -4));
  EXPECT_EQ(DivOnInfinity(5.f, -0.f), 0);
  EXPECT_TRUE(InBetween(5, 10, 0));
  // The offset (2, 3, 0) from the origin keeps only its part along x, so the result is (1, 1, 0) +
  // (2, 0, 0). Without a direction the origin is returned.
  EXPECT_EQ(Project({3, 4, 0}, {2, 0, 0}, {1, 1, 0}), Vector3(3, 1, 0));
  EXPECT_EQ(Project({3, 4, 0}, {0, 0, 0}, {1, 1, 0}), Vector3(1, 1, 0));
}

TEST(Geometry, ScalesATurnedChildInTheWorld) {
  Engine::Scene scene;
  auto& parent = scene.Root().AddChild("Parent");
  auto& child = parent.AddChild("Child");
  parent.transform.SetLocalScale({2, 1, 1});
  // The quarter turn lays the child's y along the parent's stretched x, so y must be halved, not
  // x.
  child.transform.SetLocalRotation(Engine::FromEuler({0, 0, 90}));
  SetWorldScale(child.transform, Vector3(1));
  EXPECT_LT(glm::distance(child.transform.Scale(), Vector3(1)), 1e-4f);
}

TEST(Geometry, JoinsTheBoxesOfWhatIsThere) {
  Engine::Scene scene;
  std::vector<Ref<Engine::Collider>> colliders;
  EXPECT_EQ(GetBounds(colliders), Engine::Bounds{});
  for (float x : {10.f, 20.f, 14.f}) {
    auto& child = scene.Root().AddChild("Ball");
    child.transform.SetPosition({x, 0, 0});
    child.Add<Engine::SphereCollider>().radius = 1;
    colliders.push_back(child.Get<Engine::SphereCollider>());
  }
  // Without the ball at 20 the rest reach from 9 to 15, hence centre 12 and half size 3. No frame
  // runs in between, so a destroyed collider must be skipped at once.
  colliders[1]->Object().Destroy();
  EXPECT_EQ(GetBounds(colliders), (Engine::Bounds{{12, 0, 0}, {3, 1, 1}}));
}

TEST(Geometry, CrossesLines) {
  Vector2 cross;
  EXPECT_FALSE(RayToRay({0, 0}, {1, 0}, {0, 1}, {1, 1}, cross));
  EXPECT_TRUE(std::isinf(cross.x));
  EXPECT_TRUE(LineToLine({0, 0}, {1, 0}, {1, -1}, {1, 1}, cross));
  EXPECT_EQ(cross, Vector2(1, 0));
  // Even when the segments miss each other, cross receives the point where their lines would meet.
  EXPECT_FALSE(LineToLine({0, 0}, {1, 0}, {2, -1}, {2, 1}, cross));
  EXPECT_EQ(cross, Vector2(2, 0));
  EXPECT_FALSE(LineToLine({0, 0}, {0, 0}, {2, -1}, {2, 1}, cross));
  // Only a rough check: these two lie on one line without touching, and the answer is still yes.
  EXPECT_TRUE(CanIntersectSegments({0, 0}, {1, 0}, {2, 0}, {3, 0}));
  EXPECT_FALSE(CanIntersectSegments({0, 0}, {1, 0}, {2, 1}, {3, 2}));
}

TEST(Ticker, GoesOnWhateverATickDoes) {
  Engine::LogListener quiet([](auto, auto&) {});
  int ticks = 0;
  AsyncTicker ticker;
  ticker.Run(Engine::Phase::Update, {}, [&](float) {
    if (++ticks == 1) throw Engine::Cancelled{};
    if (ticks == 2) throw std::runtime_error("broken");
    // An int isn't a std::exception, so the ticker must survive that as well and tick in all five
    // frames.
    if (ticks == 3) throw 3;
  });
  for (int i = 0; i < 5; ++i) Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(ticks, 5);
}

TEST(Text, IsTakenApart) {
  EXPECT_THAT(ToWords("UIButton2Go"), ElementsAre("UI", "Button2", "Go"));
  EXPECT_THAT(ToWords("level_10_flags"), ElementsAre("level", "10", "flags"));
  // The last capital before a small letter starts the next word, so "XMLfile" splits before the L.
  // Digits stay with a word in small letters but part from a lone capital.
  EXPECT_THAT(ToWords("XMLfile A1 ABCDef"), ElementsAre("XM", "Lfile", "A", "1", "ABC", "Def"));
  EXPECT_EQ(ToSnakeCase("MainCameraID"), "main_camera_id");
  EXPECT_EQ(ToSpacedCase("mainCamera"), "Main Camera");
  EXPECT_EQ(ToSpacedDashCase("Rubber-Band"), "Rubber- Band");
  // An unreadable part counts as 0 and a fourth is dropped; in a list of numbers, empty and
  // unreadable items are skipped.
  auto version = ToVersion("2.x.3.4");
  EXPECT_TRUE(version.major == 2 && version.minor == 0 && version.patch == 3);
  EXPECT_THAT(ToIntList("1, 2,,x,-5", ','), ElementsAre(1, 2, -5));
  // Half of 255 is cut down to 127, which is 7F. Reverse inverts the three colours but not the
  // alpha.
  EXPECT_EQ(ToHex({1, 0.5f, 0, 1}), "FF7F00FF");
  EXPECT_EQ(ToHex(Reverse({1, 0.5f, 0, 1})), "007FFFFF");
  EXPECT_EQ(ToMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
  EXPECT_EQ(ToSHA256Hash("abc"), "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
}

TEST(Text, TellsTimes) {
  TimeSpan long_time(2 * 3600 + 5 * 60 + 7), day(24 * 3600);
  // Whole days are dropped, so 26 hours show as 2. Parts that are zero are left out, though the
  // space after the hours remains.
  EXPECT_EQ(ToHoursMinutesFormat(long_time + day), "2h 5m");
  EXPECT_EQ(ToHoursMinutesFormat(TimeSpan(7200)), "2h ");
  EXPECT_EQ(ToHoursMinutesSecondsFormat(TimeSpan(3605)), "1h 5s");
  EXPECT_EQ(ToHoursMinutesSecondsFormat(TimeSpan(0)), "");
  EXPECT_EQ(ToStringSmart(long_time), "02:05:07");
  EXPECT_EQ(ToStringSmart(long_time, {.doubleDigits = false}), "2:5:07");
  EXPECT_EQ(ToStringSmart(long_time, {.seconds = false}), "02:05:");
}

TEST(Numbers, ArePacked) {
  int id = IDHelper::Combine(5, 3);
  EXPECT_EQ(id, 5 + 3 * 65536);
  EXPECT_EQ(IDHelper::GetFirst(id), 5);
  EXPECT_EQ(IDHelper::GetSecond(id), 3);
  // A second number of -1 makes the whole ID -1 instead of being packed into the upper 16 bits.
  EXPECT_EQ(IDHelper::Combine(5, -1), -1);
  EXPECT_EQ(FloatHelper::Encode(1.5f), 384);
  // There are 256 steps to a unit: -2.56 is cut towards zero, and 500 would be 128000, so it is
  // held at 32767.
  EXPECT_EQ(FloatHelper::Encode(-0.01f), -2);
  EXPECT_EQ(FloatHelper::Decode(FloatHelper::Encode(500)), 32767 / 256.f);
}

}  // namespace Vadirivu::ToolkitTest
