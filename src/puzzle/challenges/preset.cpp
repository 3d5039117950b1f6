#include "shell/preset.h"

#include "puzzle/challenges/challenges.h"

namespace Vadirivu::Sprocklet::Game::Preset {

/// A challenge is offered to the player when he first comes to its level, and played until it is through.
namespace PuzzleChallenge {
using namespace VodavaVozazu::Challenges;

class Processor final : public ModuleProcessorBase<IProcessor> {
  /// Those of levels that he had reached before the program started are only on the list.
  void OnInit() override {
    int last = IndexOf(PlayerProgress().LastUnlockedLevelNumber);
    for (int id = 0; id <= last; ++id)
      if (StateOf(id) == ChallengeState::Closed) SetState(id, ChallengeState::Unlocked);
    if (last >= 0) Saver().Save();
  }

  bool IsReady() override {
    if (!PlayerProgress().IsChallengeOpened() && !Offer()) return false;
    auto state = StateOf(PlayerProgress().ChallengeID);
    return state == ChallengeState::ToOffer || state == ChallengeState::Offered;
  }

  bool Offer() {
    if (!PlayerProgress().IsFirstTimeLevelPass()) return false;
    int id = IndexOf(PlayerProgress().CurrentLevelNumber);
    auto ids = PlayerProgress().ChallengeIDs();
    if (id < 0 || !std::ranges::count(ids, id) || StateOf(id) != ChallengeState::Closed) return false;
    Begin(id, ChallengeState::ToOffer);
    return true;
  }

  /// Of the challenge that comes with a level; -1 when none does.
  static int IndexOf(int level) {
    using namespace Tornquil::RemoteConfig;
    int index = -1;
    auto& periods = RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods;
    return RemoteConfigExtensions::TryGetIndex(periods, level, index) ? index : -1;
  }
};
static const NamedComponent<Processor> preset("Preset.PuzzleChallenge");
}  // namespace PuzzleChallenge

}  // namespace Vadirivu::Sprocklet::Game::Preset
