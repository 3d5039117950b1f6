#pragma once

#include "older/level/level.h"

namespace Vadirivu::Older {

/// Buttons beside the board lead to the shop, the collection and the rows of majong levels. The board rests meanwhile.
Task<> ServeSideButtons(Ref<Level> level, CancellationToken token);

/// The shop shows itself once after every second burst.
bool IsShopDue(const Level& level);

}  // namespace Vadirivu::Older
