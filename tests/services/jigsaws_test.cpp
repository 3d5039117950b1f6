#include "services/progress/jigsaws.h"

#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "services/saving/saver.h"

namespace Vadirivu::VodavaVozazu::UI {

using enum JigsawTitle;

struct JigsawsTest : testing::Test {
  JigsawsTest() {
    Engine::Preferences::Get().Open("");
    SharedData::Reset();
    saver.Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
    album.Init();
    album.Refresh();
  }
  ~JigsawsTest() override { SharedData::Reset(); }

  int Unlocked(JigsawTitle title) const {
    return static_cast<int>(std::ranges::count_if(album.GetPartsState(title), &JigsawState::IsUnlocked));
  }

  Engine::Scene scene;
  Shared::Saver::IProcessor& saver =
      Template<Shared::Saver::IProcessor>(Engine::ParseData(R"({ "components": { "Saver": {} } })", "test"))
          .Clone(scene.Root());
  JigsawCollectionData& album = JigsawCollectionData::I();
};

TEST_F(JigsawsTest, PicturesFillOneAfterTheOther) {
  EXPECT_EQ(album.GetUnlockedPartData(), nullptr);
  ASSERT_TRUE(album.UnlockPartByRewarded(GirlWithBlackHair));
  EXPECT_TRUE(album.IsUnlockedPartRecently(GirlWithBlackHair));
  for (int part = 1; part <= 6; ++part) {
    EXPECT_EQ(album.GetRewardState(Ocean), JigsawRewardState::Locked);
    EXPECT_EQ(album.UnlockNextPart()->ID, part);
  }
  EXPECT_EQ(album.GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
  EXPECT_EQ(album.UnlockNextPart()->ID, 2) << "the next picture has its first part already";
  album.Refresh();
  EXPECT_FALSE(album.IsUnlockedPartRecently(GirlWithBlackHair));
  album.RevertLastUnlockedPart();
  EXPECT_EQ(Unlocked(GirlWithBlackHair), 2) << "it was told already";

  album.Init();  // as after a restart
  EXPECT_EQ(Unlocked(Ocean), 6);
  EXPECT_EQ(album.GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
  while (album.UnlockNextPart()) {}
  EXPECT_EQ(album.UnlockPartByRewarded(Racing), nullptr);
  EXPECT_EQ(Unlocked(Racing), 6);
}

TEST_F(JigsawsTest, AnUndoneLevelTakesItsPartBack) {
  for (int part = 1; part <= 6; ++part) album.UnlockNextPart();
  album.MarkAsClaimed(Ocean);
  album.Init();
  album.RevertLastUnlockedPart();
  album.RevertLastUnlockedPart();
  EXPECT_EQ(Unlocked(Ocean), 5);
  EXPECT_EQ(album.GetRewardState(Ocean), JigsawRewardState::Locked);
  EXPECT_EQ(album.UnlockNextPart()->ID, 6);
  EXPECT_EQ(album.GetRewardState(Ocean), JigsawRewardState::ReadyToClaim);
}

}  // namespace Vadirivu::VodavaVozazu::UI
