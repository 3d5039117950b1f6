/*
 * Fills an image up to a value and writes the share as a percentage, at once or over `fillTime`.
 * Both ways go through ApplyValue, which keeps the image, `_fillAmount` and the label in step.
 * LimitedOffer is separate: it switches the parts of an offer on and off together.
 */
#include "ui/widgets/filler.h"

namespace Vadirivu {

static const NamedComponent<Filler> filler("Filler");

/// Writes and shows an optional label.
static void SetShown(const Ref<Engine::Label>& label, bool isShown) {
  // A label that data left out is skipped.
  if (label) label->Object().SetActive(isShown);
}

Filler& Filler::SetupStartValue(float value, bool showsPercentage) {
  ApplyValue(value);
  return SetPercentageTextImmediately(showsPercentage);
}

Filler& Filler::ApplyValue(float value) {
  // The value is the image's own fill, also when inverted. With `isInvert` and a `minValue` of
  // 0.1, a value of 0.95 is cut to 0.9, so 10% is shown; without `isInvert`, 0.05 is raised to
  // 0.1, also 10%.
  settingImage->SetFillAmount(isInvert ? std::min(value, 1 - minValue) : std::max(value, minValue));
  _fillAmount = isInvert ? 1 - settingImage->FillAmount() : settingImage->FillAmount();
  // A hair more, or 0.29 would be 28%.
  if (percentageText) percentageText->text = fmt::format("{}%", static_cast<int>(_fillAmount * 100 + 1e-3f));
  return *this;
}

Task<> Filler::ChangeValue(float value, bool isImmediate) {
  if (isImmediate) {
    ApplyValue(value);
    co_await NextFrame(Token());
    co_return;
  }
  // Starts from the image's fill and not from `_fillAmount`, which is the opposite share when
  // inverted: 30% is a fill of 0.7 there.
  _fill = Engine::TweenFrom(settingImage->FillAmount(), value, fillTime, [this](float now) {
            ApplyValue(now);
          }).SetTarget(*this);
  co_await _fill.WaitForEnd(Token());
}

Filler& Filler::SetupBackGround(bool isShown, const Engine::Sprite& sprite) {
  if (!sprite || !backgroundImage) return *this;
  backgroundImage->Object().SetActive(isShown);
  backgroundImage->sprite = sprite;
  return *this;
}
Filler& Filler::SetupSettingText(bool isShown, const std::string& text) {
  // The text is written even if it stays hidden, so SetSettingTextImmediately(true) can show it
  // later.
  if (settingText) settingText->text = text;
  return SetSettingTextImmediately(isShown);
}
Filler& Filler::SetSettingTextImmediately(bool isShown) {
  SetShown(settingText, isShown);
  return *this;
}
Filler& Filler::SetPercentageTextImmediately(bool isShown) {
  SetShown(percentageText, isShown);
  return *this;
}
Filler& Filler::SetupSprite(const Engine::Sprite& sprite) {
  settingImage->sprite = sprite;
  if (settingBGImage) settingBGImage->sprite = sprite;
  return *this;
}
Filler& Filler::SetupSettingBGColor(const Color& color) {
  if (settingBgEffect) settingBgEffect->color = color;
  return *this;
}

void LimitedOffer::Show() const {
  LimitedBadge->SetActive(true);
  TimerRoot->SetActive(true);
  BouncePlayer->StartContinuousAnimate();
  Rays->Show();
  Rays->EnableAttention(-1);
  Particles->Play();
}
void LimitedOffer::Hide() const {
  LimitedBadge->SetActive(false);
  TimerRoot->SetActive(false);
  BouncePlayer->StopAnimate();
  Rays->DisableAttention();
  Rays->Hide();
  Particles->Stop();
}
void LimitedOffer::SetRemainingTime(TimeSpan time) const {
  // Writes the time once; the caller has to call again as it runs down.
  TimerText->text = ToStringSmart(time, {.hours = false});
}

}  // namespace Vadirivu
