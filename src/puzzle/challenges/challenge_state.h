#pragma once

#include "engine/core/fields.h"

namespace Vadirivu::VodavaVozazu {

/// How far the player is with a challenge. The numbers are saved.
enum class ChallengeState { Closed, Unlocked, ToOffer, Offered, Complete };
VALUES(ChallengeState, Closed, Unlocked, ToOffer, Offered, Complete)

}  // namespace Vadirivu::VodavaVozazu
