/*
 * Gives the buttons and small views their reading of data and their reactions. A touch reaches
 * `Press` through the pointer hooks in the header, and each press replaces the tween of the one
 * before. A fillable button adds a fill level that decides whether clicks are accepted.
 */
#include "ui/views/buttons.h"

namespace Vadirivu {

static const NamedComponent<ButtonView> button("ButtonView");
static const NamedComponent<FillableButtonView> fillable("FillableButtonView");
static const NamedComponent<BounceableView> bounceable("BounceableView");
static const NamedComponent<CounterView> counter("CounterView");
static const NamedComponent<ColoredView> colored("ColoredView");

ButtonView::ButtonView() = default;
ButtonView::~ButtonView() = default;

void ButtonView::VisitFields(Engine::FieldVisitor& visitor) {
  ClickableView::VisitFields(visitor);
  visitor.Fields("sign, signs, blink, bounce, blockAnimationsOnNonInteractable",
                 {sign, signs, blink, bounce, BlockAnimationsOnNonInteractable});
}

ButtonView& ButtonView::SetupSign(const std::string& text) {
  // The single sign is optional and is tested first, while every entry of `signs` is used as it
  // is.
  if (sign) sign->text = text;
  for (auto& other : signs) other->SetRawText(text);
  return *this;
}

void ButtonView::Press(const ToolKit::Motion& motion) {
  // The old motion stops even if no new one follows, so a button that is switched off between down
  // and up isn't left with two motions at odds.
  pointerTween.Kill();
  if (IsInteractable() || !BlockAnimationsOnNonInteractable) pointerTween = Animate(motion);
}

void FillableButtonView::VisitFields(Engine::FieldVisitor& visitor) {
  ButtonView::VisitFields(visitor);
  visitor.Fields("fillImage, fillSpeed, fillEase", {fillImage, fillSpeed, fillEase});
}

void FillableButtonView::FillUpdate(float /*oldValue*/, float newValue) {
  // Keeps the old state so that attention changes only when the border at 1 is crossed: 0.8 to 1
  // turns it on, a second 1 does nothing.
  bool wasFilled = std::exchange(_isFilled, newValue >= 1);
  _fillTween.Kill();
  auto image = fillImage;
  // Speed-based, so `fillSpeed` is a rate: from 0.2 to 0.7 at 0.5 takes one second.
  _fillTween = Engine::TweenTo([image] { return image->FillAmount(); },
                               [image](float amount) { image->SetFillAmount(amount); }, newValue, fillSpeed)
                   .SetSpeedBased()
                   .SetUnscaled()
                   .SetEase(fillEase)
                   .SetTarget(*image);
  // Follows the new value at once, not the picture, which may still be filling.
  IsInteractableInternal = _isFilled;
  if (_isFilled != wasFilled) _isFilled ? EnableAttention(-1) : DisableAttention();
}

void FillableButtonView::OnDestroy() {
  ButtonView::OnDestroy();
  _fillTween.Kill();
}

void BounceableView::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("bounce", {bounce});
}

void CounterView::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("attentionRect, text", {attentionRect, text});
}

void CounterView::OnInit() {
  // Must be set before `UpdateView` asks for attention.
  Rect = attentionRect;
}

void CounterView::UpdateView(int value) {
  text->SetNumber(value);
  EnableAttention(1);
}

void ColoredView::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("image", {image});
}

}  // namespace Vadirivu
