#pragma once

#include "puzzle/challenges/screens.h"
#include "puzzle/hud/hud.h"

namespace Vadirivu::VodavaVozazu {

/// From where the player came to the challenge that he plays: it was offered to him, or he chose it on the map.
NAMED_ENUM(PuzzleChallengeEntryPoint, Popup, Scroll)
SAVED_AS(PuzzleChallengeEntryPoint, "Vadirivu.VodavaVozazu.PuzzleChallengeEntryPoint")

}  // namespace Vadirivu::VodavaVozazu

/// A challenge is a short row of levels that is played between two others. It is offered once, and afterwards the
/// player finds it in a list.
namespace Vadirivu::VodavaVozazu::Challenges {

constexpr int Reward = 25;  // gems; the pointer at the end multiplies them

ChallengeState StateOf(int id);
/// The next save keeps it.
void SetState(int id, ChallengeState state);

/// Ever, also while he plays it again.
bool IsWon(int id);
/// What its last board shows.
Engine::Sprite DrawThing(int id);

/// Accepted by the player, who plays it from its first level on. Saved.
void Begin(int id, ChallengeState state = ChallengeState::Offered);
/// The open challenge is completed, and the board of its last level goes with it. Saved at once, together
/// with its reward: after a kill nobody can play it, or be paid for it, again.
void Complete();

/// Asks whether he wants to play the one that `ChallengeID` names. Fails if he doesn't: then none is open.
class IOffer : public IAsyncLoopProcessor<> {};

}  // namespace Vadirivu::VodavaVozazu::Challenges
