#include "puzzle/zips/item.h"

namespace Vadirivu::ZipPuzzle::Item {

bool ZipLockItem::IsUnlocked() const {
  return std::ranges::all_of(zips, [](auto& zip) { return zip->IsUnlocked(); });
}

}  // namespace Vadirivu::ZipPuzzle::Item
