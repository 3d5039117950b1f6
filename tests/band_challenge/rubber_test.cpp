/*
 * Checks that a band follows the skin worn for its colour, and that layers over one material
 * property are settled by their priority. The first test changes the wardrobe under a living band,
 * the second switches two layers on and off and reads what the renderer shows.
 */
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
  // The 5 belongs to blue, and this band is red.
  EXPECT_EQ(band.GetSkin(), 2);
  // The band has to follow without another SetSkin.
  Wardrobe::Wear(CollectionType::Red, 0);
  EXPECT_EQ(band.GetSkin(), 0);
}

/// Several effects share one property: the most important one is seen, and then what others have, too.
TEST_F(UiTest, TheHighestLayerOfAMaterialIsSeen) {
  auto& view = Clone<Engine::MeshRenderer>(
      R"({ "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball" }] }, "material": { "shader": "shaders/toon.json" } } } })");
  Ref shown = view;
  PropertyLayers layers(shown);
  int glow = Engine::PropertyId("_Glow"), cleared = 0;
  CancellationSource until;
  layers.PropertyCleared.Subscribe(until.Token(), [&](int property) { cleared += property == glow; });
  auto seen = [&] { return view.ShownMaterial().GetFloat(glow); };

  auto &low = layers.Add<float>("_Glow", 1), &high = layers.Add<float>("_Glow", 5);
  EXPECT_EQ(&view.ShownMaterial(), &*view.SharedMaterial()) << "nothing has changed yet";
  high.SetActive(false);
  low.Set(0.25f);
  high.Set(0.75f);
  EXPECT_EQ(seen(), 0.25f) << "a value alone doesn't switch it on";
  high.SetActive(true);
  low.Set(0.5f);
  EXPECT_EQ(seen(), 0.75f);
  high.Dispose();
  // The low layer has kept the 0.5 it got while it was covered. The property is cleared only when
  // no layer is active any more.
  EXPECT_EQ(seen(), 0.5f);
  EXPECT_EQ(cleared, 0);
  low.SetActive(false);
  EXPECT_EQ(cleared, 1);
  EXPECT_EQ(&view.ShownMaterial(), &*view.SharedMaterial());
  EXPECT_EQ(low.InitialValue(), seen());
}

}  // namespace Vadirivu::RubberChallenge
