#include "../../../tools/levels/rules.h"

#include <gmock/gmock.h>

namespace Vadirivu::VodavaVozazu {

using testing::Contains, testing::ElementsAre, testing::IsEmpty;

/// Two bands that cross, the second one above.
static ::LevelText Crossed() {
  ::LevelText level;
  level.pins = {{1, -2, 1.8f}, {2, 2, -1.8f}, {3, 2, 1.8f}, {4, -2, -1.8f}};
  level.bands = {{1, 3, 0, {1, 2}}, {2, 0, 1, {3, 4}}};
  return level;
}

TEST(LevelRules, NameWhatAPlayerWouldStumbleOver) {
  auto complaintsOf = [](auto change) {
    auto level = Crossed();
    change(level);
    return Complaints(level);
  };
  EXPECT_THAT(complaintsOf([](auto&) {}), IsEmpty());
  EXPECT_THAT(complaintsOf([](auto& level) { level.bands[1].layer = 0; }),
              Contains("touch on one layer: bands 1 and 2"));
  EXPECT_THAT(complaintsOf([](auto& level) { level.pins[2].z = 4; }), ElementsAre("off the board: pin 3"));
  EXPECT_THAT(complaintsOf([](auto& level) {
                level.pins.push_back({5, 3.5f, 0});
              }),
              ElementsAre("without a band: pin 5"));
  EXPECT_THAT(complaintsOf([](auto& level) {
                level.blackHoles.push_back({1, 0, 0, 3});
              }),
              ElementsAre("no band can be thrown there: black hole 1"));
  EXPECT_ANY_THROW(complaintsOf([](auto& level) { level.bands[0].pins[0] = 9; }));
}

}  // namespace Vadirivu::VodavaVozazu
