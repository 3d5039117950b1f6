/*
 * Checks when the challenge preset reports itself ready, and what its question leaves behind in
 * the saver and the progress info. The info offers three fixed ids, and the test moves the level
 * numbers by hand. Asking is not without effect: a ready preset has already chosen the challenge
 * and marked it as ToOffer.
 */
#include "shell/preset.h"

#include "../../saving.h"
#include "puzzle/challenges/challenges.h"
#include "services/progress/info.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::Game::ChallengeTest {

class ChallengeInfo final : public ModuleProcessorBase<VodavaVozazu::Game::Info::IProcessor> {
  std::vector<int> ChallengeIDs() const override { return {0, 1, 2}; }
};

using ChallengePreset = SavingTest;
TEST_F(ChallengePreset, OffersEachChallengeOnce) {
  auto& info = scene->Root().Add<ChallengeInfo>();
  SharedData::DI().Register<VodavaVozazu::Game::Info::IProcessor>(info);
  auto& config = Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::ChallengesConfig>();
  auto periods = *config.ChallengesUnlockPeriods;
  // Challenges open at 9, 16 and 23, in the order of their ids.
  config.ChallengesUnlockPeriods = {{.FromLevel = 9, .ToLevel = 1000, .Interval = 7}};
  auto stateOf = [&](int id) {
    return static_cast<ChallengeState>(saver->Deserialize<int>(SaverKeys::GetChallengeStateKey(id)));
  };
  auto make = [&]() -> Preset::IProcessor& {
    auto& preset = Template<Preset::IProcessor>(
                       Engine::ParseData(R"({"components": {"Preset.PuzzleChallenge": {}}})", "preset"))
                       .Clone(scene->Root());
    preset.Init();
    return preset;
  };
  auto& preset = make();
  auto goTo = [&](int level, int unlocked) {
    info.CurrentLevelNumber.Set(level);
    info.LastUnlockedLevelNumber.Set(unlocked);
  };
  goTo(8, 8);
  EXPECT_FALSE(preset.IsReady());
  // Level 9 would open challenge 0, but the player has already reached 12.
  goTo(9, 12);
  EXPECT_FALSE(preset.IsReady()) << "an old level is played again";
  goTo(9, 9);
  EXPECT_TRUE(preset.IsReady());
  EXPECT_EQ(stateOf(0), ChallengeState::ToOffer);
  EXPECT_EQ(info.ChallengeID, 0);
  EXPECT_EQ(info.ChallengeNumber, 1);

  saver->Serialize(static_cast<int>(ChallengeState::Complete), SaverKeys::GetChallengeStateKey(0));
  EXPECT_FALSE(preset.IsReady());

  // Challenges that were passed without being offered are unlocked by the next launch.
  info.ChallengeID.Set(-1);
  // 16 is 9 + 7, the level of challenge 1. The new preset offers nothing there but unlocks it, and
  // the completed one keeps its state.
  goTo(16, 16);
  EXPECT_FALSE(make().IsReady());
  EXPECT_EQ(stateOf(0), ChallengeState::Complete);
  EXPECT_EQ(stateOf(1), ChallengeState::Unlocked);
  // The config is shared by the whole program, so later tests would see these periods.
  config.ChallengesUnlockPeriods = periods;
}

}  // namespace Vadirivu::Sprocklet::Game::ChallengeTest
