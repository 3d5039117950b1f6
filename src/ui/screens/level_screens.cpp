#include "ui/screens/level_screens.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu {

static const NamedComponent<LevelMenuScreen> levelMenu("LevelMenuScreen");
static const NamedComponent<LevelMenuScreenSplitter> levelMenuSplitter("LevelMenuScreenSplitter");
static const NamedComponent<HittableTargetsFailScreen> targetsFail("HittableTargetsFailScreen");

void LevelMenuScreen::OnInit() {
  ScreenView::OnInit();
  StartLevelBtn->Init();
  SelectedLevelNumberView->Init();
}
void LevelMenuScreen::SetSelectedLevel(int number) {
  selectedLevelNumberText->text = OmbKitWrapper::GetLocalizedString(localization, number);
}

void HittableTargetsFailScreen::OnInit() {
  ScreenView::OnInit();
  BG->Init();
  RestartBtn->Init();
  Header->Init();
  HittableTargetView->Init();
}

}  // namespace Vadirivu
