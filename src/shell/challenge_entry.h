#pragma once

#include "services/saving/saver.h"

namespace Vadirivu::VodavaVozazu {

/// From where the player came to the challenge that he plays: it was offered to him, or he chose it on the
/// map.
enum class PuzzleChallengeEntryPoint { Popup, Scroll };
VALUES(PuzzleChallengeEntryPoint, Popup, Scroll)
SAVED_AS(PuzzleChallengeEntryPoint, "Vadirivu.VodavaVozazu.PuzzleChallengeEntryPoint")

}  // namespace Vadirivu::VodavaVozazu
