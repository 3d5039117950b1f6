#pragma once

#include "engine/core/fields.h"

// Skins of bands, as the shop sells them and the progress keeps them. `skins.h` lists all of them,
// `wardrobe.h` knows which ones the player has.

namespace Vadirivu::Tornquil::Shop {

/// The colours of bands. Each wears a skin of its own.
NAMED_ENUM(CollectionType, Red, Yellow, Green, Blue)
constexpr CollectionType allCollections[] = {CollectionType::Red, CollectionType::Yellow,
                                             CollectionType::Green, CollectionType::Blue};

/// The last three: the skin bar leads to it; the shop shows how far that is; it waits there for a film.
NAMED_ENUM(ShopItemState, Locked, Unlocked, Selected, LockedByFiller, Fillable, ReadyToUnlock)

NAMED_ENUM(SpecialCollectionType, Default, NeonPink, NeonYellow, NeonGreen, NeonCyan)

NAMED_ENUM(RubberMeshType, Tube, Mesh)

}  // namespace Vadirivu::Tornquil::Shop
