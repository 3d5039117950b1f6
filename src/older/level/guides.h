#pragma once

#include "older/level/level.h"

namespace Vadirivu::Older {

/// Everything that helps the player during a level: hands that show how, hints, undo, an arrow to bands out
/// of sight.
void StartGuides(Level& level, CancellationToken token);

}  // namespace Vadirivu::Older
