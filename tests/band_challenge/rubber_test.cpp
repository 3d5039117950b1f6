#include "band_challenge/rubber/rubber.h"

#include "../ui/fixture.h"
#include "engine/platform/preferences.h"
#include "services/progress/wardrobe.h"
#include "services/saving/saver.h"

namespace Vadirivu::RubberChallenge {

TEST_F(UiTest, CarriedBandsWearWhatThePlayerChooses) {
  Engine::Preferences::Get().Open("");
  auto& saver = Clone<Shared::Saver::IProcessor>(R"({ "components": { "Saver": {} } })");
  saver.Init();
  SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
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
