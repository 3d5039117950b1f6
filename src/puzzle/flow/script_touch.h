#pragma once

#include <optional>

#include "framework/module.h"

// How scripts touch the board.

namespace Vadirivu::VodavaVozazu {

/// Pixels where a place of the board can be touched: not below a button, nor beyond the screen.
std::optional<Vector2> FindOnScreen(const Vector3& place);
Task<> DragAlong(Vector3 from, Vector3 to);

}  // namespace Vadirivu::VodavaVozazu
