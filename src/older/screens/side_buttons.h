#pragma once

#include "older/level/level.h"

namespace Vadirivu::Older {

/// Buttons beside the board lead to the shop, the collection and the rows of majong levels. The board rests meanwhile.
Task<> ServeSideButtons(Ref<Level> level, CancellationToken token);

}  // namespace Vadirivu::Older
