#pragma once

#include "engine/ui/sprite.h"
#include "framework/module.h"
#include "services/progress/shop_items.h"
#include "ui/widgets/level_sticks.h"

namespace Vadirivu::UI {

/// Looks of the UI that the game chooses by number, and the skins that the player has:
/// `assets/ui/ui_settings.json`.
class UISettings {
 public:
  struct EnvironmentUIPreset {
    int id = 0;
    Engine::Sprite icon;
    FIELDS(id, icon)
  };
  struct ShopTabData {
    std::string name;
    Tornquil::Shop::CollectionType collection{};
    std::vector<int> skins;
    FIELDS(name, collection, skins)
  };

  static UISettings& I();

  /// The first one for an id that there is none of.
  const EnvironmentUIPreset& GetEnvironmentPreset(int id) const;
  const std::vector<ShopTabData>& GetShopTabPresets(int shopVersion) const;

  /// Chooses it too. Nothing happens to one that the player has already.
  void UnlockSkin(Tornquil::Shop::CollectionType collection, int skinId);
  void UnlockAllSkins(int skinId);
  void LockSkin(Tornquil::Shop::CollectionType collection, int skinId);
  void OnItemUnlocked(Tornquil::Shop::CollectionType collection, int itemId) {
    SkinUnlocked.Raise(collection, itemId);
  }
  Signal<Tornquil::Shop::CollectionType, int> SkinUnlocked;

  CounterStickData stickData;

  FIELDS(envPresets, shopTabPresets, defaultShopTabPresets, stickData)

 private:
  std::vector<EnvironmentUIPreset> envPresets;
  ListedDictionary<int, std::vector<ShopTabData>> shopTabPresets;
  std::vector<ShopTabData> defaultShopTabPresets;
};

}  // namespace Vadirivu::UI
