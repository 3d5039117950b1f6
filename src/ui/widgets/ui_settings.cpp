#include "ui/widgets/ui_settings.h"

#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::UI {

using Tornquil::Shop::CollectionType, Tornquil::Shop::ShopItemState;

UISettings& UISettings::I() {
  static auto& settings = *new UISettings;
  static bool isRead = false;
  if (std::exchange(isRead, true)) return settings;
  Engine::ReadData("ui/ui_settings.json", settings);
  return settings;
}

const UISettings::EnvironmentUIPreset& UISettings::GetEnvironmentPreset(int id) const {
  static const EnvironmentUIPreset none;
  auto found = std::ranges::find(envPresets, id, &EnvironmentUIPreset::id);
  if (found != envPresets.end()) return *found;
  return envPresets.empty() ? none : envPresets[0];
}

const std::vector<UISettings::ShopTabData>& UISettings::GetShopTabPresets(int shopVersion) const {
  for (auto& [version, tabs] : shopTabPresets)
    if (version == shopVersion) return tabs;
  return defaultShopTabPresets;
}

/// Asked for at each use: the UI is there before the saver.
static ToolKit::ISaver& Saver() {
  return SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
}

void UISettings::UnlockSkin(CollectionType collection, int skinId) {
  auto& saver = Saver();
  auto key = SaverKeys::GetShopItemStateKey(collection, skinId);
  auto state = static_cast<ShopItemState>(saver.Deserialize<int>(key));
  if (state != ShopItemState::Locked && state != ShopItemState::LockedByFiller &&
      state != ShopItemState::Fillable)
    return;
  saver.Serialize(static_cast<int>(ShopItemState::Selected), key);
  saver.Serialize(skinId, SaverKeys::GetCollectionSkinKey(collection));
  SkinUnlocked.Raise(collection, skinId);
}

void UISettings::UnlockAllSkins(int skinId) {
  for (auto collection :
       {CollectionType::Red, CollectionType::Yellow, CollectionType::Green, CollectionType::Blue})
    UnlockSkin(collection, skinId);
}

void UISettings::LockSkin(CollectionType collection, int skinId) {
  Saver().Serialize(static_cast<int>(ShopItemState::Locked),
                    SaverKeys::GetShopItemStateKey(collection, skinId));
}

}  // namespace Vadirivu::UI
