/*
 * Plays visits to the shop by clicking named buttons while its loop runs, then checks gems, owned
 * skins and worn skins. Loops are ended by failure, by Kill or by the close button, and a purchase
 * has to hold in the first two cases. A level is loaded first, since a chosen skin must also
 * appear on its board.
 */
#include "../rewards/fixture.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"

namespace Vadirivu::VodavaVozazu::Test {

using enum Wardrobe::CollectionType;

struct Visit : Screens {
  Visit() : Screens(R"({ "template": "shop/screens.json" },)", R"({ "template": "shop/shop.json" })") {}
  // Skin 0 isn't counted, so the result is what was gained.
  static int Owned() {
    int count = 0;
    for (auto& skin : Tornquil::Shop::SkinCollections::Of(Red).skins)
      count += skin.id > 0 && Wardrobe::Has(Red, skin.id);
    return count;
  }
};

TEST_F(Visit, WhatIsPaidIsOwnedHoweverItEnds) {
  Load("crossed");
  Purse::Set(Currency::Gems, 700);
  auto run = Loop("Shop").AsyncRun();
  Wait(1);
  Click("Shop/SkinShop/Safe/Bottom/BuyButton");
  EXPECT_EQ(Purse::Get(Currency::Gems), 400);
  EXPECT_EQ(Owned(), 1);
  // The visit fails right after 300 of the 700 gems were paid.
  Loop("Shop").Fail();
  Wait(1);
  EXPECT_TRUE(run.IsDone());

  run = Loop("Shop").AsyncRun();
  Wait(1);
  Click("Shop/SkinShop/Safe/Panel/Tabs/Tab2");
  Click("Shop/SkinShop/Safe/Bottom/AdButton");
  // The game ends during the ad purchase on the yellow tab; the red skins and the gems must not
  // change.
  Kill();
  EXPECT_EQ(Purse::Get(Currency::Gems), 400);
  EXPECT_EQ(Owned(), 1);
  EXPECT_NE(Wardrobe::Worn(Yellow), 0) << "the tabs can be used again";
}

TEST_F(Visit, ChangesNothingByItself) {
  Load("crossed");
  Wardrobe::Unlock(Red, 5);
  // The skin unlocked last is the one worn, so opening the shop must leave 3 in place, not 5.
  Wardrobe::Unlock(Red, 3);
  auto run = Loop("Shop").AsyncRun();
  Wait(1);
  EXPECT_EQ(Wardrobe::Worn(Red), 3);
  auto band = std::ranges::find_if(level->rubbers, [](auto& rubber) {
    return rubber->view->collection->GetID() == static_cast<int>(Red);
  });
  ASSERT_NE(band, level->rubbers.end());
  Click("Shop/SkinShop/Safe/Panel/Pages/Page1/Items/Skin5");
  EXPECT_EQ(Wardrobe::Worn(Red), 5);
  EXPECT_EQ((*band)->view->collection->GetSkinID(), 5) << "and is seen on the board";
  Click("Shop/SkinShop/Safe/Close");
  EXPECT_TRUE(run.IsDone());
}

}  // namespace Vadirivu::VodavaVozazu::Test
