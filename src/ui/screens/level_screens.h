#pragma once

#include "ui/screens/level_map.h"
#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"

// Screens before and after a level:
//
//   auto& menu = UIMain::Get().GetWindow<LevelMenuScreen>();
//   menu.SetSelectedLevel(12);
//   co_await menu.StartLevelBtn->AsyncWaitForClick(t);

namespace Vadirivu {

class LevelMenuScreen : public ScreenView {
 public:
  Ref<ButtonView> StartLevelBtn;
  Ref<UI::SubElements::LevelMap::LevelMapView> LevelMap;  // in place of the map, as long as it is active
  Ref<View> SelectedLevelNumberView;
  Ref<Engine::Image> Mist;  // the map fades into it below the counters
  void SetSelectedLevel(int number);
  /// The map doesn't move by itself: another screen may open.
  bool IsAtRest = true;
  FIELDS_OF(ScreenView, StartLevelBtn, LevelMap, SelectedLevelNumberView, Mist, selectedLevelNumberText,
            localization)

 private:
  Ref<Engine::Label> selectedLevelNumberText;
  std::string localization = "level";
};
using LevelMenuScreenSplitter = ScreenSplitter<LevelMenuScreen>;

/// Nothing can hit this target any more.
class HittableTargetsFailScreen : public ScreenView {
 public:
  Ref<View> BG, Header, HittableTargetView;
  Ref<ButtonView> RestartBtn;
  Ref<SceneObject> InputBlocker;  // active while the board can't be touched
  Ref<Engine::Image> HittableTargetImage;
  FIELDS_OF(ScreenView, BG, Header, HittableTargetView, RestartBtn, InputBlocker, HittableTargetImage)
};

}  // namespace Vadirivu
