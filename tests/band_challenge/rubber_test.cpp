#include "band_challenge/rubber/rubber.h"

#include "../saving.h"
#include "../ui/fixture.h"
#include "services/progress/wardrobe.h"

namespace Vadirivu::RubberChallenge {

TEST_F(UiTest, CarriedBandsWearWhatThePlayerChooses) {
  Engine::Preferences::Get().Open("");
  StartSaver(*scene);
  Wardrobe::Unlock(CollectionType::Red, 2);
  auto& band = Clone<Rubber>(R"({ "template": "band_challenge/rubber/rubber.json" })");
  band.SetSkin(CollectionType::Red);
  EXPECT_EQ(band.GetSkin(), 2);
  Wardrobe::Unlock(CollectionType::Blue, 5);
  EXPECT_EQ(band.GetSkin(), 2);
  Wardrobe::Wear(CollectionType::Red, 0);
  EXPECT_EQ(band.GetSkin(), 0);
}

}  // namespace Vadirivu::RubberChallenge
