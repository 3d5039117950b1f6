#pragma once

#include "services/progress/rewards.h"
#include "ui/views/view.h"

namespace Vadirivu::Sprocklet {

/// The next skin that a chest of today can give.
ChestUtility::LockedSkin FindLockedSkin();

/// The panel gives way to a chest, and what it held is shown until the player takes it. He has all of it before:
/// who closes the game meanwhile, loses nothing.
Task<> ShowChest(View& panel, ChestUtility::ChestType type, ChestUtility::LockedSkin skin, int gems,
                 CancellationToken token);

}  // namespace Vadirivu::Sprocklet
