/*
 * Animates one stick of the level bar and works out the width of the bar. The icon's pulse and the
 * stick's blink are endless tweens that may run together; `_stickAnimation` holds the one started
 * last, and `_pulse` keeps hold of the pulse.
 */
#include "ui/widgets/level_sticks.h"

namespace Vadirivu {

static const NamedComponent<CounterStick> stick("CounterStick");

void CounterStick::SetLevelTypeIcon(const Engine::Sprite& sprite) {
  levelTypeIconImage->Object().SetActive(true);
  levelTypeIconImage->sprite = sprite;
}

void CounterStick::PulseStickIcon() {
  _stickAnimation.Kill();
  _pulse.Kill();
  auto& icon = levelTypeIconImage->Object().transform;
  icon.SetLocalScale(1);  // the last pulse may have ended halfway
  _stickAnimation = _pulse =
      Engine::Sequence::New()
          .AppendInterval(2)
          .Append(Engine::PunchScale(icon, Vector3(0.08f), 0.6f).SetEase(Engine::Ease::OutBounce))
          .SetLoops(-1);
}

void CounterStick::CurrentLevelTypeAnimate() {
  auto image = levelTypeStickImage;
  auto tint = [image](const Color& color) {
    return Engine::TweenTo([image] { return image->color; }, [image](Color now) { image->color = now; },
                           color, 0.4f)
        .SetTarget(*image);
  };
  // Right after a pulse both handles are the same tween, which must go on. Otherwise this is an
  // older blink, which would fight the new one over the colour.
  if (_stickAnimation != _pulse) _stickAnimation.Kill();
  _stickAnimation = Engine::Sequence::New()
                        .Append(tint(currentLevelAnimationTargetColor))
                        .Append(tint(currentLevelAnimationDefaultColor))
                        .SetLoops(-1);
}

void CounterStick::OnDisable() {
  _stickAnimation.Kill();
  _pulse.Kill();
  levelTypeStickImage->color = currentLevelAnimationDefaultColor;  // wherever it was killed
}

void CounterFitter::RecalculateGridSize(int activeCells) const {
  // Each cell brings its spacing along: an icon of 60 and 5 cells of 40 with gaps of 10 make 310.
  bar->SetWidth(settingImageSize + (grid->cell.x + grid->spacing.x) * static_cast<float>(activeCells));
}

}  // namespace Vadirivu
