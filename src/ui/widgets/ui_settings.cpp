/*
 * Holds the looks that the UI picks by number, and finds out whether the shop has a skin to offer.
 * The first call of I() reads the data and fills the default tabs from the skin collections; the
 * lookups then search those lists and fall back to a default when a number isn't listed.
 */
#include "ui/widgets/ui_settings.h"

#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"

namespace Vadirivu::UI {

UISettings& UISettings::I() {
  static auto& settings = *new UISettings;
  static bool isRead = false;
  if (std::exchange(isRead, true)) return settings;
  Engine::ReadData("ui/ui_settings.json", settings);
  for (auto& tab : settings.defaultShopTabPresets) {
    // Whatever the data lists here is replaced by the whole collection; tabs given for a shop
    // version keep their own lists.
    tab.skins.clear();
    for (auto& skin : Tornquil::Shop::SkinCollections::Of(tab.collection).skins) tab.skins.push_back(skin.id);
  }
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

bool UISettings::HasSkinToGet(int shopVersion, bool mayBuy) const {
  using State = Tornquil::Shop::ShopItemState;
  return std::ranges::any_of(GetShopTabPresets(shopVersion), [=](auto& tab) {
    return std::ranges::any_of(tab.skins, [&](int skin) {
      auto state = Wardrobe::Get(tab.collection, skin);
      // A skin that is ready counts on any page, a locked one only on a Default page and if buying
      // is allowed.
      return state == State::ReadyToUnlock ||
             (mayBuy && state == State::Locked && tab.type == ShopPageType::Default);
    });
  });
}

}  // namespace Vadirivu::UI
