/*
 * Checks number counters, progress bars and label texts on objects cloned from UI templates into
 * the test scene. Time moves on only through Pass and PassFrame, so a test can stop halfway
 * through an animation and compare the value already set with what is seen. The layout and flight
 * tests go through a whole UIMain, which must be initialised before its HUD is asked for.
 */
#include "ui/widgets/counters.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/widgets/progress_bars.h"

namespace Vadirivu::CountersTest {

constexpr int most = std::numeric_limits<int>::max();

struct Counters : UiTest {
  UniversalCounter& counter = Template<UniversalCounter>("ui/counter.json").Clone(scene->Root());
  const std::string& Text() const { return counter.Object().Find("Number")->Get<Engine::Label>().text; }
};

TEST_F(Counters, StayWithinTheirEnds) {
  // A maximum of -1 means no upper limit of its own. Adding 5 to most - 2 would overflow, so the
  // sum must stop at most.
  counter.SetupMax(-1).SetupStart(most - 2);
  counter.Add(5);
  EXPECT_EQ(counter.Value(), most);
  // A start below zero is shown as it is; only the next Add brings the value up to the lower end,
  // 0.
  counter.SetupMax(10).SetupStart(-5);
  EXPECT_EQ(Text(), "-5");
  counter.Add();
  EXPECT_EQ(counter.Value(), 0);
  counter.UpdateV(2);
  // Subtracting more than is there is refused as a whole: 2 stays 2 and does not drop to 0.
  EXPECT_FALSE(counter.Subtract(3));
  EXPECT_EQ(counter.Value(), 2);
  EXPECT_TRUE(counter.Subtract(2));
  EXPECT_EQ(counter.Value(), 0);
  // The second argument is the new maximum, so 50 is cut to 20.
  counter.UpdateV(50, 20);
  EXPECT_EQ(counter.Value(), 20);
  counter.SetupShowMax(true).SetupPrefix("CHALLENGE", true);
  EXPECT_EQ(Text(), "CHALLENGE 20/20");
}

/// The first visible one stands where the gems stood at first, each other one below the one before.
TEST_F(Counters, StandOneBelowTheOther) {
  auto& ui = Template<UIMain>("ui/root.json").Clone(scene->Root());
  ui.Init();
  auto& hud = ui.GetWindow<HUD>();
  auto &gems = hud.GemCounter(), &dollars = hud.dollarsCounterContainer->Counter(),
       &hammers = hud.hammersCounterContainer->Counter();
  auto start = gems.Rect->AnchoredPosition();
  // Counts steps of 130 downwards from where the gems stood before anything was shown; rounding
  // swallows small offsets.
  auto row = [&](View& view) { return std::lround((start.y - view.Rect->AnchoredPosition().y) / 130); };
  dollars.Show();
  hammers.Show();
  EXPECT_EQ(row(dollars), 0);
  EXPECT_EQ(row(hammers), 1);
  gems.Show();
  EXPECT_EQ(row(gems), 0);
  EXPECT_EQ(row(dollars), 1);
  EXPECT_EQ(row(hammers), 2);
  dollars.Hide();
  EXPECT_EQ(row(hammers), 2) << "not before it has gone";
  Pass(0.5f);
  EXPECT_EQ(row(hammers), 1);
  // Side by side, the counters share one height, so their rows become equal once the layout has
  // had some frames.
  hud.countersLayoutGroup->isVertical = false;
  Pass(0.1f);
  EXPECT_EQ(row(hammers), row(gems));
}

TEST_F(Counters, GemsLandOnTheirCounterThoughItMoves) {
  auto& ui = Template<UIMain>("ui/root.json").Clone(scene->Root());
  ui.Init();
  auto& hud = ui.GetWindow<HUD>();
  auto& hammers = hud.hammersCounterContainer->Counter();
  hud.countersLayoutGroup->isVertical = false;
  hud.GemCounter().ShowImmediately();
  hammers.ShowImmediately();
  Pass(0.1f);
  auto flight = hud.gemsTransporter->TransportGem(false);
  auto& gem = *hud.gemsTransporter->Object().Children().back();
  Pass(0.45f);
  auto& goal = hud.SourceGemCounter().Icon();
  auto before = goal.Position();
  // In a horizontal layout this shifts the gem counter in mid-flight. The check for more than 100
  // below proves that the goal really moved.
  hammers.HideImmediately();
  Vector3 last{0};
  // The position is read before each frame, so the last one is from just before landing; hence the
  // tolerance of 25.
  for (int i = 0; i < 60 && flight.IsAlive(); ++i) last = gem.transform.Position(), PassFrame();
  EXPECT_FALSE(flight.IsAlive());
  EXPECT_GT(glm::distance(goal.Position(), before), 100);
  EXPECT_LT(glm::distance(goal.Position(), last), 25);
}

TEST_F(Counters, BarsTellTheirTargetAndShowTheWay) {
  auto& bar = Template<ImageProgressBar>("ui/progress-bar.json").Clone(scene->Root());
  auto& text = bar.Object().Find("Text")->Get<Engine::Label>().text;
  using enum Engine::Ease;
  bar.SetMultiplier(12);
  // The target 1.7 is cut to 1 and Value tells it at once, while ViewValue and the text follow the
  // animation: 0.5 * 12 gives "6/12".
  bar.SetValue(1.7f, 1, Linear);
  EXPECT_EQ(bar.Value(), 1);
  Pass(0.5f);
  EXPECT_NEAR(bar.ViewValue(), 0.5f, 0.02f);
  EXPECT_EQ(text, "6/12");
  bar.SetValue(0, 1, Linear);
  PassFrame();
  EXPECT_NEAR(bar.ViewValue(), 0.5f, 0.04f) << "from what is seen";
  bar.SetValue(0.5f, 1, Linear, false);
  PassFrame();
  EXPECT_NEAR(bar.ViewValue(), 0, 0.02f) << "from the target before";
  // The way of 0.5 and the 2 give 0.5 * 2 = 1 second; dividing would give 0.25.
  EXPECT_NEAR(bar.SetValueFromTo_Speed(0.2f, 0.7f, 2).Duration(), 1, 1e-5f);
  bar.FinishAnimationsImmediately();
  EXPECT_NEAR(bar.ViewValue(), 0.7f, 1e-5f);
}

TEST_F(Counters, ATextIsWrittenBeforeItIsSeen) {
  auto& text = Clone<UITextComponent>(
      R"({ "active": false, "components": { "Label": { "text": "7/12" }, "UITextComponent": {} } })");
  text.SetText("0/1");
  EXPECT_EQ(text.Object().Get<Engine::Label>().text, "0/1");
}

TEST_F(Counters, TextsHaveWordsRoundThem) {
  auto& object = scene->Root().AddChild("text");
  LabelWrapper text(object.Add<Engine::Label>());
  text.SetPrefix("x");
  text.SetPostfix("!");
  struct Case {
    std::function<void()> write;
    const char* expected;
  };
  // One text object serves all cases, so the prefix and postfix stay set throughout. Passing false
  // to SetText drops the prefix only, raw numbers take neither, and 3907 seconds are 1 * 3600 + 5
  // * 60 + 7.
  for (auto& [write, expected] : std::vector<Case>{
           {[&] { text.SetText("a"); }, "xa!"},
           {[&] { text.SetText("a", false); }, "a!"},
           {[&] { text.SetRawNumber(1234567); }, "1234567"},
           {[&] { text.SetRawNumber(12345678); }, "1.234568E+07"},
           {[&] { text.SetRawNumber(0.5); }, "0.5"},
           {[&] { text.SetNumberWithSign(0); }, "x+0!"},
           {[&] { text.SetNumberWithSign(-3); }, "x-3!"},
           {[&] { text.SetTime(TimeSpan(75), {true, false, false, true}, false, false); }, "15"},
           {[&] { text.SetTime(TimeSpan(3907), {}, false, false); }, "01:05:07"},
           {[&] { text.Clear(); }, ""}}) {
    write();
    EXPECT_EQ(text.Text(), expected);
  }
}

}  // namespace Vadirivu::CountersTest
