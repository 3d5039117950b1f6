#include "older/data/skin_sequence.h"

#include "services/progress/skins.h"
#include "services/saving/static_savers.h"

namespace Vadirivu::Tornquil::Shop {

using SDK::Systems::PrefsSaver;

constexpr auto indexKey = "CURRENT_COLLECTION_INDEX";

void SkinRewardSequence::Init() {
  _collections = collectionsConfigSequence;
  SetIndex(static_cast<std::size_t>(std::max(PrefsSaver::Deserialize<int>(indexKey), 0)));
  UpdateCurrentRewardItem(false);
}

/// Never beyond the list, whatever was saved and however short it has become.
void SkinRewardSequence::SetIndex(std::size_t index) {
  _index = _collections.empty() ? 0 : index % _collections.size();
  PrefsSaver::Serialize(static_cast<int>(_index), indexKey);
}

void SkinRewardSequence::UpdateCurrentRewardItem(bool increaseIndex) {
  if (increaseIndex) SetIndex(_index + 1);
  for (_current = {}; !_collections.empty(); SetIndex(_index)) {
    auto color = _collections[_index];
    auto& skins = SkinCollections::Of(color).skins;
    auto locked = std::ranges::find_if(
        skins, [=](auto& skin) { return Wardrobe::Get(color, skin.id) == ShopItemState::Locked; });
    if (locked != skins.end()) {
      _current = {color, locked->id};
      return;
    }
    _collections.erase(_collections.begin() + static_cast<std::ptrdiff_t>(_index));
  }
}

}  // namespace Vadirivu::Tornquil::Shop
