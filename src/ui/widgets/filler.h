#pragma once

#include "engine/render/particles.h"
#include "ui/views/buttons.h"
#include "ui/widgets/small_views.h"

namespace Vadirivu {

/// A shape that fills towards a reward, with its percentage:
///
///   { "template": "ui/filling.json", "name": "Filler" }
///
///   filler->SetupStartValue(0.4f, true).Show();
///   co_await filler->ChangeValue(0.6f, false);
class Filler : public View {
 public:
  Filler& SetupStartValue(float value, bool showsPercentage);
  Filler& ApplyValue(float value);
  /// Ends when it is there.
  Task<> ChangeValue(float value, bool isImmediate);
  Task<> Set(float value, bool isImmediate) { return ChangeValue(value, isImmediate); }
  float Percentage() const { return _fillAmount; }  // 0 to 1
  bool IsFilled() const { return std::abs(1 - _fillAmount) <= 0.01f; }

  Filler& SetupBackGround(bool isShown, const Engine::Sprite& sprite);  // without a sprite, nothing happens
  Filler& SetupSettingText(bool isShown, const std::string& text);
  Filler& SetSettingTextImmediately(bool isShown);
  Filler& SetPercentageTextImmediately(bool isShown);
  /// The part that fills.
  Filler& SetupSprite(const Engine::Sprite& sprite);
  Filler& SetupSettingBGColor(const Color& color);

  FIELDS_OF(View, percentageText, settingText, settingImage, settingBGImage, backgroundImage, settingBgEffect,
            fillTime, isInvert, minValue)

 private:
  Engine::OptionalRef<Engine::Label> percentageText, settingText;
  Ref<Engine::Image> settingImage;
  Engine::OptionalRef<Engine::Image> settingBGImage, backgroundImage, settingBgEffect;
  float fillTime = 1;
  bool isInvert = false;  // a veil that goes: the less of it, the more there is
  float minValue = 0;     // that is always seen
  float _fillAmount = 0;
  Engine::OwnedTween _fill{Token()};
};

/// A limited offer: its badge, its light and the time that is left.
///
///   LimitedOffer offer;                         // a part of a screen
///   offer.SetRemainingTime(TimeSpan(299));      // 04:59
///   offer.Show();
struct LimitedOffer {
  void Show() const;
  void Hide() const;
  void SetRemainingTime(TimeSpan time) const;

  Ref<SceneObject> LimitedBadge, TimerRoot;
  Ref<Engine::Label> TimerText;
  Ref<BounceAnimator> BouncePlayer;
  Ref<Vadirivu::Rays> Rays;
  Engine::OptionalRef<Engine::ParticleSystem> Particles;
  FIELDS(LimitedBadge, TimerRoot, TimerText, BouncePlayer, Rays, Particles)
};

}  // namespace Vadirivu
