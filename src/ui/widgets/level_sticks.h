#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "ui/views/view.h"

namespace Vadirivu {

NAMED_ENUM(StickType, Unstarted, Complete, Gem, Challenge, CurrentLevel)
NAMED_ENUM(LevelIconType, None = -1, Collectable, Gem, Challenge, ColoredPins, Long, BlockedPins, BGPicture,
           ColorZones, BlackHole, Gates)

/// The pictures of all sticks; `UISettings` holds them.
struct CounterStickData {
  ListedDictionary<StickType, Engine::Sprite> StickTypeToSpriteMap;
  ListedDictionary<LevelIconType, Engine::Sprite> LevelTypeToSpriteMap;
  FIELDS(StickTypeToSpriteMap, LevelTypeToSpriteMap)
};

/// One level in the bar of an environment's levels, with what is special about it.
class CounterStick : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init() { HideIcon(); }
  void SetStick(const Engine::Sprite& sprite) { levelTypeStickImage->sprite = sprite; }
  void SetLevelTypeIcon(const Engine::Sprite& sprite);
  void HideIcon() { levelTypeIconImage->Object().SetActive(false); }
  void PulseStickIcon();
  /// Blinks as the level that is played. The icon goes on.
  void CurrentLevelTypeAnimate();
  void PlayAnimation() { _stickAnimation.Play(); }

  FIELDS(levelTypeStickImage, levelTypeIconImage, currentLevelAnimationDefaultColor,
         currentLevelAnimationTargetColor)

 protected:
  void OnEnable() override { PulseStickIcon(); }
  void OnDisable() override;

 private:
  Ref<Engine::Image> levelTypeStickImage, levelTypeIconImage;
  Color currentLevelAnimationDefaultColor, currentLevelAnimationTargetColor{1, 0.85f, 0.3f, 1};
  Engine::Tween _stickAnimation, _pulse;
};

/// Makes the bar as wide as so many sticks and the icon beside them.
struct CounterFitter {
  Ref<Engine::Rectangle> bar;
  Ref<Engine::GridLayout> grid;
  float settingImageSize = 0;
  void RecalculateGridSize(int activeCells) const;
};

}  // namespace Vadirivu
