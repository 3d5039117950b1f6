/*
 * Moves two prize widgets through simulated time and compares what they report with where their
 * pictures stand. The wheel is told its stop first and then spun; OnTop reads the slot from the
 * rewards' positions, without asking the widget. The roulette runs until StopRoll, goes on for the
 * slot passes set beforehand and tells its multiplier through OnRouletteStop.
 */
#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/widgets/fortune_wheel.h"
#include "ui/widgets/roulette.h"

namespace Vadirivu::WheelTest {

using Wheels = UiTest;

/// Which slot an eye sees at the pointer.
static int OnTop(const SceneObject& wheel) {
  // Slots are named from 1 but the result counts from 0, so a highest Slot4 gives 3.
  int top = 0;
  float highest = -1e9f;
  for (int i = 0; i < 8; ++i) {
    auto* reward = const_cast<SceneObject&>(wheel).Find(fmt::format("Turning/Slot{}/Reward", i + 1));
    if (auto y = reward->transform.Position().y; y > highest) highest = y, top = i;
  }
  return top;
}

TEST_F(Wheels, AWheelStandsOnTheSlotThatItPays) {
  auto& wheel = Clone<FortuneWheel>(R"({ "template": "ui/wheel.json" })");
  wheel.Init();
  wheel.ShowImmediately();
  int stops = 0;
  wheel.OnWheelSpinStop.Subscribe(wheel.Token(), [&] { ++stops; });
  auto spin = [&] {
    wheel.Spin();
    float seconds = 0;
    for (; wheel.IsRolling() && seconds < 10; seconds += 0.1f) Pass(0.1f);
    return seconds;
  };
  wheel.SetupStopSpinSlotIndex(3);
  // 27 steps are 24 for three rounds of eight slots, and 3 more to reach slot 3.
  EXPECT_NEAR(spin(), 27 * 0.1f, 0.15f);
  EXPECT_EQ(OnTop(wheel.Object()), 3);
  wheel.SetupStopSpinSlotIndex(6);
  wheel.SpinImmediately();
  EXPECT_EQ(OnTop(wheel.Object()), 6);
  for (int stop : {1, 1, 0, 7}) {
    wheel.SetupStopSpinSlotIndex(stop);
    spin();
    EXPECT_EQ(OnTop(wheel.Object()), stop);
    EXPECT_EQ(wheel.CurrentIndex(), stop);
  }
  // One timed spin, one immediate spin and four in the loop: SpinImmediately tells of its stop
  // too.
  EXPECT_EQ(stops, 6);

  wheel.SetupStopSpinSlotIndex(4);
  wheel.Spin();
  Pass(0.7f);
  EXPECT_GT(spin(), 24 * 0.1f) << "it was told again while it turned, and makes all turns anew";
  EXPECT_EQ(OnTop(wheel.Object()), 4);
}

struct Runs : UiTest {
  Roulette& roulette =
      Clone<Roulette>(R"({ "template": "ui/roulette.json", "components": { "Roulette": { "config": {
    "moveBetweenTwoSlotsDuration": 0.1, "slotTimeEnd": 0.1, "rouletteMults": [2, 3, 5, 4, 6] } } } })");
  std::string stops;
  Runs() {
    roulette.Init();
    roulette.ShowImmediately();
    roulette.OnRouletteStop.Subscribe(roulette.Token(),
                                      [this](int times) { stops += fmt::format("x{} ", times); });
  }
  /// Until the pointer has just come to a slot.
  void RunTo(int slot) {
    for (int i = 0; i < 200 && roulette.CurrentSlot() != slot; ++i) PassFrame();
  }
};

TEST_F(Runs, ThePointerTurnsRoundAtTheEnds) {
  roulette.StopRoll();
  EXPECT_EQ(stops, "") << "it doesn't run";
  roulette.Roll();
  std::string way = "0";
  for (int i = 0; i < 60; ++i) {
    PassFrame();
    if (way.back() != '0' + roulette.CurrentSlot()) way += std::to_string(roulette.CurrentSlot());
  }
  EXPECT_EQ(way, "01234321012");
}

TEST_F(Runs, ItStopsSoManySlotsLater) {
  // From slot 3, seven passes go 4, 3, 2, 1, 0, 1, 2, and slot 2 pays 5. From slot 4 one pass
  // turns back to 3, which pays 4.
  struct {
    int touchedAt, passes;
    const char* paid;
  } cases[] = {{1, 0, "x3 "}, {2, 1, "x4 "}, {4, 1, "x4 "}, {3, 7, "x5 "}};
  for (auto& [touchedAt, passes, paid] : cases) {
    stops.clear();
    roulette.Roll();
    RunTo(touchedAt);
    roulette.SetupSlotPassesBeforeStop(passes);
    roulette.StopRoll();
    // A second touch must neither pay again nor lengthen the run.
    roulette.StopRoll();
    if (passes > 0) EXPECT_EQ(stops, "");
    Pass(1.5f);
    EXPECT_EQ(stops, paid) << touchedAt;
    auto& pointer = roulette.Object().Find("Row/Pointer")->Get<Engine::Rectangle>();
    EXPECT_NEAR(pointer.AnchoredPosition().x, -200 + 100 * roulette.CurrentSlot(), 50) << touchedAt;
  }
}

}  // namespace Vadirivu::WheelTest
