/*
 * Starts coroutines, runs a known number of frames by hand and reads from variables held by
 * reference how far they have come; the last two tests check random numbers and rotations without
 * the loop. FrameLoop is one object shared by the tests, so what one leaves running or changes,
 * such as timeScale, would reach the next. Hence waits are run to their end and the scale is put
 * back to 1.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"

namespace Engine {

static void RunFrames(int count) {
  for (; count > 0; --count) FrameLoop::Get().RunFrame();
}

TEST(Task, RunsAtOnceUpToItsFirstWaitAndThenPhaseByPhase) {
  std::string said;
  // A coroutine lambda keeps captures in the closure, not in the coroutine's frame, so what is
  // needed after the wait goes in as parameters.
  auto task = [](std::string& said, Phase phase, char letter) -> Task<> {
    said += letter;
    co_await NextFrame({}, phase);
    said += letter;
  };
  task(said, Phase::LateUpdate, 'b').Forget();
  task(said, Phase::Update, 'a').Forget();
  EXPECT_EQ(said, "ba");
  // Now the phases decide, not the order of the calls: Update's a comes before LateUpdate's b.
  RunFrames(2);
  EXPECT_EQ(said, "baab");
  EXPECT_TRUE(FrameLoop::Get().IsIdle());
}

TEST(Task, AConditionIsFirstAskedInTheNextFrameAndCancellingIsNoticedThere) {
  CancellationSource source;
  int asked = 0;
  bool isCancelled = false;
  auto wait = [](CancellationSource& source, int& asked, bool& isCancelled) -> Task<> {
    try {
      co_await WaitUntil([&] { return ++asked, false; }, source.Token());
    } catch (const Cancelled&) {
      isCancelled = true;
      throw;
    }
  };
  auto task = wait(source, asked, isCancelled);
  EXPECT_EQ(asked, 0);
  RunFrames(3);
  EXPECT_EQ(asked, 3);
  // Cancel() alone doesn't resume the task. The next frame looks at the token before it asks the
  // condition, so asked stays at 3.
  source.Cancel();
  EXPECT_FALSE(isCancelled);
  RunFrames(1);
  EXPECT_TRUE(isCancelled && task.IsDone());
  EXPECT_EQ(asked, 3);
}

TEST(Task, DelaysCountScaledTimeAndTheFirstOfSeveralWins) {
  auto delay = [](float seconds) -> Task<> { co_await Delay(seconds); };
  auto race = WhenAny(ListOf(delay(0.5f), delay(0.1f), delay(0.1f)));
  auto all = WhenAll(ListOf(delay(0.1f), delay(0.2f)));
  // With frames of 1/60 s, eleven at half speed count 0.092 s, just short of 0.1. Two at full
  // speed make it 0.125: enough for the race, too little for the delay of 0.2 s.
  FrameLoop::Get().timeScale = 0.5f;
  RunFrames(11);
  FrameLoop::Get().timeScale = 1;
  EXPECT_FALSE(race.IsDone());
  RunFrames(2);
  EXPECT_TRUE(race.IsDone());
  EXPECT_FALSE(all.IsDone());
  RunFrames(40);
  EXPECT_TRUE(all.IsDone());

  int winner = -1;
  auto read = [](Task<int> race, int& winner) -> Task<> { winner = co_await race; };
  // Both delays of 0.1 s end in the same frame, and the lower index wins. Awaiting a finished task
  // goes on at once, without another frame.
  read(std::move(race), winner).Forget();
  EXPECT_EQ(winner, 1);
}

TEST(Task, APaceDoesntDependOnTheLengthOfFrames) {
  auto count = [](int& counted) -> Task<> {
    // Carries the rest of a frame over to the next wait: one of 0.09 s holds four and a half
    // waits, one of 1/60 s less than a single wait.
    Pace pace;
    for (; counted < 100; ++counted) co_await pace.Wait(0.02f);
  };
  for (float frame : {1 / 60.f, 0.09f}) {
    int counted = 0;
    auto counting = count(counted);
    for (float time = 0; time < 1; time += frame) FrameLoop::Get().RunFrame(frame);
    EXPECT_NEAR(counted, 50, 5) << frame;
    for (float time = 0; time < 1.1f; time += frame) FrameLoop::Get().RunFrame(frame);
    EXPECT_TRUE(counting.IsDone());
  }
}

TEST(Task, AFailureReachesWhoAwaitsItOrElseTheLog) {
  auto fail = []() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("no paper");
  };
  std::string lines;
  LogListener listener([&](LogLevel, const std::string& line) { lines += line; });
  std::string caught;
  auto outer = [](Task<> inner, std::string& caught) -> Task<> {
    try {
      co_await inner;
    } catch (const std::exception& error) {
      caught = error.what();
    }
  };
  auto task = outer(fail(), caught);
  fail().Forget();
  RunFrames(1);
  EXPECT_EQ(caught, "no paper");
  EXPECT_EQ(lines, "a task that nobody awaits has failed: no paper");
}

TEST(EachFrame, GoesOnAfterAnExceptionAndEndsWithItsToken) {
  CancellationSource source;
  int count = 0;
  LogListener quiet([](LogLevel, const std::string&) {});
  EachFrame(Phase::Update, source.Token(), [&] {
    if (++count == 2) throw std::runtime_error("one bad frame");
  });
  RunFrames(5);
  EXPECT_EQ(count, 5);
  source.Cancel();
  RunFrames(2);
  EXPECT_EQ(count, 5);
}

TEST(Random, KeepsItsEndsAndRepeatsWithItsSeed) {
  auto& random = Random::Get();
  random.Seed(7);
  int low = 9, high = 0;
  for (int i = 0; i < 1000; ++i) {
    // The upper end is left out, so 4 is the highest; an empty range such as 3 to 3 gives its
    // lower end.
    int value = random.Int(2, 5);
    low = std::min(low, value), high = std::max(high, value);
  }
  EXPECT_EQ(low, 2);
  EXPECT_EQ(high, 4);
  EXPECT_EQ(random.Int(3, 3), 3);
  random.Seed(7);
  int first = random.Int(0, 1000000);
  random.Seed(7);
  EXPECT_EQ(random.Int(0, 1000000), first);
}

TEST(Euler, ComesBackAsItWentIn) {
  // Pitch, yaw and roll in degrees; 350 must come back as 350, not as -10.
  for (Vector3 angles : {Vector3(10, 20, 30), Vector3(350, 200, 90), Vector3(0, 0, 300), Vector3(80, 1, 2)}) {
    auto back = ToEuler(FromEuler(angles));
    EXPECT_LT(glm::distance(back, angles), 0.01f) << back.x << " " << back.y << " " << back.z;
  }
  // Yaw turns forward to the right, a positive pitch looks down, as axes are left-handed.
  EXPECT_LT(glm::distance(FromEuler({0, 90, 0}) * Vector3(0, 0, 1), Vector3(1, 0, 0)), 1e-5f);
  EXPECT_LT(glm::distance(FromEuler({90, 0, 0}) * Vector3(0, 0, 1), Vector3(0, -1, 0)), 1e-5f);
  EXPECT_LT(glm::distance(LookRotation({1, 0, 0}) * Vector3(0, 0, 1), Vector3(1, 0, 0)), 1e-5f);
}

}  // namespace Engine
