/*
 * Checks the life of a view: the order of its events, when it takes touches, how shows and hides
 * interrupt each other, and the motions that it plays. Teller writes down each hook and event as
 * it comes, and a test acts, lets time pass and compares the record taken since the last look. The
 * fixture has already started one Teller, which is hidden when a test begins. The later tests turn
 * to motions themselves, played step by step or put at their end at once, and to the switch built
 * on them.
 */
#include "ui/views/view.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/views/switch_button.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::ViewTest {

/// Records what happens to it, in order.
class Teller final : public ClickableView {
 public:
  std::string told;
  // Empties the record, so that each check sees just what has come since the last one.
  std::string Take() { return std::exchange(told, {}); }

 private:
  // The sign tells whether the object was active at that moment: "before- ShowStarted+" means that
  // it was switched on between the two.
  void Say(const char* what) { told += std::string(what) + (Object().IsActive() ? "+ " : "- "); }
  void OnInit() override {
    ClickableView::OnInit();
    // Subscribed during Init, in time to record the hide that Init itself does.
    ShowStarted.Subscribe(Token(), [this] { Say("ShowStarted"); });
    ShowEnded.Subscribe(Token(), [this] { Say("ShowEnded"); });
    HideStarted.Subscribe(Token(), [this] { Say("HideStarted"); });
    HideEnded.Subscribe(Token(), [this] { Say("HideEnded"); });
    ObserveShow.Subscribe(Token(), [this] { Say("show"); });
    ObserveHide.Subscribe(Token(), [this] { Say("hide"); });
    ObserveShowImmediately.Subscribe(Token(), [this] { Say("showNow"); });
    ObserveHideImmediately.Subscribe(Token(), [this] { Say("hideNow"); });
    OnClickEvent.Subscribe(Token(), [this] { Say("click"); });
    OnClickFailEvent.Subscribe(Token(), [this] { Say("refused"); });
  }
  // Both hooks before a change write the same word, and so do both after it; the events around
  // them tell a show from a hide.
  void OnBeforeShow() override { ClickableView::OnBeforeShow(), Say("before"); }
  void OnBeforeHide() override { ClickableView::OnBeforeHide(), Say("before"); }
  void OnAfterShow() override { Say("after"); }
  void OnAfterHide() override { Say("after"); }
};
static const NamedComponent<Teller> teller("Test.Teller");

// Inside this namespace the fixture hides the component of the same name, which is therefore
// written Vadirivu::View below.
struct View : UiTest {
  Teller& view = Clone<Teller>(R"({ "components": {
    "Rectangle": { "size": [200, 100] }, "Image": { "takesTouches": true },
    "Test.Teller": { "show": [{ "kind": "FadeTo", "value": 1, "seconds": 0.5 }], "hide": [{ "kind": "FadeTo", "value": 0, "seconds": 0.5 }],
                     "attention": [{ "kind": "PunchScale", "value": 0.5, "seconds": 0.2 }] } } })");
  View() { view.Init(); }
  float Alpha() const { return view.CG->alpha; }
};

TEST_F(View, SwallowsTouchesUntilItIsAwake) {
  auto& late = Clone<Teller>(
      R"({ "components": { "Rectangle": { "size": [200, 100] }, "Image": { "takesTouches": true },
                                                  "Test.Teller": { "wakesAfter": 0.5 } } })");
  late.Init();
  view.ShowImmediately();  // below it
  // Twice, as it must fall asleep anew with each show.
  for (int time = 0; time < 2; ++time) {
    late.ShowImmediately();
    Pass(0.3f);
    view.Take(), late.Take();
    Tap(late.Object());
    Engine::Input::Get().Press(0, {270, 480});  // and lifted when it is awake
    Pass(0.3f);
    Engine::Input::Get().Release(0);
    Pass(0.05f);
    // Both records are joined, because a touch that is swallowed must not reach the view below
    // either.
    EXPECT_EQ(late.Take() + view.Take(), "");
    Tap(late.Object());
    EXPECT_EQ(late.Take(), "click+ ");
    late.HideImmediately();
  }
}

TEST_F(View, WhatCostsSomethingHearsNoTapsThatGoOnFromBeforeItCame) {
  constexpr Vector2 onIt(270, 480), elsewhere(20, 900);
  // Takes 0.05 s of its own, so after a pause of 0.6 s there are 0.65 s from press to press. That
  // is still too short a rest in the first case, while the calm player's 0.05 + 0.15 + 0.6 = 0.8 s
  // is enough.
  auto tap = [](const Vector2& place) {
    Engine::Input::Get().Press(0, place);
    Engine::Input::Get().Release(0);
    Pass(0.05f);
  };
  struct Case {
    // "Everywhere" minds taps at any place, "Here" those on the view itself. Once there was a
    // rest, quick taps count too, as the 0.2 s in the second case shows.
    const char *name, *needsRest;
    Vector2 before;             // where a finger taps 0.2 s before it comes
    std::vector<float> pauses;  // before each tap on it
    int clicks;
  };
  for (auto& [name, needsRest, before, pauses, clicks] : std::initializer_list<Case>{
           {"a row from before", "Everywhere", elsewhere, {0.4f, 0.5f, 0.6f, 0.4f}, 0},
           {"until it has paused", "Everywhere", elsewhere, {0.4f, 0.8f, 0.2f}, 2},
           {"a calm player", "Everywhere", onIt, {0.6f, 1.1f, 1.4f}, 3},
           {"beside a board all others", "Here", elsewhere, {0.4f, 0.4f}, 2},
           {"but not a row on it", "Here", onIt, {0.4f, 0.4f, 0.8f}, 1}}) {
    auto& costly = Clone<Teller>(fmt::format(
        R"({{ "components": {{ "Rectangle": {{ "size": [200, 100] }}, "Image": {{ "takesTouches": true }},
                                           "Test.Teller": {{ "needsRest": "{}" }} }} }})",
        needsRest));
    costly.Init();
    // Ends the row of taps of the case before.
    Pass(1);
    tap(before);
    Pass(0.15f);
    costly.ShowImmediately();
    costly.Take();
    for (float pause : pauses) Pass(pause), tap(onIt);
    std::string expected;
    for (int i = 0; i < clicks; ++i) expected += "click+ ";
    EXPECT_EQ(costly.Take(), expected) << name;
    costly.HideImmediately();
  }
}

TEST_F(View, ATouchThatBeganBeforeItCameBackDoesNothing) {
  view.ShowImmediately();
  Pass(0.1f);
  view.Hide();
  Pass(0.1f);
  // The press falls into the hide and the release into the next show, and the two must not make a
  // click together.
  Engine::Input::Get().Press(0, {270, 480});
  Pass(0.1f);
  view.Show();
  view.Take();
  Engine::Input::Get().Release(0);
  Pass(0.1f);
  EXPECT_EQ(view.Take(), "");
  Tap(view.Object());
  EXPECT_EQ(view.Take(), "click+ ");
}

TEST_F(View, KeepsTheOrderOfItsEvents) {
  // This comes from Init: the object begins active and is switched off before HideEnded.
  EXPECT_EQ(view.Take(), "before+ HideStarted+ hideNow+ HideEnded- after- ");
  EXPECT_FALSE(view.Object().IsActive());

  auto show = view.Show();
  EXPECT_EQ(view.Take(), "before- ShowStarted+ show+ ");
  // A second call while the show runs gives back the same motion and raises no further events.
  EXPECT_EQ(view.Show(), show);
  Pass(0.6f);
  EXPECT_EQ(view.Take(), "ShowEnded+ after+ ");
  EXPECT_EQ(Alpha(), 1);

  view.Hide().OnComplete([this] { view.told += "mine "; });
  EXPECT_EQ(view.Take(), "before+ HideStarted+ hide+ ");
  Pass(0.6f);
  // The caller's callback comes after the view's own end, so it finds the object switched off
  // already.
  EXPECT_EQ(view.Take(), "HideEnded- after- mine ");
  view.Hide().OnComplete([this] { view.told += "again "; });
  Pass(0.1f);
  EXPECT_EQ(view.Take(), "again ") << "hidden already, it is over at once";

  view.ShowImmediately();
  EXPECT_EQ(view.Take(), "before- ShowStarted+ showNow+ ShowEnded+ after+ ");
  view.ShowImmediatelySafe();
  EXPECT_EQ(view.Take(), "");
  view.ShowImmediately();
  EXPECT_EQ(view.Take(), "before+ ShowStarted+ showNow+ ShowEnded+ after+ ");
}

TEST_F(View, TurnsBackHalfway) {
  view.Show();
  Pass(0.25f);
  view.Take();
  view.Hide();
  EXPECT_GT(Alpha(), 0.1f);
  Pass(0.25f);
  view.Show();
  // Neither motion got to its end, so there is no ShowEnded or HideEnded for them, and the object
  // stays active throughout.
  EXPECT_EQ(view.Take(), "before+ HideStarted+ hide+ before+ ShowStarted+ show+ ");
  Pass(0.6f);
  EXPECT_EQ(view.Take(), "ShowEnded+ after+ ");
  view.Hide();
  view.HideImmediately();
  EXPECT_EQ(Alpha(), 0);
  view.Take();
  // The hide that was cut short must not report an end later.
  Pass(1);
  EXPECT_EQ(view.Take(), "");
}

TEST_F(View, NothingMovesOnceItIsDestroyed) {
  view.Show();
  Pass(1);
  view.Object().Destroy();
  view.Take();
  view.Hide();  // as tasks do that end with it
  EXPECT_EQ(view.Take(), "");
  // There is nothing to compare; the time passes so that a motion left running would come to touch
  // the destroyed object.
  Pass(1);
}

TEST_F(View, TakesClicksFromTheStartOfItsShowToTheStartOfItsHide) {
  auto wait = view.AsyncWaitForClick(untilEnd.Token());
  view.Show();
  view.Take();
  Tap(view.Object());
  EXPECT_EQ(view.Take(), "click+ ");
  PassFrame();
  EXPECT_TRUE(wait.IsDone());

  view.SetInteractable(false);
  Tap(view.Object());
  EXPECT_EQ(view.Take(), "refused+ ");
  view.SetInteractable(true);
  view.Hide();
  view.Take();
  auto next = view.AsyncWaitForClick(untilEnd.Token());
  Tap(view.Object());
  EXPECT_EQ(view.Take(), "refused+ ");
  EXPECT_FALSE(next.IsDone());

  // This removes Teller's own subscription as well, hence the empty record for a refused tap.
  view.RemoveAllOnClickFailEvents();
  Tap(view.Object());
  EXPECT_EQ(view.Take(), "");
}

TEST_F(View, AScreenThatHasLostItsLastButtonLeadsOn) {
  auto& lost = None<ClickableView>();
  // The last button decides: if that one is lost, the wait ends by itself, but with a lost one
  // before it a click is still needed.
  auto stuck = UIHelper::AsyncWaitForClick(untilEnd.Token(), view, lost);
  auto whole = UIHelper::AsyncWaitForClick(untilEnd.Token(), lost, view);
  Pass(9);
  EXPECT_TRUE(stuck.IsDone());
  EXPECT_FALSE(whole.IsDone());
}

TEST_F(View, AMotionOfALostPartLeavesTheWholeAsItIs) {
  // The flag is static and would hold for later reading too, so it is set just around this clone.
  // The target "Lost" does not exist, and its scale of 0 must not fall on the whole instead.
  Engine::DataReader::isForgiving = true;
  auto& whole = Clone<Vadirivu::View>(R"({ "name": "Whole", "components": { "Rectangle": {}, "View": {
    "show": [{ "kind": "ScaleTo", "target": "Lost", "value": 0, "seconds": 0 }] } } })");
  Engine::DataReader::isForgiving = false;
  whole.Init();
  whole.ShowImmediately();
  EXPECT_EQ(whole.Object().transform.LocalScale(), Vector3(1));
}

TEST_F(View, PlaysAttentionSoOften) {
  view.ShowImmediately();
  auto& scale = view.Object().transform;
  // Counts frames until the scale has been 1 for three in a row, since a punch may pass through 1
  // on its way. Six frames make a tenth: three plays of 0.2 s are 36 frames, with the still ones
  // 39, and (39 + 2) / 6 = 6. Without a play it is (3 + 2) / 6 = 0. A loop that does not end is
  // given up after some 200 frames.
  auto playsFor = [&] {  // in tenths of a second
    int frames = 0;
    for (int still = 0; still < 3; ++frames) {
      PassFrame();
      still = scale.LocalScale() == Vector3(1) ? still + 1 : 0;
      if (frames > 200) break;
    }
    return (frames + 2) / 6;
  };
  view.EnableAttention(3);
  EXPECT_NEAR(playsFor(), 6, 1);
  view.EnableAttention(0);
  EXPECT_NEAR(playsFor(), 0, 1);
  view.EnableAttention(1);
  EXPECT_NEAR(playsFor(), 2, 1) << "a loop that ended at once must not block the next one";
  view.EnableAttention(-1);
  // 5.5 plays of 0.2 s, so that the look falls into the middle of a punch.
  Pass(1.1f);
  EXPECT_NE(scale.LocalScale(), Vector3(1));
  view.DisableAttention();
  EXPECT_EQ(playsFor(), 0);
  view.CanPlayAttention = false;
  view.EnableAttention(2);
  EXPECT_EQ(playsFor(), 0);
}

TEST_F(View, AttentionWithoutAMotionLeavesTheFrame) {
  auto& still = Clone<Vadirivu::View>(R"({ "components": { "Rectangle": {}, "View": {} } })");
  still.Init();
  // Endless rounds that take no time would never leave the frame, and Pass would not return.
  still.EnableAttention(-1);
  Pass(0.1f);
  still.Object().Destroy();
  Pass(0.1f);
}

struct Mover final : Engine::Component {
  ToolKit::Motion motion;
  FIELDS(motion)
};
static const NamedComponent<Mover> mover("Test.Mover");

TEST_F(View, StepsOfAMotionFollowJoinAndReturn) {
  auto& object = scene->Root().AddChild("moved");
  auto& transform = object.transform;
  auto& motion = Clone<Mover>(R"({ "components": { "Test.Mover": { "motion": [
    { "kind": "ScaleTo", "value": 0.5, "seconds": 0 },
    { "kind": "LocalMoveTo", "value": [10, 0], "seconds": 1, "ease": "Linear" },
    { "kind": "ScaleTo", "value": 1.5, "seconds": 1, "ease": "Linear", "order": "Join" },
    { "kind": "LocalMoveBy", "value": [0, 5], "seconds": 1, "ease": "Linear" }] } } })")
                     .motion;
  motion.Start(ToolKit::MotionTarget(transform));
  EXPECT_EQ(transform.LocalScale().x, 0.5f) << "what takes no time comes at once";
  Pass(0.5f);
  // Halfway through the move from 0 to 10, with the joined scaling halfway from 0.5 to 1.5.
  EXPECT_NEAR(transform.LocalPosition().x, 5, 0.2);
  EXPECT_NEAR(transform.LocalScale().x, 1, 0.02);
  // 2.1 s in all: the two joined steps take 1 s together, and LocalMoveBy takes another, adding 5
  // to where they ended.
  Pass(1.6f);
  EXPECT_LT(glm::distance(transform.LocalPosition(), Vector3(10, 5, 0)), 0.001f);
  transform.SetLocalPosition({0, 0, 0});
  motion.Apply(ToolKit::MotionTarget(transform));
  EXPECT_EQ(transform.LocalPosition(), Vector3(10, 5, 0));
  EXPECT_EQ(transform.LocalScale().x, 1.5f);
}

TEST_F(View, AnEndlessMotionBeginsWhereItEnds) {
  auto& transform = scene->Root().AddChild("moved").transform;
  ToolKit::Motion motion;
  motion.loops = -1;
  motion.steps = {{.kind = ToolKit::MotionKind::LocalMoveBy, .value = {0, 9, 0}, .seconds = 1},
                  {.kind = ToolKit::MotionKind::LocalMoveBy, .value = {0, -9, 0}, .seconds = 1}};
  auto bob = motion.Start(ToolKit::MotionTarget(transform));
  EXPECT_EQ(transform.LocalPosition().y, 0) << "what is added has no end of its own";
  auto wait = ToolKit::AsyncWaitForCompletionV2(bob, untilEnd.Token());
  // The motion would go on without end, so cancelling is what ends the wait, and it must do so
  // without an exception.
  untilEnd.Cancel();
  Pass(0.1f);
  EXPECT_TRUE(wait.IsDone());
  EXPECT_NO_THROW(wait.await_resume());
  motion.steps.back() = {.kind = ToolKit::MotionKind::ScaleTo, .value = Vector3(2), .seconds = 1};
  motion.Start(ToolKit::MotionTarget(transform));
  // ScaleTo has an end of its own, and an endless motion takes it on at once, before time passes.
  EXPECT_EQ(transform.LocalScale().x, 2);
}

/// Played or put there at once: that must be the same.
TEST_F(View, EveryMotionEndsWhereItPutsThings) {
  // The parent is moved, turned and scaled, so that a mix-up of local and world values shows.
  auto& root = Clone(
      R"({ "position": [5, 0, 0], "rotation": [0, 0, 30], "scale": [2, 2, 2], "components": { "Rectangle": {} }, "children": [
    { "name": "Point", "position": [3, 4, 0] },
    { "name": "Played", "position": [1, 2, 0], "rotation": [10, 20, 0], "components": { "Rectangle": {}, "CanvasGroup": { "alpha": 0.5 } } },
    { "name": "Put", "position": [1, 2, 0], "rotation": [10, 20, 0], "components": { "Rectangle": {}, "CanvasGroup": { "alpha": 0.5 } } }] })");
  auto &played = *root.Find("Played"), &put = *root.Find("Put");
  using ToolKit::MotionKind;
  // Runs through the kinds numbered below Wait, so a new kind is tested here if it stands before
  // it. Nothing is reset in between: both objects start each kind from where the last one left
  // them.
  for (int kind = 0; kind < static_cast<int>(MotionKind::Wait); ++kind) {
    ToolKit::MotionStep step;
    step.kind = static_cast<MotionKind>(kind);
    step.value = {40, 20, 10};
    step.point = root.Find("Point")->transform;
    ToolKit::MotionTarget onPlayed(played.transform), onPut(put.transform);
    // No seconds are set for the step, so the 0.4 s must outlast its default.
    step.Start(onPlayed);
    Pass(0.4f);
    step.Apply(onPut);
    auto name = fmt::format("kind {}", kind);
    EXPECT_LT(glm::distance(played.transform.Position(), put.transform.Position()), 0.01f) << name;
    EXPECT_LT(glm::distance(played.transform.LocalScale(), put.transform.LocalScale()), 0.01f) << name;
    // A quaternion and its negative are the same rotation, hence the absolute value.
    EXPECT_GT(std::abs(glm::dot(played.transform.Rotation(), put.transform.Rotation())), 0.9999f) << name;
    EXPECT_FLOAT_EQ(played.Get<Engine::CanvasGroup>().alpha, put.Get<Engine::CanvasGroup>().alpha) << name;
    EXPECT_EQ(played.Get<Engine::Rectangle>().Size(), put.Get<Engine::Rectangle>().Size()) << name;
  }
}

TEST_F(View, ASwitchEntersItsFirstStateAndTurnsBackHalfway) {
  auto& button = Clone<SwitchButton>(R"({ "components": { "Rectangle": {}, "Image": { "takesTouches": true },
    "SwitchButton": { "isOn": true, "switchOn": { "Default": [{ "kind": "LocalMoveTo", "target": "Knob", "value": [30, 0], "seconds": 0.6 }] },
                      "switchOff": { "Default": [{ "kind": "LocalMoveTo", "target": "Knob", "value": [-30, 0], "seconds": 0.6 }] } } },
    "children": [{ "name": "Knob" }] })");
  std::string told;
  button.Switched.Subscribe(button.Token(), [&](bool isOn) { told += isOn ? "on " : "off "; });
  button.OnEnded.Subscribe(button.Token(), [&] { told += "onEnded "; });
  button.OffEnded.Subscribe(button.Token(), [&] { told += "offEnded "; });
  button.Init();
  auto& knob = button.Object().Find("Knob")->transform;
  // Init reports the first state and puts the knob there at once, but without the event for an
  // ended motion.
  EXPECT_EQ(std::exchange(told, {}), "on ");
  EXPECT_EQ(knob.LocalPosition().x, 30);
  button.ShowImmediately();
  Pass(0.35f);
  Tap(button.Object());
  Tap(button.Object());
  EXPECT_EQ(std::exchange(told, {}), "off ") << "a double click is one";
  Pass(0.35f);
  // The way off takes 0.6 s and is little more than half done, so it is broken off and offEnded is
  // not told.
  Tap(button.Object());
  Pass(0.7f);
  EXPECT_EQ(std::exchange(told, {}), "on onEnded ");
  button.SetupSwitchState(true);
  EXPECT_EQ(told, "");
  // A new state is told and the knob placed without playing, whereas the same state again told
  // nothing.
  button.SetupSwitchState(false);
  EXPECT_EQ(told, "off ");
  EXPECT_EQ(knob.LocalPosition().x, -30);
}

}  // namespace Vadirivu::ViewTest
