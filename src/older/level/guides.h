#pragma once

#include "older/level/level.h"

namespace Vadirivu::Older {

/// What stands beside the player while a level lasts: hands that show how, hints, undo, an arrow to what he can't see.
void StartGuides(Level& level, CancellationToken token);

}  // namespace Vadirivu::Older
