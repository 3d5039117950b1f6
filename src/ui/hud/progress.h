#pragma once

#include "engine/ui/label.h"
#include "ui/views/small_animators.h"
#include "ui/widgets/level_sticks.h"

namespace Vadirivu {

/// The levels of a place, a stick for each, and the place that comes next:
///
///   bar->SetupCurrentSetting(2).SetupNextSetting(3).SetupLevelsCount(9).SetupLevelIcons(icons).SetupLevelProgress(4);
class GameSettingsBar : public View {
 public:
  GameSettingsBar& SetupCurrentSetting(int environmentId);
  GameSettingsBar& SetupNextSetting(int environmentId);
  GameSettingsBar& SetupLevelsCount(int count);
  /// What is special about each.
  GameSettingsBar& SetupLevelIcons(const std::vector<LevelIconType>& icons);
  /// Which of them is played.
  GameSettingsBar& SetupLevelProgress(int index);

  FIELDS_OF(View, sticks, currentIcon, nextIcon, grid)

 protected:
  void OnInit() override;

 private:
  std::vector<Ref<CounterStick>> sticks;
  Ref<Engine::Image> currentIcon, nextIcon;
  Ref<Engine::GridLayout> grid;
};

/// How far a challenge is: a coloured stick for each of its levels.
///
///   bar->SetupLevelsCount(5).SetupCurrentLevel(1);
class ChallengeBar : public View {
 public:
  ChallengeBar& SetupLevelsCount(int count);
  ChallengeBar& SetupCurrentLevel(int level);
  FIELDS_OF(View, sticks, colorSticks, grayStick, yellowStick, greenStick)

 private:
  std::vector<Ref<SceneObject>> sticks;
  std::vector<Ref<Engine::Image>> colorSticks;
  Color grayStick{0.706f, 0.753f, 0.839f, 1}, yellowStick{1, 0.76f, 0.12f, 1},
      greenStick{0.31f, 0.77f, 0.17f, 1};
};

/// From one rank to the next. A white bar is there at once, and the coloured one follows:
///
///   bar->SetProgressImmediate(0.4f);
///   bar->SetProgress(0.5f);
class RankProgressBar : public View {
 public:
  void SetProgress(float progress);
  void SetProgressImmediate(float progress);
  void SetColor(const Color& color);
  void SetText(const std::string& text) { levelText->text = text; }
  void SetCurrentIcon(const Engine::Sprite& sprite) { currentIcon->sprite = sprite; }
  void SetNextIcon(const Engine::Sprite& sprite) { nextIcon->sprite = sprite; }
  float Fill() const { return fill->FillAmount(); }

  FIELDS_OF(View, levelText, fill, quickFill, currentIcon, nextIcon, duration, delay, ease)

 private:
  Ref<Engine::Label> levelText;
  Ref<Engine::Image> fill, quickFill, currentIcon, nextIcon;
  float duration = 0.5f, delay = 0.3f;
  Engine::Ease ease = Engine::Ease::OutCubic;
  Engine::OwnedTween _fill{Token()}, _color{Token()};
};

}  // namespace Vadirivu
