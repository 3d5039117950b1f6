/*
 * Checks which skins of each colour are owned, worn or still to be won, through the static
 * Wardrobe over a saver that the fixture provides. Tests write states either through the Wardrobe
 * or straight into the saver, as an older save would have them, and read a colour back as one
 * short text. One skin per colour is worn at a time, and one that is owned can't be locked again.
 */
#include "services/progress/wardrobe.h"

#include "../saving.h"
#include "services/progress/skins.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

using enum Wardrobe::CollectionType;
using State = Wardrobe::State;

struct WardrobeTest : SavingTest {
  void Save(Wardrobe::CollectionType color, int skin, State state) {
    saver->Serialize(static_cast<int>(state), SaverKeys::GetShopItemStateKey(color, skin));
  }
  static std::string Of(Wardrobe::CollectionType color) {
    std::string states;
    // The number of a state picks its letter, so the letters must keep the order of the enum. S is
    // the worn skin, B one marked LockedByFiller, R one that is ready to unlock. The id of the
    // worn skin follows.
    for (int skin = 0; skin < 6; ++skin) states += "LUSBFR"[static_cast<int>(Wardrobe::Get(color, skin))];
    return states + " " + std::to_string(Wardrobe::Worn(color));
  }
};

TEST_F(WardrobeTest, OneIsWornAndNoneIsLost) {
  std::string told;
  int changes = 0;
  CancellationSource untilEnd;
  Wardrobe::SkinUnlocked.Subscribe(untilEnd.Token(), [&](Wardrobe::CollectionType color, int skin) {
    told += fmt::format("{}:{} ", static_cast<int>(color), skin);
  });
  Wardrobe::SkinWorn.Subscribe(untilEnd.Token(), [&](Wardrobe::CollectionType color, int skin) {
    // Listeners are told after the change, so they may ask the Wardrobe itself.
    EXPECT_EQ(Wardrobe::Worn(color), skin);
    ++changes;
  });
  Wardrobe::Tidy(Red);
  EXPECT_EQ(Of(Red), "SLLLLL 0");
  EXPECT_TRUE(Wardrobe::Unlock(Red, 3));
  // Unlocking also puts the skin on, and the one worn before stays owned.
  EXPECT_EQ(Of(Red), "ULLSLL 3");
  Wardrobe::Wear(Red, 0);
  EXPECT_FALSE(Wardrobe::Unlock(Red, 3)) << "and it isn't put on";
  Wardrobe::Mark(Red, 3, State::LockedByFiller);
  Wardrobe::Mark(Red, 0, State::Locked);
  Wardrobe::Mark(Red, 4, State::LockedByFiller);
  Wardrobe::Mark(Red, 5, State::ReadyToUnlock);
  // Skins 0 and 3 are owned, so marking them as locked changed nothing; 4 and 5 took their marks.
  EXPECT_EQ(Of(Red), "SLLUBR 0");
  EXPECT_FALSE(Wardrobe::Unlock(Red, 5)) << "that is up to the shop";
  Wardrobe::UnlockAll(3);
  EXPECT_EQ(Of(Blue), "ULLSLL 3");
  EXPECT_EQ(told, "0:3 1:3 2:3 3:3 ");
  // Red put on 3 and then 0, and UnlockAll dressed the three other colours. Red owned 3 already,
  // so it is neither told nor changed again.
  EXPECT_EQ(changes, 5);
}

TEST_F(WardrobeTest, OlderSavesWearOneAgain) {
  struct {
    std::vector<int> worn;
    int chosen;  // -1: never told
    const char* tidied;
  } cases[] = {
      {{3, 5}, 3, "ULLSLU 3"}, {{0, 5}, 5, "ULLLLS 5"}, {{0, 5}, -1, "SLLLLU 0"}, {{5}, -1, "ULLLLS 5"}};
  for (auto& [worn, chosen, tidied] : cases) {
    saver->ClearAll();
    for (int skin : worn) Save(Green, skin, State::Selected);
    if (chosen >= 0) saver->Serialize(chosen, SaverKeys::GetCollectionSkinKey(Green));
    Wardrobe::Tidy(Green);
    EXPECT_EQ(Of(Green), tidied);
  }
}

/// Without a look of their own all bands of its colour would look like those of another.
TEST_F(WardrobeTest, ASkinOfAnotherVersionIsNeitherWornNorWon) {
  saver->Serialize(99, SaverKeys::GetCollectionSkinKey(Yellow));
  EXPECT_EQ(Wardrobe::Worn(Yellow), 0);
  EXPECT_FALSE(Wardrobe::Has(Yellow, 99) || Wardrobe::CanWin(Yellow, 99));
}

TEST_F(WardrobeTest, KnowsWhatCanStillBeWon) {
  struct SkinRef {
    Wardrobe::CollectionType Collection;
    int SkinID;
  };
  std::vector<SkinRef> skins{{Red, 1}, {Red, 2}, {Blue, 1}};
  Wardrobe::Unlock(Red, 1);
  Wardrobe::MarkInFiller(Red, 2);
  // The result points into the caller's own list. Skin 2 of Red is in the filler, so it is found
  // only when the second argument is true.
  EXPECT_EQ(Wardrobe::FindLocked(skins), &skins[2]);
  EXPECT_EQ(Wardrobe::FindLocked(skins, true), &skins[1]);
  Wardrobe::Mark(Blue, 1, State::LockedByFiller);
  EXPECT_EQ(Wardrobe::FindLocked(skins), nullptr);
}

TEST(SkinCollections, EveryColourHasTheSameLooks) {
  using namespace Tornquil::Shop;
  for (auto color : allCollections) {
    auto& skins = SkinCollections::Of(color).skins;
    ASSERT_GE(skins.size(), 15u);
    ASSERT_EQ(skins.size(), SkinCollections::Of(Red).skins.size()) << "a new skin goes into all four";
    for (auto& skin : skins) {
      EXPECT_EQ(skin.itemName, SkinCollections::Of(Red).Find(skin.id).itemName);
      EXPECT_TRUE(skin.icon) << skin.itemName;
      EXPECT_TRUE(skin.skinData->material) << skin.itemName;
    }
  }
}

}  // namespace Vadirivu
