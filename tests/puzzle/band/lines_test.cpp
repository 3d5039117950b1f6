/*
 * Checks what Meets says of a ray and a thick line by walking along the same ray in small steps
 * and measuring with Distance.
 */
#include "puzzle/band/lines.h"

#include <gtest/gtest.h>

namespace Vadirivu::VodavaVozazu::Rubber::Physics {

struct TestLine final : Line {
  int GetID() const override { return 0; }
  int LineIndex() const override { return 0; }
  bool IsBusy() const override { return false; }
  void LockBy(Point::IProcessor&) override {}
  void UnlockBy(Point::IProcessor&) override {}
  void Collide() override {}
};

/// Compared with small steps along the ray.
TEST(Lines, RaysMeetThemWhereTheyBegin) {
  auto& random = Random::Get();
  random.Seed(5);
  auto place = [&] { return Vector2(random.Float(-1, 1), random.Float(-1, 1)); };
  int hits = 0;
  for (int i = 0; i < 4000; ++i) {
    TestLine line;
    line.from = place();
    // Each tenth line has both ends in one place, which tries the case of a line without length.
    line.to = i % 10 == 0 ? line.from : place();
    Vector2 origin = place(), direction = glm::normalize(place());
    // Without a hit, end keeps the full reach, so the walk below covers the whole ray.
    float reach = random.Float(0, 2), end = reach;
    auto hit = Meets(line, origin, direction, reach);
    if (hit) {
      ++hits;
      end = *hit;
      EXPECT_NEAR(Distance(line, origin + direction * end), Line::radius, 1e-3f);
    } else if (Distance(line, origin) < Line::radius) {
      // A ray that begins within the radius is near the line from its first step, so a miss proves
      // nothing.
      continue;
    }
    for (float way = 0; way < end; way += 0.02f)
      ASSERT_GT(Distance(line, origin + direction * way), Line::radius - 1e-3f)
          << i << " at " << way << " of " << end;
  }
  EXPECT_GT(hits, 300);
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
