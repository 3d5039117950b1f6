/*
 * Makes copies of item templates, and hands out only those whose zips can all be opened.
 */
#include "puzzle/zips/config.h"

namespace Vadirivu::ZipPuzzle {

Item::ZipLockItem& ZipPuzzleConfig::CreateItem(int id, SceneObject& parent) const {
  auto* listed = ItemTemplates.Find(id);
  auto& item = (listed ? *listed : BaseItemTemplate).Clone(parent);
  auto canOpen = [&](auto& zip) { return item.unlockAnimator && HasSlider(*zip); };
  // An item without zips passes; otherwise one bad zip discards the whole copy.
  if (std::ranges::all_of(item.zips, canOpen)) return item;
  item.Object().Destroy();
  return None<Item::ZipLockItem>();
}

bool HasSlider(const Zip::ZipLock& zip) {
  return !zip.Object().All<Zip::SliderTag>().empty();
}

}  // namespace Vadirivu::ZipPuzzle
