/*
 * Drives three progress displays: a bar with a stick for each level, a simpler row of coloured
 * sticks, and a fill bar moved by a tween. The setters of the first two write straight to the
 * sticks and return the bar for chaining; they store neither count nor index. Order matters in
 * GameSettingsBar, because SetupLevelProgress fits the grid to the sticks that SetupLevelsCount
 * has left active.
 */
#include "ui/hud/progress.h"

#include "ui/widgets/ui_settings.h"

namespace Vadirivu {

using UI::UISettings;

static const NamedComponent<GameSettingsBar> settingsBar("GameSettingsBar");
static const NamedComponent<ChallengeBar> challengeBar("ChallengeBar");
static const NamedComponent<RankProgressBar> rankBar("RankProgressBar");

void GameSettingsBar::OnInit() {
  for (auto& stick : sticks) stick->Init();
}

GameSettingsBar& GameSettingsBar::SetupCurrentSetting(int environmentId) {
  currentIcon->sprite = UISettings::I().GetEnvironmentPreset(environmentId).icon;
  return *this;
}
GameSettingsBar& GameSettingsBar::SetupNextSetting(int environmentId) {
  nextIcon->sprite = UISettings::I().GetEnvironmentPreset(environmentId).icon;
  return *this;
}

GameSettingsBar& GameSettingsBar::SetupLevelsCount(int count) {
  // No stick is created here: a count above the number of sticks just shows them all, and 0 hides
  // them all.
  for (int i = 0; i < std::ssize(sticks); ++i)
    sticks[static_cast<std::size_t>(i)]->Object().SetActive(i < count);
  return *this;
}

GameSettingsBar& GameSettingsBar::SetupLevelIcons(const std::vector<LevelIconType>& icons) {
  auto& data = UISettings::I().stickData;
  // Stops at the shorter of the two lists, so a stick without an entry keeps the icon it had.
  for (std::size_t i = 0; i < icons.size() && i < sticks.size(); ++i) {
    if (icons[i] == LevelIconType::None) {
      sticks[i]->HideIcon();
      continue;
    }
    sticks[i]->SetLevelTypeIcon(data.LevelTypeToSpriteMap.Get(icons[i]));
    sticks[i]->PulseStickIcon();
    if (icons[i] == LevelIconType::Gem) sticks[i]->SetStick(data.StickTypeToSpriteMap.Get(StickType::Gem));
    if (icons[i] == LevelIconType::Challenge)
      sticks[i]->SetStick(data.StickTypeToSpriteMap.Get(StickType::Challenge));
  }
  return *this;
}

GameSettingsBar& GameSettingsBar::SetupLevelProgress(int index) {
  int active = 0;
  for (int i = 0; i < std::ssize(sticks); ++i) {
    auto& stick = *sticks[static_cast<std::size_t>(i)];
    // With index 4, sticks 0 to 3 are complete, 4 is the current one and the rest are unstarted.
    auto type = i < index ? StickType::Complete : i == index ? StickType::CurrentLevel : StickType::Unstarted;
    stick.SetStick(UISettings::I().stickData.StickTypeToSpriteMap.Get(type));
    // Adds 1 for an active stick and 0 for a hidden one.
    active += stick.Object().IsActive();
  }
  CounterFitter{Rect, grid, nextIcon->Object().Get<Engine::Rectangle>().Width()}.RecalculateGridSize(active);
  return *this;
}

ChallengeBar& ChallengeBar::SetupLevelsCount(int count) {
  for (int i = 0; i < std::ssize(sticks); ++i) sticks[static_cast<std::size_t>(i)]->SetActive(i < count);
  return *this;
}
// Level 1 gives green, yellow, then grey; a level equal to the number of sticks paints them all
// green.
ChallengeBar& ChallengeBar::SetupCurrentLevel(int level) {
  for (int i = 0; i < std::ssize(colorSticks); ++i)
    colorSticks[static_cast<std::size_t>(i)]->color = i < level    ? greenStick
                                                      : i == level ? yellowStick
                                                                   : grayStick;
  return *this;
}

void RankProgressBar::SetProgress(float progress) {
  quickFill->SetFillAmount(progress);
  // The lambdas hold their own copy of the reference and don't depend on this bar.
  auto image = fill;
  _fill = Engine::TweenTo([image] { return image->FillAmount(); },
                          [image](float amount) { image->SetFillAmount(amount); }, progress, duration)
              .SetEase(ease)
              .SetDelay(delay)
              .SetTarget(*fill);
  DisableAttention();
  EnableAttention(1);
}
void RankProgressBar::SetProgressImmediate(float progress) {
  // Killed first, or a tween still under way would overwrite the amount set below.
  _fill.Kill();
  quickFill->SetFillAmount(progress);
  fill->SetFillAmount(progress);
}
void RankProgressBar::SetColor(const Color& color) {
  _color = TweenTo(*fill, &Engine::Image::color, color, duration).SetEase(ease).SetDelay(delay);
}

}  // namespace Vadirivu
