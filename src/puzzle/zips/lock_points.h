#pragma once

#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle {

/// A line that may hold a zip, seen from the front: `ToZY` of its ends.
struct Line {
  Vector2 start{0}, end{0};
};
Line LineOf(const Zip::ZipLock& zip);

/// The zip can be opened up to a little before the first line that crosses it. Lines along it don't hold it.
void SetLockPoint(Zip::ZipLock& zip, std::span<const Line> lines, float margin);

}  // namespace Vadirivu::ZipPuzzle
