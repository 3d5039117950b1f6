#pragma once

#include "engine/render/spline.h"
#include "engine/ui/sprite.h"
#include "services/progress/shop_items.h"

// All skins of bands that there are, for boards, shops, chests and wheels alike: `assets/services/skins.json`
// names their files.
//
//   icon->sprite = SkinCollections::Of(CollectionType::Red).Find(3).icon;

namespace Vadirivu::Tornquil::Shop {

/// How it looks on a band.
struct VarnShopItem {
  Engine::Shared<Engine::Material> material;
  RubberMeshType meshType = RubberMeshType::Tube;
  std::vector<Engine::PiecesRenderer::Channel> meshGeneratorChannels;  // of a chain
  Engine::Shared<Engine::Mesh> torusMesh;                              // off its pins; none is a smooth ring
  float outlineIntensity = 0, outlineWidth = 0.05f;
  Color outlineColor, glowColor;
  FIELDS(material, meshType, meshGeneratorChannels, torusMesh, outlineIntensity, outlineWidth, outlineColor,
         glowColor)
};

struct Skin {
  int id = -1;
  std::string itemName;  // the key of its text
  Engine::Sprite icon;
  Asset<VarnShopItem> skinData;
  FIELDS(id, itemName, icon, skinData)
};

/// The skins of one colour. The first is free.
struct ItemsShopCollection {
  CollectionType collectionType = CollectionType::Red;
  std::vector<Skin> skins;
  FIELDS(collectionType, skins)

  /// An unknown id gives a skin without a look.
  const Skin& Find(int id) const;
};

struct SkinCollections {
  static const std::vector<Asset<ItemsShopCollection>>& All();
  static const ItemsShopCollection& Of(CollectionType color);
};

}  // namespace Vadirivu::Tornquil::Shop
