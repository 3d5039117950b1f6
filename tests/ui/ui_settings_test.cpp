/*
 * Asks the settings for numbers without an entry of their own and expects usable presets all the
 * same.
 */
#include "ui/widgets/ui_settings.h"

#include <gtest/gtest.h>

namespace Vadirivu::UiSettingsTest {

TEST(UiSettings, AnUnknownNumberHasALookToo) {
  auto& settings = UI::UISettings::I();
  EXPECT_EQ(&settings.GetEnvironmentPreset(99), &settings.GetEnvironmentPreset(0));
  EXPECT_EQ(settings.GetShopTabPresets(-5).size(), 4u);
}

}  // namespace Vadirivu::UiSettingsTest
