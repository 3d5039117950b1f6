#pragma once

#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle {

/// Scripts drag a slider with a finger: from where it is to a part of its way, or a little past the end.
Task<> PullSlider(Ref<Zip::ZipLock> zip, float to = 1.05f);

}  // namespace Vadirivu::ZipPuzzle
