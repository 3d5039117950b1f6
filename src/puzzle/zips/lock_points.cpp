/*
 * Sets the block point of a zip shortly before the nearest line that crosses it.
 */
#include "puzzle/zips/lock_points.h"

#include "toolkit/geometry.h"

namespace Vadirivu::ZipPuzzle {

Line LineOf(const Zip::ZipLock& zip) {
  return {ToZY(zip.StartPoint()), ToZY(zip.EndPoint())};
}

void SetLockPoint(Zip::ZipLock& zip, std::span<const Line> lines, float margin) {
  auto own = LineOf(zip);
  float nearest = Zip::ZipLock::Free;
  Vector2 cross;
  // A crossing at 0.5 with a margin of 0.02 gives 0.48; without a crossing it stays `Free`.
  for (auto& line : lines)
    if (LineToLine(line.start, line.end, own.start, own.end, cross))
      nearest = std::min(nearest, InverseLerp(own.start, own.end, cross) - margin);
  zip.SetBlockPoint(nearest);
}

}  // namespace Vadirivu::ZipPuzzle
