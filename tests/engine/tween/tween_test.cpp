/*
 * Drives tweens frame by frame through the global FrameLoop and compares values, transforms and
 * callbacks at known times. A fixture offers a scene, a number to tween and a string to which
 * callbacks add words, so that their order can be read off. Tweens begin when made and move on
 * with each frame; handles configure, pause, complete or kill them. From single tweens it goes on
 * to transforms, then to sequences with their timelines, and ends with tweens owned by a
 * component.
 */
#include "engine/tween/tween.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

namespace Engine::TweenTest {

/// 0.1 s a frame, so that figures are easy to read.
static void Frames(int frames) {
  for (int i = 0; i < frames; ++i) FrameLoop::Get().RunFrame(0.1f);
}

class Tweens : public testing::Test {
 protected:
  // The tweens live in a global loop and their functions point into this fixture. They must end
  // here, while value and said still exist, as killing may itself call OnKill.
  ~Tweens() override { KillAllTweens(); }
  Tween To(float to, float seconds) {
    return TweenTo([this] { return value; }, [this](float now) { value = now; }, to, seconds)
        .SetEase(Ease::Linear);
  }
  std::function<void()> Say(std::string word) {
    return [this, word] { said += word + " "; };
  }

  // The order matters: object is made from scene and transform taken from object, and members are
  // set up from top to bottom.
  Scene scene;
  SceneObject& object = scene.Root().AddChild("Object");
  Transform& transform = object.transform;
  float value = 0;
  std::string said;
};

TEST(Ease, BeginsAt0AndEndsAt1) {
  for (int i = 0; i < 32; ++i) {
    EXPECT_NEAR(Eased(Ease{i}, 0), 0, 1e-3f) << i;
    EXPECT_NEAR(Eased(Ease{i}, 1), 1, 1e-3f) << i;
    // From 2 on the eases come in threes: in, out, in and out. For each first one (2, 5, ... 29)
    // the second must be its mirror image and the third pass through the middle.
    int kind = (i - 2) % 3;
    if (i > 1 && kind == 0) {
      EXPECT_NEAR(Eased(Ease{i + 1}, 0.3f), 1 - Eased(Ease{i}, 0.7f), 1e-5f) << i;
      EXPECT_NEAR(Eased(Ease{i + 2}, 0.5f), 0.5f, 1e-3f) << i;
    }
  }
  // Ties the 32 of the loop to the last ease, so that a new one isn't left out unnoticed.
  EXPECT_EQ(static_cast<int>(Ease::InOutBounce), 31);
  EXPECT_FLOAT_EQ(Eased(Ease::Unset, 0.5f), 0.75f);
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1);
  EXPECT_LT(Eased(Ease::InBack, 0.3f), 0);
}

TEST_F(Tweens, RunFromTheirTurnToTheExactEnd) {
  value = 1;
  auto tween =
      To(0.3f, 0.5f).SetDelay(0.2f).OnComplete(Say("complete")).OnKill(Say("kill")).OnStart(Say("start"));
  value = 5;  // nobody has looked yet
  EXPECT_TRUE(tween.IsPlaying());
  Frames(1);
  EXPECT_EQ(said, "");
  value = 2;
  Frames(2);
  EXPECT_EQ(said, "start ");
  // The start is read when the delay is over, so it is 2, not 1 or 5. After 0.3 s the tween has
  // run for 0.1 of its 0.5 s: a fifth of the way from 2 to 0.3.
  EXPECT_NEAR(value, 2 - 1.7f / 5, 1e-5f);
  Frames(3);
  EXPECT_TRUE(tween.IsAlive());
  Frames(1);
  // Compared exactly: the end value is set, not approached by adding up steps.
  EXPECT_EQ(value, 0.3f);
  EXPECT_EQ(said, "start complete kill ");
  EXPECT_FALSE(tween.IsAlive() || tween.IsPlaying() || tween.IsComplete());

  // Its place is used again, which the old handle must not touch.
  auto next = To(1, 1);
  tween.Kill();
  tween.SetLoops(7);
  EXPECT_TRUE(next.IsAlive());
}

TEST_F(Tweens, KilledTheyStayAndCompletedTheyJump) {
  auto killed = To(1, 1).OnComplete(Say("complete")).OnKill(Say("kill"));
  Frames(5);
  killed.Kill();
  Frames(2);
  EXPECT_NEAR(value, 0.5f, 1e-5f);
  EXPECT_EQ(said, "kill ");

  To(3, 1).OnComplete(Say("complete")).OnComplete(Say("too")).Complete();
  EXPECT_EQ(value, 3);
  EXPECT_EQ(said, "kill complete too ");

  auto endless = To(5, 1).SetLoops(-1).OnComplete(Say("never"));
  Frames(5);
  // Without a last loop there is no end to jump to, so the value stays half way from 3 to 5.
  endless.Complete();
  EXPECT_NEAR(value, 4, 1e-5f);
  EXPECT_EQ(said, "kill complete too ");
}

TEST_F(Tweens, OfNoLengthLiveUntilTheNextRun) {
  auto instant = To(2, 0);
  auto empty = Sequence::New();
  EXPECT_TRUE(instant.IsPlaying() && empty.IsPlaying());
  Frames(1);
  EXPECT_FALSE(instant.IsAlive() || empty.IsAlive());
  EXPECT_EQ(value, 2);

  auto endless = Sequence::New();
  // A pass takes no time, so as many as you like would fit into a frame; it is held to one for
  // each.
  endless.Append(Say("pass")).SetLoops(-1);
  Frames(3);
  EXPECT_EQ(said, "pass pass pass ");
  endless.Kill();
  EXPECT_FALSE(Tween().IsAlive());
}

TEST_F(Tweens, Loop) {
  struct {
    LoopKind kind;
    // A loop takes two frames. At its border Restart already shows the start of the next loop, and
    // the end value just after the last one; Incremental starts each loop where the one before has
    // ended.
    std::vector<float> values;
  } cases[] = {{LoopKind::Restart, {0.5f, 0, 0.5f, 0, 0.5f, 1}},
               {LoopKind::Yoyo, {0.5f, 1, 0.5f, 0, 0.5f, 1}},
               {LoopKind::Incremental, {0.5f, 1, 1.5f, 2, 2.5f, 3}}};
  for (auto& [kind, values] : cases) {
    value = 0;
    To(1, 0.2f).SetLoops(3, kind);
    for (float expected : values) {
      Frames(1);
      EXPECT_NEAR(value, expected, 1e-4f) << static_cast<int>(kind);
    }
  }
}

TEST_F(Tweens, EndAfterTheirLoop) {
  auto tween = To(1, 0.3f).SetLoops(-1, LoopKind::Yoyo);
  Frames(4);
  tween.EndAfterLoop();
  // Takes back the request, so the tween outlives the loop end at 0.6 s. The next request holds at
  // 0.9 s, after a third loop that runs forwards to 1.
  tween.EndAfterLoop(false);
  Frames(3);
  EXPECT_TRUE(tween.IsAlive());
  tween.EndAfterLoop();
  Frames(2);
  EXPECT_FALSE(tween.IsAlive());
  EXPECT_NEAR(value, 1, 1e-5f);
}

TEST_F(Tweens, AreKeptToBePlayedAgain) {
  auto tween = To(1, 0.2f).Keep().OnComplete(Say("end"));
  Frames(3);
  EXPECT_TRUE(tween.IsComplete());
  EXPECT_FALSE(tween.IsPlaying());
  tween.Restart();
  // Restart puts the start value back at once, without waiting for a frame.
  EXPECT_EQ(value, 0);
  Frames(1);
  EXPECT_NEAR(value, 0.5f, 1e-5f);
  Frames(1);
  EXPECT_EQ(said, "end end ");
  tween.Kill();
}

TEST_F(Tweens, DieWithTheirTarget) {
  auto tween = LocalMoveTo(transform, {0, 4, 0}, 1).OnKill(Say("kill"));
  bool hasEnded = false;
  // The tween and the flag are parameters, not captures: a coroutine keeps its parameters, while
  // the lambda with its captures is gone after this statement.
  [](Tween tween, bool& hasEnded) -> Task<> {
    co_await tween.WaitForEnd();
    hasEnded = true;
  }(tween, hasEnded)
                                         .Forget();
  EXPECT_TRUE(tween.IsAlive());
  Frames(1);
  object.Destroy();
  Frames(1);
  EXPECT_EQ(said, "kill ");
  Frames(1);
  EXPECT_TRUE(hasEnded);
}

TEST_F(Tweens, DieWithTheirToken) {
  CancellationSource source;
  auto tween = To(1, 1).Until(source.Token()), other = To(1, 0.1f).Until(source.Token());
  Frames(2);
  EXPECT_FALSE(other.IsAlive());
  // Unlike the loss of a target, which is noticed in the next frame, this ends the tween at once.
  source.Cancel();
  EXPECT_FALSE(tween.IsAlive());
}

TEST_F(Tweens, GoOnInRealTimeWhenToldSo) {
  FrameLoop::Get().timeScale = 0;
  To(1, 1).SetUnscaled();
  auto other = LocalMoveTo(transform, {1, 0, 0}, 1);
  Frames(5);
  // Set back before anything is checked, as the loop is shared with the other tests.
  FrameLoop::Get().timeScale = 1;
  EXPECT_NEAR(value, 0.5f, 1e-5f);
  EXPECT_EQ(transform.LocalPosition(), Vector3(0));
  KillTweens(transform);
  EXPECT_FALSE(other.IsAlive());
}

TEST_F(Tweens, MoveTransforms) {
  // Each tween starts from (1, 1, 1) and lasts 1 s, the speed one because its way of 4 is run at 4
  // a second. The path is 3 + 1 long, so half of it is 2 along the first leg. The shortest turn to
  // 270 goes back by 90 and is at -45, or 315, half way; the others keep their full angle.
  struct {
    const char* name;
    Tween tween;
    Vector3 halfWay, end, halfWayEuler{0};
  } cases[] = {
      {"one axis", LocalMoveTo(transform, Axis::Z, 3, 1), {1, 1, 2}, {1, 1, 3}},
      {"speed", LocalMoveTo(transform, {1, 1, 5}, 4).SetSpeedBased(), {1, 1, 3}, {1, 1, 5}},
      {"jump", LocalJumpTo(transform, {3, 1, 1}, 2, 1, 1), {2, 3, 1}, {3, 1, 1}},
      {"path", FollowPath(transform, {{1, 1, 4}, {1, 2, 4}}, 1), {1, 1, 3}, {1, 2, 4}},
      {"curve", FollowPath(transform, {{3, 1, 1}, {5, 1, 1}}, 1, PathKind::CatmullRom), {3, 1, 1}, {5, 1, 1}},
      {"punch", PunchPosition(transform, {0, 1, 0}, 1, 2), {1, 2, 1}, {1, 1, 1}},
      {"shortest turn", LocalRotateTo(transform, Vector3(0, 270, 0), 1), {1, 1, 1}, {1, 1, 1}, {0, 315, 0}},
      {"whole turn", LocalTurnTo(transform, {0, -360, 0}, 1), {1, 1, 1}, {1, 1, 1}, {0, 180, 0}},
      {"added turn", LocalRotateBy(transform, {0, 540, 0}, 1), {1, 1, 1}, {1, 1, 1}, {0, 270, 0}},
  };
  // They all move the same transform, so each has to wait until its turn. They also read their
  // start just then, after the place has been reset.
  for (auto& [name, tween, halfWay, end, halfWayEuler] : cases) tween.Pause();
  for (auto& [name, tween, halfWay, end, halfWayEuler] : cases) {
    transform.SetLocalPosition(Vector3(1));
    transform.SetLocalEuler(Vector3(0));
    tween.SetEase(Ease::Linear).Play();
    Frames(5);
    EXPECT_LT(glm::distance(transform.LocalPosition(), halfWay), 1e-3f) << name;
    // For equal rotations the dot product is 1 or -1, as a quaternion and its negative turn alike.
    // This line and the next keep the difference from 1 within 1e-4 on both sides.
    EXPECT_LT(std::abs(glm::dot(transform.LocalRotation(), FromEuler(halfWayEuler))) - 1, 1e-4f) << name;
    EXPECT_GT(std::abs(glm::dot(transform.LocalRotation(), FromEuler(halfWayEuler))) - 1, -1e-4f) << name;
    Frames(5);
    EXPECT_LT(glm::distance(transform.LocalPosition(), end), 1e-5f) << name;
    EXPECT_FALSE(tween.IsAlive()) << name;
  }
}

TEST_F(Tweens, AddUpWhenTheyAreBlended) {
  LocalMoveBy(transform, {0, 1, 0}, 1).SetEase(Ease::OutBack);
  LocalMoveBy(transform, {0, 0.5f, 2}, 0.5f);
  LocalMoveBy(transform, {5, 0, 0}, 0.2f).SetLoops(2, LoopKind::Yoyo);
  Frames(10);
  // Each adds its own share instead of setting the position: 1 + 0.5 in y and 2 in z, while the
  // yoyo has taken its 5 in x back.
  EXPECT_LT(glm::distance(transform.LocalPosition(), Vector3(0, 1.5f, 2)), 1e-4f);
}

TEST_F(Tweens, FollowAnEndThatMoves) {
  auto& end = scene.Root().AddChild("End");
  MoveTo(transform, end.transform, 1);
  Frames(5);
  end.transform.SetPosition({3, 2, 1});
  Frames(5);
  EXPECT_EQ(transform.Position(), Vector3(3, 2, 1));
}

TEST_F(Tweens, ShakeAndComeToRest) {
  transform.SetLocalPosition({1, 2, 3});
  ShakePosition(transform, {0, 1, 1}, 1);
  float most = 0;
  for (int i = 0; i < 10; ++i) {
    Frames(1);
    EXPECT_EQ(transform.LocalPosition().x, 1);
    most = std::max(most, glm::distance(transform.LocalPosition(), Vector3(1, 2, 3)));
  }
  EXPECT_GT(most, 0.1f);
  EXPECT_EQ(transform.LocalPosition(), Vector3(1, 2, 3));
}

/// Whoever taps again and again begins one while the last still runs.
TEST_F(Tweens, SwingFromTheSamePlaceWhenTheyBeginAnew) {
  transform.SetLocalPosition({1, 2, 3});
  OwnedTween turn, refusal;
  for (int i = 0; i < 5; ++i) {
    turn = PunchRotation(transform, {0, 0, 14}, 0.6f, 8);
    refusal = Sequence::New().Append(PunchPosition(transform, {0, 1, 0}, 0.6f));
    Frames(2);
    EXPECT_GT(glm::distance(transform.LocalPosition(), Vector3(1, 2, 3)), 0.01f);
    // An unturned rotation has w = 1; 0.9999 is a turn of about 1.6 degrees.
    EXPECT_LT(std::abs(transform.LocalRotation().w), 0.9999f);
    // A killed punch returns to its start, also from within a sequence, where a plain tween would
    // stay. Otherwise each round would begin a little further off.
    turn.Kill();
    refusal.Kill();
    EXPECT_EQ(transform.LocalPosition(), Vector3(1, 2, 3));
    EXPECT_NEAR(std::abs(transform.LocalRotation().w), 1, 1e-5f);
  }
  // One that is over has no say in where the next step has led.
  auto both = Sequence::New();
  both.Append(PunchPosition(transform, {0, 1, 0}, 0.2f)).Append(LocalMoveTo(transform, Vector3(5), 0.2f));
  Frames(6);
  EXPECT_EQ(transform.LocalPosition(), Vector3(5));
}

TEST_F(Tweens, AreLinedUpInSequences) {
  auto sequence = Sequence::New();
  // The prepended tween moves the rest by 0.1 s. The first tween then runs from 0.1 to 0.3, the
  // joined move from 0.1 to 0.4, "early" comes at 0.2 and "b" at 0.4. After the interval and the
  // delay the last tween runs from 0.6 to 0.8.
  sequence.Append(To(1, 0.2f).OnStart(Say("a")))
      .Join(LocalMoveTo(transform, {0, 0, 1}, 0.3f).OnComplete(Say("moved")))
      .Append(Say("b"))
      .AppendInterval(0.1f)
      .Append(To(3, 0.2f).SetDelay(0.1f).OnStart(Say("c")).OnKill(Say("kill")))
      .Insert(0.1f, Say("early"))
      .Prepend(To(-1, 0.1f))
      .OnComplete(Say("end"));
  EXPECT_NEAR(sequence.Duration(), 0.8f, 1e-5f);
  Frames(1);
  EXPECT_EQ(value, -1);
  Frames(1);
  EXPECT_EQ(said, "a early ");
  EXPECT_NEAR(value, 0, 1e-5f);  // from where the first has left it
  Frames(2);
  EXPECT_EQ(said, "a early moved b ");
  Frames(2);
  EXPECT_EQ(value, 1);
  Frames(2);
  EXPECT_EQ(value, 3);
  // Tweens in a sequence are killed along with it, hence "kill" after "end".
  EXPECT_EQ(said, "a early moved b c end kill ");
}

TEST_F(Tweens, RepeatSequencesWithTheirCallbacks) {
  auto inner = Sequence::New();
  inner.Append(To(1, 0.1f)).Append(Say("in"));
  auto sequence = Sequence::New();
  sequence.Append(inner).Append(To(3, 0.1f)).Append(Say("out")).SetLoops(3);
  Frames(1);
  EXPECT_EQ(value, 1);
  Frames(2);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(said, "in out in ");
  // From 0.3 to 0.6 s: the rest of the second pass and all of the third, with callbacks in their
  // order.
  FrameLoop::Get().RunFrame(0.3f);  // one long frame leaves nothing out
  EXPECT_EQ(said, "in out in out in out ");
  EXPECT_EQ(value, 3);
  EXPECT_FALSE(sequence.IsAlive());
}

TEST_F(Tweens, SequencesWithAnEaseBendTheirClock) {
  auto sequence = Sequence::New();
  sequence.Append(To(10, 1)).Insert(0.75f, Say("late")).SetEase(Ease::OutQuad);
  Frames(5);
  // At half time OutQuad gives 1 - 0.5 * 0.5 = 0.75, so the sequence's clock stands at 0.75 s and
  // has reached "late".
  EXPECT_NEAR(value, 7.5f, 1e-4f);
  EXPECT_EQ(said, "late ");
}

TEST_F(Tweens, OfADestroyedObjectDoNotStopTheirSequence) {
  auto sequence = Sequence::New();
  sequence.Append(LocalMoveTo(transform, {1, 1, 1}, 0.3f)).Append(Say("end"));
  Frames(1);
  object.Destroy();
  Frames(2);
  EXPECT_EQ(said, "end ");
}

TEST_F(Tweens, MayEndAndMakeOthersWhileTheyRun) {
  Tween first, second, third;
  // The second is killed before its turn, and tweens made during a run wait for the next one: the
  // third, of no length, would otherwise have set 9 already.
  first = To(1, 1).OnUpdate([&] { second.Kill(), first = To(2, 1), third = To(9, 0); });
  second = To(5, 1).OnUpdate(Say("second"));
  Frames(1);
  EXPECT_NEAR(value, 0.1f, 1e-5f);
  EXPECT_EQ(said, "");
  KillAllTweens();

  LogListener listener([this](LogLevel, const std::string& line) { said = line; });
  auto failing = To(1, 1).OnUpdate([] { throw std::runtime_error("no"); });
  Frames(1);
  // An exception ends just its own tween and goes to the log, not out of RunFrame.
  EXPECT_FALSE(failing.IsAlive());
  EXPECT_EQ(said, "a tween has failed and ends: no");
}

struct Lamp final : Component {
  float light = 0;
  Vector3 place{0};
  void Blink(std::function<void()> told) {
    _blink = TweenTo(*this, &Lamp::light, 1, 1).SetEase(Ease::Linear).OnKill(std::move(told));
  }
  using Component::End;

 private:
  // Assigning a new tween kills the one held before, and the token ends it with the component.
  OwnedTween _blink{Token()};
};

TEST_F(Tweens, OfAPlainFieldEndWithTheirOwnerAndWithTheNextOne) {
  auto& lamp = object.Add<Lamp>();
  TweenTo(lamp, &Lamp::place, {0, 2, 0}, 1).SetEase(Ease::Linear);
  lamp.Blink(Say("first"));
  Frames(5);
  lamp.Blink(Say("second"));
  EXPECT_EQ(said, "first ");
  EXPECT_NEAR(lamp.light, 0.5f, 1e-5f);
  Frames(5);
  // The second blink starts at the 0.5 left by the first and has gone half of the way to 1.
  EXPECT_NEAR(lamp.light, 0.75f, 1e-5f);
  EXPECT_EQ(lamp.place, Vector3(0, 2, 0));
  lamp.End();  // its memory stays
  EXPECT_EQ(said, "first second ");
  // The token is already cancelled, so the new tween is killed as soon as it is assigned.
  lamp.Blink(Say("late"));
  EXPECT_EQ(said, "first second late ");
  {
    OwnedTween alone;
    alone = To(1, 1);
    Frames(1);
  }
  float left = value;
  Frames(2);
  EXPECT_EQ(value, left);
}

}  // namespace Engine::TweenTest
