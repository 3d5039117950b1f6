#pragma once

#include "services/progress/rewards.h"
#include "ui/views/view.h"

namespace Vadirivu::Sprocklet {

/// The next skin that a chest of today can give.
ChestUtility::LockedSkin FindLockedSkin();

/// A chest replaces the panel, and its content is shown until the player takes it. It is booked before, so a
/// player who closes the game meanwhile loses nothing.
Task<> ShowChest(View& panel, ChestUtility::ChestType type, ChestUtility::LockedSkin skin, int gems,
                 CancellationToken token);

}  // namespace Vadirivu::Sprocklet
