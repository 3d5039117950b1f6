#pragma once

#include "order.h"

namespace Vadirivu::LevelOrder {

/// The list as the running game plays it.
List ReadList();

}  // namespace Vadirivu::LevelOrder
