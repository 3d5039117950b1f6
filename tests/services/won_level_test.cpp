/*
 * Checks that a level pays its reward once, however often its won board returns. The purse holds
 * the gems at once, while the shown amount lags behind until they are taken, so a repeated Pay can
 * hide them again without adding any.
 */
#include "services/progress/won_level.h"

#include <gtest/gtest.h>

#include "../saving.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"

namespace Vadirivu {

using WonLevelTest = SavingTest;
TEST_F(WonLevelTest, GivesEachRewardOnce) {
  VodavaVozazu::Game::Info::IProcessor info;
  SharedData::DI().Register<VodavaVozazu::Game::Info::IProcessor>(info);
  info.CurrentLevelNumber.Set(1);

  WonLevel::Pay(10, "", true);
  EXPECT_EQ(Purse::Get(Currency::Gems), 10);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 0) << "a screen shows them";
  WonLevel::TakeUnseen();
  EXPECT_EQ(Purse::Shown(Currency::Gems), 10);
  WonLevel::Pay(10, "", true);  // the won board came back
  EXPECT_EQ(Purse::Get(Currency::Gems), 10);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 0) << "they fly again";
  WonLevel::Take("Win");
  WonLevel::Pay(10, "", true);
  EXPECT_EQ(Purse::Get(Currency::Gems), 10);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 10) << "they have flown";
  EXPECT_TRUE(WonLevel::Take("Chest"));
  EXPECT_FALSE(WonLevel::Take("Chest"));
  EXPECT_FALSE(WonLevel::IsTaken("Che"));

  // Level 1 has taken its chest, and level 11 must not inherit that.
  info.CurrentLevelNumber.Set(11);  // without an end, as when a level is skipped
  EXPECT_TRUE(WonLevel::Take("Chest"));
  WonLevel::End();
  EXPECT_FALSE(WonLevel::IsTaken("Chest"));
  // The registered info is a local, so it must not stay registered after the test.
  SharedData::Reset();
}

}  // namespace Vadirivu
