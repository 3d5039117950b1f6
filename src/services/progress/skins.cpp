/*
 * Reads the catalogue of skins once, at the first question, and answers from it afterwards.
 * Unknown ids and colours give an empty skin or collection instead of an error; the empty skin's
 * id of -1 tells Wardrobe that there is no such skin.
 */
#include "services/progress/skins.h"

namespace Vadirivu::Tornquil::Shop {

const Skin& ItemsShopCollection::Find(int id) const {
  static const Skin& none = *new Skin;
  auto skin = std::ranges::find(skins, id, &Skin::id);
  return skin == skins.end() ? none : *skin;
}

namespace {
struct Catalogue {
  std::vector<Asset<ItemsShopCollection>> collections;
  FIELDS(collections)
};
}  // namespace

const std::vector<Asset<ItemsShopCollection>>& SkinCollections::All() {
  static const auto& catalogue = []() -> Catalogue& {
    // Never deleted, so references into it hold until the program ends.
    auto& read = *new Catalogue;
    Engine::ReadData("services/skins.json", read);
    return read;
  }();
  return catalogue.collections;
}

const ItemsShopCollection& SkinCollections::Of(CollectionType color) {
  static const ItemsShopCollection none;
  for (auto& collection : All())
    if (collection->collectionType == color) return *collection;
  return none;
}

}  // namespace Vadirivu::Tornquil::Shop
