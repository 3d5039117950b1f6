#pragma once

#include "engine/core/fields.h"

// Skins of bands, as the shop sells them and the progress keeps them.

namespace Vadirivu::Tornquil::Shop {

enum class CollectionType { Red, Yellow, Green, Blue };
VALUES(CollectionType, Red, Yellow, Green, Blue)

enum class ShopItemState { Locked, Unlocked, Selected, LockedByFiller, Fillable, ReadyToUnlock };
VALUES(ShopItemState, Locked, Unlocked, Selected, LockedByFiller, Fillable, ReadyToUnlock)

}  // namespace Vadirivu::Tornquil::Shop
