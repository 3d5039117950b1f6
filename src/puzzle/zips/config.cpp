#include "puzzle/zips/config.h"

namespace Vadirivu::ZipPuzzle {

const Template<Item::ZipLockItem>& ZipPuzzleConfig::GetItemTemplate(int id) const {
  auto* listed = ItemTemplates.Find(id);
  return listed ? *listed : BaseItemTemplate;
}

}  // namespace Vadirivu::ZipPuzzle
