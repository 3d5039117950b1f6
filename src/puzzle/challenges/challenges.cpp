/*
 * Keeps the state of each challenge in the saver and the running one in the player's progress.
 * Begin and Complete change both and save the progress last.
 */
#include "puzzle/challenges/challenges.h"

#include "services/progress/won_level.h"
#include "shell/info.h"

namespace Vadirivu::VodavaVozazu::Challenges {

ChallengeState StateOf(int id) {
  return static_cast<ChallengeState>(Saver().Deserialize<int>(SaverKeys::GetChallengeStateKey(id)));
}
void SetState(int id, ChallengeState state) {
  Saver().Serialize(static_cast<int>(state), SaverKeys::GetChallengeStateKey(id));
}

bool IsWon(int id) {
  return StateOf(id) == ChallengeState::Complete ||
         Saver().Deserialize(SaverKeys::GetChallengeWonKey(id), false);
}

void Begin(int id, ChallengeState state) {
  // Must be read before SetState overwrites it: a won challenge that is begun again is no longer
  // Complete, and this flag keeps IsWon true.
  if (StateOf(id) == ChallengeState::Complete) Saver().Serialize(true, SaverKeys::GetChallengeWonKey(id));
  SetState(id, state);
  PlayerProgress().ChallengeID.Set(id);
  PlayerProgress().ChallengeNumber.Set(1);
  PlayerProgress().Save();
}

void Complete() {
  auto& info = PlayerProgress();
  // Takes ChallengeID as its key, so it must run before that becomes -1, and a challenge must be
  // under way.
  SetState(info.ChallengeID, ChallengeState::Complete);
  info.ChallengeID.Set(-1);
  info.ChallengeNumber.Set(1);
  WonLevel::End();
  Saver().Clear<std::string>(SaverKeys::PuzzleGameplayState);
  // Whoever is killed before he is back on the map, begins there.
  if (Saver().Deserialize(SaverKeys::PuzzleChallengeEntryPoint, PuzzleChallengeEntryPoint::Popup) ==
      PuzzleChallengeEntryPoint::Scroll)
    SharedData::DI().Resolve<Sprocklet::Game::Info::IProcessor>().AskForMap();
  info.Save();
}

}  // namespace Vadirivu::VodavaVozazu::Challenges
