#include "ui/widgets/ui_settings.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::UiSettingsTest {

using Tornquil::Shop::CollectionType, Tornquil::Shop::ShopItemState;
using UI::UISettings;

TEST_F(UiTest, UnlocksOnlyWhatThePlayerDoesNotHave) {
  struct Memory final : Shared::Saver::IProcessor {
    std::map<std::string, ToolKit::SavedValue> values;
    std::optional<ToolKit::SavedValue> Read(const std::string& name) const override {
      auto found = values.find(name);
      return found == values.end() ? std::nullopt : std::optional(found->second);
    }
    void Write(const std::string& name, const ToolKit::SavedValue& value) override { values[name] = value; }
  };
  auto& saver = scene->Root().Add<Memory>();
  SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
  auto& settings = UISettings::I();
  std::string told;
  settings.SkinUnlocked.Subscribe(untilEnd.Token(), [&](CollectionType collection, int skin) {
    told += fmt::format("{}:{} ", static_cast<int>(collection), skin);
  });
  auto state = [&](CollectionType collection, int skin) {
    return static_cast<ShopItemState>(
        saver.Deserialize<int>(SaverKeys::GetShopItemStateKey(collection, skin)));
  };

  saver.Serialize(static_cast<int>(ShopItemState::Unlocked),
                  SaverKeys::GetShopItemStateKey(CollectionType::Green, 3));
  settings.UnlockAllSkins(3);
  EXPECT_EQ(told, "0:3 1:3 3:3 ");
  EXPECT_EQ(state(CollectionType::Red, 3), ShopItemState::Selected);
  EXPECT_EQ(state(CollectionType::Green, 3), ShopItemState::Unlocked);
  EXPECT_EQ(saver.Deserialize<int>(SaverKeys::GetCollectionSkinKey(CollectionType::Blue)), 3);
  settings.LockSkin(CollectionType::Red, 3);
  EXPECT_EQ(state(CollectionType::Red, 3), ShopItemState::Locked);
  EXPECT_EQ(&settings.GetEnvironmentPreset(99), &settings.GetEnvironmentPreset(0));
  EXPECT_EQ(settings.GetShopTabPresets(-5).size(), 4u);
}

}  // namespace Vadirivu::UiSettingsTest
