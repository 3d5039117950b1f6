/*
 * Checks the album of pictures whose parts are found one after the other or given for a film.
 * Refresh begins the next level: parts found earlier are no longer recent and can no longer be
 * taken back. Init reads the album from the saver again, and RevertLastUnlockedPart undoes what
 * was found since the last Refresh.
 */
#include "services/progress/jigsaws.h"

#include <gtest/gtest.h>

#include "../saving.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::UI {

using enum JigsawTitle;

struct JigsawsTest : SavingTest {
  // The album is shared by the tests, so it is read anew once SavingTest has put an empty saver in
  // place.
  JigsawsTest() {
    Album().Init();
    Album().Refresh();
  }

  int Unlocked(JigsawTitle title) const {
    return static_cast<int>(std::ranges::count_if(Album().GetPartsState(title), &JigsawState::IsUnlocked));
  }

  static JigsawCollectionData& Album() { return JigsawCollectionData::I(); }
};

TEST_F(JigsawsTest, PicturesFillOneAfterTheOther) {
  EXPECT_EQ(Album().GetUnlockedPartData(), nullptr);
  ASSERT_TRUE(Album().UnlockPartByRewarded(GirlWithBlackHair));
  EXPECT_TRUE(Album().IsUnlockedPartRecently(GirlWithBlackHair));
  // The part given for a film in the other picture does not disturb the order here. The state is
  // checked before each new part, so five of six still leave the picture locked.
  for (int part = 1; part <= 6; ++part) {
    EXPECT_EQ(Album().GetRewardState(Ocean), JigsawRewardState::Locked);
    EXPECT_EQ(Album().UnlockNextPart()->ID, part);
  }
  EXPECT_EQ(Album().GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
  EXPECT_EQ(Album().UnlockNextPart()->ID, 2) << "the next picture has its first part already";
  Album().Refresh();
  EXPECT_FALSE(Album().IsUnlockedPartRecently(GirlWithBlackHair));
  Album().RevertLastUnlockedPart();
  EXPECT_EQ(Unlocked(GirlWithBlackHair), 2) << "it was told already";

  Album().Init();  // as after a restart
  EXPECT_EQ(Unlocked(Ocean), 6);
  EXPECT_EQ(Album().GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
  // Ends when the album is full and there is no next part.
  while (Album().UnlockNextPart()) {
  }
  EXPECT_EQ(Album().UnlockPartByRewarded(Racing), nullptr);
  EXPECT_EQ(Unlocked(Racing), 6);
}

TEST_F(JigsawsTest, AnUndoneLevelTakesBackWhatWasFoundOnIt) {
  for (int part = 1; part <= 5; ++part) Album().UnlockNextPart();
  Album().Refresh();  // the next level
  // These find the sixth part of Ocean and the first of the next picture, where the film then adds
  // a second. Taking back removes only the found ones: 6 - 1 = 5 and 2 - 1 = 1.
  Album().UnlockNextPart();
  Album().UnlockNextPart();
  Album().UnlockPartByRewarded(GirlWithBlackHair);
  // Even a claimed picture is locked again when it loses a part, and can be claimed once the part
  // is back.
  Album().MarkAsClaimed(Ocean);
  Album().Init();
  for (int i = 0; i < 3; ++i) Album().RevertLastUnlockedPart();  // the third piece had found nothing
  EXPECT_EQ(Unlocked(Ocean), 5);
  EXPECT_EQ(Unlocked(GirlWithBlackHair), 1) << "that one was for a film";
  EXPECT_EQ(Album().GetRewardState(Ocean), JigsawRewardState::Locked);
  EXPECT_EQ(Album().UnlockNextPart()->ID, 6);
  EXPECT_EQ(Album().GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
}

TEST_F(JigsawsTest, PiecesFoundInOtherVersionsAreTakenBackToo) {
  // The saved text names the picture and the part, here part 2 of Ocean, and is understood with a
  // blank at its end too.
  for (std::string last : {"jigsaw_part_state_1_2", "jigsaw_part_state_1_2 "}) {
    for (int part = 1; part <= 2; ++part) Album().UnlockNextPart();
    saver->Serialize(last, SaverKeys::LastUnlockedPartKey);
    EXPECT_TRUE(Album().RevertLastUnlockedPart());
    EXPECT_FALSE(Album().RevertLastUnlockedPart());
    EXPECT_EQ(Unlocked(Ocean), 1);
    // Takes back part 1 as well, so that the second round starts with an empty picture.
    saver->Serialize(std::string("jigsaw_part_state_1_1"), SaverKeys::LastUnlockedPartKey);
    Album().RevertLastUnlockedPart();
  }
}

}  // namespace Vadirivu::VodavaVozazu::UI
