/*
 * Plays a small level through: a lower band that is let go too early catches on the higher one, is
 * pulled home, and then both leave in the right order into holes. Afterwards one of the bands is
 * reset and played again on new pins, which shows that nothing of the first level clings to it.
 */
#include "board.h"
#include "puzzle/board/zone/zone.h"

namespace Vadirivu::VodavaVozazu::BoardTest {

/// From the first tap to the last band, by touches alone.
TEST_F(Board, TwoCrossingBandsAreFreedInTheRightOrder) {
  for (int id : {1, 2}) {
    auto& hole = Template<Zone::IProcessor>("puzzle/board/zone/black-hole.json").Clone(scene.Root());
    hole.Init({ZoneType::BlackHole});
    hole.SetID(id);
    hole.Activate();
    hole.SetPosition(OnBoard(id == 1 ? Vector2(5, 0) : Vector2(0, -5)));
    hole.SetSize({1, 1});
  }
  auto &left = AddPin(1, {-2, 0}), &right = AddPin(2, {2, 0}), &top = AddPin(3, {0, 2}),
       &bottom = AddPin(4, {0, -2});
  auto &lower = AddBand(1, 0, {&left, &right}), &higher = AddBand(2, 1, {&top, &bottom});

  Tap({-2, 0});
  Wait(30);
  EXPECT_TRUE(higher.provider->IsLocked());
  EXPECT_TRUE(higher.animator->vibration->IsPlaying());
  // The width of the hook is -hook.z, the reverse of OnBoard.
  Vector3 hook = left.Connectors()[0]->point->Position();
  Tap({0, 2});
  WaitSeconds(1);
  EXPECT_EQ(higher.path->GetActivePointsCount(), 2) << "it holds the other one";

  Press({-hook.z, 0});
  // Small steps lead it along its line to just before its pin at -2.
  for (float x = -hook.z; x > -1.8f; x -= 0.2f) Drag({x, 0});
  Release();
  WaitSeconds(0.3f);
  // The higher band has to go first, or the lower one would catch on it again.
  for (auto& [band, place] : {std::pair(&higher, Vector2(0, 2)), {&lower, Vector2(-2, 0)}}) {
    Tap(place);
    WaitSeconds(1.2f);
    EXPECT_FALSE(band->HasActivePoints());
    EXPECT_TRUE(band->provider->IsCollected());
    EXPECT_FALSE(band->view->Object().IsActive()) << "swallowed";
  }

  // Another level uses the same band.
  RemoveAll();
  lower.Reset();
  lower.SetID(3);
  for (auto& place : {Vector2(-1, 0), Vector2(1, 0), Vector2(0, 2)})
    AddPin(static_cast<int>(place.x) + 10, place).TryRegister(lower, 0);
  lower.animator->main->ShowImmediately();
  Wait(2);
  EXPECT_FALSE(lower.provider->IsCollected());
  EXPECT_TRUE(lower.view->IsViewType(Rubber::View::RubberViewType::Optimised));
  // Being swallowed must leave no trace in the scale of the reused view.
  EXPECT_NEAR(lower.view->material->Root().Scale().x, 1, 1e-4f);
  // Two taps are enough for three pins: the last point doesn't stay behind alone.
  for (auto& place : {Vector2(0, 2), Vector2(1, 0)}) {
    Tap(place);
    WaitSeconds(1);
  }
  EXPECT_FALSE(lower.HasActivePoints());
}

}  // namespace Vadirivu::VodavaVozazu::BoardTest
