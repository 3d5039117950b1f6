/*
 * Moves bars of several kinds from one value to another, and holds a light effect and a countdown
 * badge beside them. The base class keeps the goal and a single tween, which hands each step to
 * UpdateView; the derived bars turn that number into a fill, an anchor or a scale. ViewValue reads
 * the picture back, so a new animation can start from what is seen even if the last one was
 * stopped halfway.
 */
#include "ui/widgets/progress_bars.h"

namespace Vadirivu {

using Engine::Ease, Engine::Sequence, Engine::Tween;

static const NamedComponent<ImageProgressBar> imageBar("ImageProgressBar");
static const NamedComponent<RubbersCounterProgressBar> rubbersBar("RubbersCounterProgressBar");
static const NamedComponent<ScrollProgressBar> scrollBar("ScrollProgressBar");
static const NamedComponent<TransformProgressBar> transformBar("TransformProgressBar");
static const NamedComponent<DoubleProgressBar> doubleBar("DoubleProgressBar");
static const NamedComponent<UITimer> timer("UITimer");

static float Clamped(float value) {
  return std::clamp(value, 0.f, 1.f);
}

void ProgressBarBase::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("multiplier, value", {multiplier, _currentValue});
}

void ProgressBarBase::OnDestroy() {
  View::OnDestroy();
  // The tween's callback holds `this`, so it must not outlive the bar.
  _tween.Kill();
}

void ProgressBarBase::SetMultiplier(float value) {
  multiplier = value;
  OnSetMultiplier(value);
}

Tween ProgressBarBase::SetValue(float value, float seconds, Ease ease, bool startsFromView, float delay) {
  return SetValueFromTo(startsFromView ? ViewValue() : _currentValue, value, seconds, ease, delay);
}
Tween ProgressBarBase::SetValueFromTo(float from, float to, float seconds, Ease ease, float delay) {
  // The goal is stored before anything moves, so Value gives the end of the animation from its
  // first frame on.
  _currentValue = Clamped(to);
  return AnimateBar(Clamped(from), Clamped(to), seconds, ease, delay);
}
Tween ProgressBarBase::AnimateBar(float from, float to, float seconds, Ease ease, float delay) {
  // One tween at a time drives the view. As `_currentValue` is left alone here,
  // FinishAnimationsImmediately goes to the stored value and not to `to`.
  _tween.Kill();
  _tween = Engine::TweenFrom(from, to, seconds, [this](float value) { UpdateView(value); })
               .SetEase(ease)
               .SetDelay(delay)
               .SetTarget(*this);
  return _tween;
}

Tween ProgressBarBase::SetValue_Speed(float value, float secondsPerBar, Ease ease, bool startsFromView) {
  return SetValueFromTo_Speed(startsFromView ? ViewValue() : _currentValue, value, secondsPerBar, ease);
}
Tween ProgressBarBase::SetValueFromTo_Speed(float from, float to, float secondsPerBar, Ease ease) {
  // The time is for a whole bar: from 0.2 to 0.7 at 2 seconds per bar takes 1 second. Both ends
  // are clamped first, so a goal of 3 costs no more time than a goal of 1.
  return SetValueFromTo(from, to, std::abs(Clamped(to) - Clamped(from)) * secondsPerBar, ease);
}

void ProgressBarBase::SetValueImmediately(float value) {
  _currentValue = Clamped(value);
  FinishAnimationsImmediately();
}
void ProgressBarBase::FinishAnimationsImmediately() {
  _tween.Kill();
  UpdateView(_currentValue);
}

void ImageProgressBar::VisitFields(Engine::FieldVisitor& visitor) {
  ProgressBarBase::VisitFields(visitor);
  visitor.Fields("progressText, minFill, maxFill, image", {progressText, minFill, maxFill, image});
}

void ImageProgressBar::UpdateView(float value) {
  // Halves go to the even number.
  if (progressText)
    progressText->SetText(
        fmt::format("{:.0f}/{:.0f}", std::nearbyint(Multiplier() * value), std::nearbyint(Multiplier())));
  // Only the picture is held between the limits, not the label. With a minFill of 0.1, a value of
  // 0 reads "0/12" yet shows a tenth, and ViewValue then gives 0.1.
  image->SetFillAmount(std::clamp(value, minFill, maxFill));
}

void RubbersCounterProgressBar::VisitFields(Engine::FieldVisitor& visitor) {
  ImageProgressBar::VisitFields(visitor);
  visitor.Fields("quickFill", {quickFill});
}
void RubbersCounterProgressBar::OnDestroy() {
  ImageProgressBar::OnDestroy();
  _colorAnimation.Kill();
}
void RubbersCounterProgressBar::SetQuickFillProgress(float progress) {
  quickFill->SetFillAmount(std::clamp(progress, minFill, maxFill));
}
Tween RubbersCounterProgressBar::AnimateColor(const Color& color, float seconds, Ease ease, float delay) {
  // The colour has a tween of its own, so it can change while the bar is filling.
  _colorAnimation.Kill();
  auto fill = image;
  // Out of white: red and green would mix to brown.
  _colorAnimation = Engine::TweenFrom(0, 1, seconds,
                                      [fill, color](float part) {
                                        fill->color = Engine::Mix(Color{1, 1, 1, 1}, color, part);
                                      })
                        .SetEase(ease)
                        .SetDelay(delay)
                        .SetTarget(*fill);
  return _colorAnimation;
}

void ScrollProgressBar::VisitFields(Engine::FieldVisitor& visitor) {
  ProgressBarBase::VisitFields(visitor);
  visitor.Fields("handle, isSlider", {handle, isSlider});
}
void ScrollProgressBar::UpdateView(float value) {
  _shown = value;
  // At 0.3 a scrollbar's handle spans 0 to 0.3, while a slider's has both anchors at 0.3. The
  // vertical anchors stay as they were.
  handle->SetAnchors({isSlider ? value : 0, handle->AnchorMin().y}, {value, handle->AnchorMax().y});
}

void TransformProgressBar::VisitFields(Engine::FieldVisitor& visitor) {
  ProgressBarBase::VisitFields(visitor);
  visitor.Fields("viewRoot, handle", {viewRoot, handle});
}
void TransformProgressBar::UpdateView(float value) {
  auto scale = handle->LocalScale();
  handle->SetLocalScale({value, scale.y, scale.z});
}
void TransformProgressBar::SwitchOn() {
  if (viewRoot) viewRoot->Object().SetActive(true);
}
void TransformProgressBar::SwitchOff() {
  if (viewRoot) viewRoot->Object().SetActive(false);
}

Tween DoubleProgressBar::Blick(float seconds) {
  _blickTween.Kill();
  auto light = blickBar;
  auto fade = [light](float alpha, float duration) {
    return Engine::TweenTo([light] { return light->color.a; }, [light](float a) { light->color.a = a; },
                           alpha, duration)
        .SetTarget(*light);
  };
  light->SetEnabled(true);
  // An earlier light may have been killed halfway, so this one starts from dark. Of 2 seconds it
  // takes 1.2 to brighten and 0.8 to fade.
  light->color.a = 0;
  _blickTween = Sequence::New().Append(fade(0.8f, 0.6f * seconds)).Append(fade(0, 0.4f * seconds));
  return _blickTween;
}

void UITimer::Init() {
  // Claims to be shown, as HideImmediately does nothing otherwise and the root would stay as the
  // scene left it.
  _isShown = true;
  HideImmediately();
}
void UITimer::ShowImmediately() {
  if (!std::exchange(_isShown, true)) root->Object().SetActive(true);
}
void UITimer::HideImmediately() {
  if (std::exchange(_isShown, false)) root->Object().SetActive(false);
}
void UITimer::SetProgress(float secondsLeft, float allSeconds) {
  // A second that has begun counts in full: 2.4 reads 3. The minimum keeps a fresh timer of 10
  // from reading 11.
  number->SetNumber(static_cast<int>(std::min(std::floor(secondsLeft) + 1, allSeconds)));
  image->SetFillAmount(allSeconds > 0 ? secondsLeft / allSeconds : 0);
}

}  // namespace Vadirivu
