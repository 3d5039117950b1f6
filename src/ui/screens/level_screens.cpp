/*
 * Names the screens around a level as components and writes the number of the selected level into
 * a localized text.
 */
#include "ui/screens/level_screens.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu {

static const NamedComponent<LevelMenuScreen> levelMenu("LevelMenuScreen");
static const NamedComponent<LevelMenuScreenSplitter> levelMenuSplitter("LevelMenuScreenSplitter");
static const NamedComponent<HittableTargetsFailScreen> targetsFail("HittableTargetsFailScreen");

void LevelMenuScreen::SetSelectedLevel(int number) {
  selectedLevelNumberText->text = OmbKitWrapper::GetLocalizedString(localization, number);
}

}  // namespace Vadirivu
