/*
 * Builds small widgets from inline JSON, drives them by their calls and by simulated time, and
 * checks what a player would see: fill, text, scale, position or alpha. Pass lets animations move
 * on between two checks, and several tests look at a state halfway as well as at the end, because
 * their rules concern calls that come while something still moves. The pool and the sorter are
 * used directly, on plain views and objects.
 */
#include <gtest/gtest.h>

#include "engine/render/renderer.h"
#include "fixture.h"
#include "ui/views/buttons.h"
#include "ui/views/layouts.h"
#include "ui/views/vertical_layout_sorter.h"
#include "ui/widgets/progress_bars.h"
#include "ui/widgets/sprite_animators.h"

namespace Vadirivu::WidgetsTest {

using Widgets = UiTest;

TEST_F(Widgets, AButtonThatFillsTakesClicksWhenItIsFull) {
  auto& button =
      Clone<FillableButtonView>(R"({ "components": { "Rectangle": {}, "Image": { "takesTouches": true },
    "FillableButtonView": { "fillImage": "Fill", "attention": [{ "kind": "PunchScale", "value": 0.5, "seconds": 0.2 }] } },
    "children": [{ "name": "Fill", "components": { "Rectangle": {}, "Image": { "fill": "FromLeft", "fillAmount": 0 } } }] })");
  button.Init();
  button.ShowImmediately();
  int clicks = 0;
  button.OnClickEvent.Subscribe(button.Token(), [&] { ++clicks; });
  auto& fill = button.Object().Find("Fill")->Get<Engine::Image>();
  auto isCalling = [&] {
    // Looking costs 0.05 s. A punch of 0.2 s is then under way, so the scale differs from 1 while
    // the button calls.
    Pass(0.05f);
    return button.Object().transform.LocalScale().x != 1;
  };
  button.FillUpdate(0, 0.5f);
  Pass(0.6f);
  EXPECT_EQ(fill.FillAmount(), 0.5f);
  Tap(button.Object());
  EXPECT_FALSE(isCalling());
  button.FillUpdate(0.5f, 1);
  EXPECT_TRUE(isCalling());
  Tap(button.Object());
  // One click for two taps: the tap at half fill added none.
  EXPECT_EQ(clicks, 1);
  // Falling below full must end the call and bring the scale back to 1 within 0.05 s.
  button.FillUpdate(1, 0.9f);
  EXPECT_FALSE(isCalling());
}

TEST_F(Widgets, ACounterMovesOnlyItsNumber) {
  auto& counter = Clone<CounterView>(
      R"({ "components": { "Rectangle": {}, "CounterView": { "attentionRect": "Number", "text": "Number",
    "attention": [{ "kind": "PunchScale", "value": 0.5, "seconds": 0.2 }] } },
    "children": [{ "name": "Number", "components": { "Rectangle": {}, "Label": {} } }] })");
  counter.Init();
  counter.ShowImmediately();
  counter.UpdateView(-12);
  Pass(0.05f);
  auto& number = *counter.Object().Find("Number");
  EXPECT_EQ(number.Get<Engine::Label>().text, "-12");
  EXPECT_NE(number.transform.LocalScale().x, 1);
  // attentionRect names the child, so the punch must leave the counter's own scale alone.
  EXPECT_EQ(counter.Object().transform.LocalScale().x, 1);
}

TEST_F(Widgets, ATimerCountsItsLastSecondToTheEnd) {
  auto& timer = Clone<UITimer>(
      R"({ "components": { "Rectangle": {}, "UITimer": { "root": "Root", "number": "Root", "image": "Root/Pie" } },
    "children": [{ "name": "Root", "components": { "Rectangle": {}, "Label": {} }, "children": [
      { "name": "Pie", "components": { "Rectangle": {}, "Image": { "fill": "Clockwise" } } }] }] })");
  timer.Init();
  auto& root = *timer.Object().Find("Root");
  EXPECT_FALSE(root.IsActive());
  timer.ShowImmediately();
  EXPECT_TRUE(root.IsActive());
  // The number is the time left rounded up, so 0.2 s still shows 1, and the fill is left / all:
  // 2.3 / 5 = 0.46. Time beyond the whole is cut to it: 9.5 of 5 shows 5 and a full pie.
  struct {
    float left, all;
    const char* number;
    float fill;
  } cases[] = {{2.3f, 5, "3", 0.46f}, {9.5f, 5, "5", 1}, {0.2f, 5, "1", 0.04f}};
  for (auto& [left, all, number, fill] : cases) {
    timer.SetProgress(left, all);
    EXPECT_EQ(root.Get<Engine::Label>().text, number);
    EXPECT_FLOAT_EQ(root.Find("Pie")->Get<Engine::Image>().FillAmount(), fill);
  }
}

TEST_F(Widgets, ABarIsDrawnInManyWays) {
  auto& both = Clone(R"({ "components": { "Rectangle": {} }, "children": [
    { "name": "Scroll", "components": { "Rectangle": { "size": [200, 20] }, "ScrollProgressBar": { "handle": "Handle" } },
      "children": [{ "name": "Handle", "components": { "Rectangle": { "anchor": "Fill" } } }] },
    { "name": "Slider", "components": { "Rectangle": { "size": [200, 20] }, "ScrollProgressBar": { "handle": "Handle", "isSlider": true } },
      "children": [{ "name": "Handle", "components": { "Rectangle": { "size": [10, 10] } } }] },
    { "name": "Scaled", "components": { "Rectangle": {}, "TransformProgressBar": { "handle": "Handle" } }, "children": [{ "name": "Handle" }] }] })");
  for (auto& child : both.Children()) {
    auto& bar = child->Get<ProgressBarBase>();
    bar.SetValueImmediately(0.25f);
    EXPECT_FLOAT_EQ(bar.ViewValue(), 0.25f) << child->Name();
    // 1.7 is cut to 1. Value() tells the goal at once while ViewValue() follows: after half of a
    // linear second it is 0.25 + 0.75 * 0.5 = 0.625.
    bar.SetValue(1.7f, 1, Engine::Ease::Linear);
    EXPECT_EQ(bar.Value(), 1);
    Pass(0.5f);
    EXPECT_NEAR(bar.ViewValue(), 0.625f, 0.02f) << child->Name();
    bar.FinishAnimationsImmediately();
    EXPECT_EQ(bar.ViewValue(), 1) << child->Name();
    // Back to a quarter for the checks after the loop: a quarter of a bar 200 wide is 50.
    bar.SetValueImmediately(0.25f);
  }
  EXPECT_FLOAT_EQ(both.Find("Scroll/Handle")->Get<Engine::Rectangle>().Width(), 50);
  EXPECT_FLOAT_EQ(both.Find("Scaled/Handle")->transform.LocalScale().x, 0.25f);
}

TEST_F(Widgets, SpritesFadeIn) {
  auto& fade = Clone<Vadirivu::Shared::Animator::IProcessor>(
      R"({ "components": { "SpriteRenderer": {}, "ImageAlphaAnimator": {
    "settings": { "Duration": 0.5 }, "EndValue": 0.8, "sprites": ["."] } } })");
  auto alpha = [&] { return fade.Object().Get<Engine::SpriteRenderer>().GetColor().a; };
  fade.Init();
  EXPECT_EQ(alpha(), 0);
  fade.Play();
  Pass(0.25f);
  auto halfWay = alpha();
  EXPECT_GT(halfWay, 0.2f);
  // Playing again halfway must not jump back to 0. The 0.55 s that follow cover a whole duration
  // of 0.5, whether the fade goes on or starts its time anew.
  fade.Play();
  EXPECT_EQ(alpha(), halfWay);
  Pass(0.55f);
  EXPECT_FLOAT_EQ(alpha(), 0.8f);
  fade.Stop();
  EXPECT_EQ(alpha(), 0);
}

TEST_F(Widgets, PooledViewsAreStartedOnce) {
  ViewPool<Vadirivu::View> views(Template<Vadirivu::View>(Engine::ParseData(
                                     R"({ "components": { "Rectangle": {}, "View": {} } })", "test")),
                                 scene->Root());
  auto& first = views.Pop();
  EXPECT_FALSE(first.Object().IsActive());
  first.ShowImmediately();
  // The first view is still out, so the pool must hand over another. Once pushed back, it is the
  // next to be taken.
  EXPECT_NE(&views.Pop(), &first);
  views.Push(first);
  EXPECT_EQ(&views.Pop(), &first);
  EXPECT_TRUE(first.IsVisible()) << "whoever takes it decides";
}

TEST_F(Widgets, ItemsAreSortedInTheirTime) {
  VerticalLayoutSorter<SceneObject*> sorter;
  auto &root = scene->Root().AddChild("list"), &a = root.AddChild("a"), &b = root.AddChild("b"),
       &c = root.AddChild("c");
  sorter.Setup([&] { return std::vector{&a, &b, &c}; },
               [&](SceneObject* item) { return std::pair(item != &b, &item->transform); });
  sorter.SortImmediately();
  EXPECT_EQ(c.transform.LocalPosition().y, 100);
  sorter.spaceBetween = 50;
  sorter.Sort();
  Pass(0.15f);
  EXPECT_GT(c.transform.LocalPosition().y, 50);
  Pass(0.2f);
  EXPECT_EQ(c.transform.LocalPosition().y, 50);
  EXPECT_EQ(b.transform.LocalPosition().y, 0);
}

}  // namespace Vadirivu::WidgetsTest
