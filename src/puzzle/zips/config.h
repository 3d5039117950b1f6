#pragma once

#include "puzzle/zips/item.h"

namespace Vadirivu::ZipPuzzle {

/// The templates of zips and things: `Asset<ZipPuzzleConfig>`, "puzzle/zips/config.json".
struct ZipPuzzleConfig {
  Template<Zip::ZipLock> ZipLockTemplate;
  ListedDictionary<int, Template<Item::ZipLockItem>> ItemTemplates;
  Template<Item::ZipLockItem> BaseItemTemplate;  // for ids that aren't listed
  float ZipLayerOffset = 0.2f;                   // from one layer of zips to the next
  FIELDS(ZipLockTemplate, ItemTemplates, BaseItemTemplate, ZipLayerOffset)

  /// Clone it, start it with `Init` and place it.
  const Template<Item::ZipLockItem>& GetItemTemplate(int id) const;
};

}  // namespace Vadirivu::ZipPuzzle
