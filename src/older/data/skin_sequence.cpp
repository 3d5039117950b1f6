/*
 * Chooses the next locked skin to win and saves which colour's turn it is. Init restores the index
 * and looks from there without moving on.
 */
#include "older/data/skin_sequence.h"

#include "services/progress/skins.h"
#include "services/saving/static_savers.h"

namespace Vadirivu::Tornquil::Shop {

using SDK::Systems::PrefsSaver;

constexpr auto indexKey = "CURRENT_COLLECTION_INDEX";

void SkinRewardSequence::Init() {
  _index = std::max(PrefsSaver::Deserialize<int>(indexKey), 0);
  UpdateCurrentRewardItem(false);
}

/// Never beyond the list, whatever was saved and however short it has become.
void SkinRewardSequence::UpdateCurrentRewardItem(bool increaseIndex) {
  if (increaseIndex) ++_index;
  _current = {};
  int count = static_cast<int>(collectionsConfigSequence.size());
  // Looks at each colour once at most, starting at _index and wrapping round: with five colours
  // and _index 5, it begins at 0. If no skin is locked, SkinID stays -1.
  for (int passed = 0; passed < count && _current.SkinID < 0; ++passed) {
    int index = (_index + passed) % count;
    auto color = collectionsConfigSequence[static_cast<std::size_t>(index)];
    for (auto& skin : SkinCollections::Of(color).skins)
      if (_current.SkinID < 0 && Wardrobe::Get(color, skin.id) == ShopItemState::Locked)
        _current = {color, skin.id};
    if (_current.SkinID >= 0) _index = index;
  }
  PrefsSaver::Serialize(_index, indexKey);
}

}  // namespace Vadirivu::Tornquil::Shop
