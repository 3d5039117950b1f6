/*
 * Sets the game's clock by hand and checks that it advances with the frames and that a saved time
 * stays the same moment when the offset from UTC changes.
 */
#include "engine/platform/local_time.h"

#include <gtest/gtest.h>

#include "engine/core/frame_loop.h"

namespace Engine {

TEST(LocalTime, GoesOnWithTheGameOnceItIsSet) {
  auto evening = LocalTime::Of(2024, 2, 28, 23, 59, 50);
  SetClock(evening);
  EXPECT_EQ(LocalTime::Now(), evening);
  // Ten seconds past midnight, on the leap day.
  FrameLoop::Get().RunFrame(20);
  EXPECT_EQ(LocalTime::Now().Midnight(), LocalTime::Of(2024, 2, 29));
  EXPECT_NEAR(LocalTime::Now().SecondsSince(evening), 20, 1e-4);
  ResetClock();
  EXPECT_GT(LocalTime::Now(), LocalTime::Of(2025, 1, 1));
}

TEST(LocalTime, IsSavedAsTheSameMoment) {
  EXPECT_EQ(LocalTime::Of(1, 1, 1).ticks, 0);
  auto noon = LocalTime::Of(2024, 6, 1, 12);
  SetClock(noon, 2);
  auto saved = noon.ToSaved();
  EXPECT_EQ(LocalTime::FromSaved(saved), noon);
  // Noon at +2 is 10:00 UTC, which is 5:00 at -5.
  SetClock(noon, -5);  // after a journey
  EXPECT_EQ(LocalTime::FromSaved(saved), LocalTime::Of(2024, 6, 1, 5));
  EXPECT_EQ(LocalTime::FromSaved(0), LocalTime());
  EXPECT_EQ(LocalTime::FromSaved(0x3fffffffffffffff), std::nullopt);
  ResetClock();
}

}  // namespace Engine
