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

  /// A new thing, to be started with `Init` and placed. The missing one when nobody could open its zips, as
  /// some of its data is damaged.
  Item::ZipLockItem& CreateItem(int id, SceneObject& parent) const;
};

/// Whether it has something to pull: its data may be damaged.
bool HasSlider(const Zip::ZipLock& zip);

}  // namespace Vadirivu::ZipPuzzle
