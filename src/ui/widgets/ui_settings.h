#pragma once

#include "engine/ui/sprite.h"
#include "framework/module.h"
#include "services/progress/shop_items.h"
#include "ui/widgets/level_sticks.h"

namespace Vadirivu::UI {

/// What a page of the shop sells.
NAMED_ENUM(ShopPageType, Default, Rare, Epic)

/// Looks of the UI that the game chooses by number: `assets/ui/ui_settings.json`.
class UISettings {
 public:
  struct EnvironmentUIPreset {
    int id = 0;
    std::string name;                         // the key of its text
    Engine::Sprite icon, picture;             // small, large
    Color glow;                               // behind the large one
    Engine::Sprite fillerIconV2, locationBg;  // by night: a house, and the town behind it
    FIELDS(id, name, icon, picture, glow, fillerIconV2, locationBg)
  };
  struct ShopTabData {
    std::string name;  // the key of its text
    Tornquil::Shop::CollectionType collection{};
    ShopPageType type = ShopPageType::Default;
    Engine::Sprite icon;
    std::vector<int> skins;
    ListedDictionary<int, int> openLevels;  // the level that opens a skin, where there is one
    FIELDS(name, collection, type, icon, skins, openLevels)
  };

  static UISettings& I();

  /// An unknown id gives the first one.
  const EnvironmentUIPreset& GetEnvironmentPreset(int id) const;
  const std::vector<ShopTabData>& GetShopTabPresets(int shopVersion) const;
  /// Whether a skin waits for the player in the shop: he has won it, or may buy it.
  bool HasSkinToGet(int shopVersion, bool mayBuy = true) const;

  CounterStickData stickData;

  FIELDS(envPresets, shopTabPresets, defaultShopTabPresets, stickData)

 private:
  std::vector<EnvironmentUIPreset> envPresets;
  ListedDictionary<int, std::vector<ShopTabData>> shopTabPresets;
  std::vector<ShopTabData> defaultShopTabPresets;
};

}  // namespace Vadirivu::UI
