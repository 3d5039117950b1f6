#pragma once

#include "engine/ui/label.h"
#include "ui/views/clickable_view.h"
#include "ui/views/small_animators.h"
#include "ui/views/text_component.h"

namespace Vadirivu {

/// A button gives way under the finger:
///
///   { "template": "ui/button.json", "name": "PlayButton",
///     "children": [{ "name": "Sign", "components": { "Label": { "text": "Play" } } }] }
class ButtonView : public ClickableView {
 public:
  ButtonView();
  ~ButtonView() override;

  void StartBlink() { blink->StartAnimate(); }
  void StopBlink() { blink->StopAnimate(true); }
  void StartBounce() { bounce->StartContinuousAnimate(); }
  void StopBounce() { bounce->StopAnimate(); }
  /// Writes its caption.
  ButtonView& SetupSign(const std::string& text);
  /// If set, it doesn't give way while its owner has switched it off.
  bool BlockAnimationsOnNonInteractable = false;

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnPointerDown() override { Press(downMotion); }
  void OnPointerUp() override { Press(upMotion); }

 private:
  void Press(const ToolKit::Motion& motion);

  Engine::OptionalRef<Engine::Label> sign;
  std::vector<Ref<UITextComponent>> signs;
  Engine::OptionalRef<BlinkAnimator> blink;
  Ref<BounceAnimator> bounce;
};

/// A button that takes clicks once it is full.
class FillableButtonView : public ButtonView {
 public:
  void FillUpdate(float oldValue, float newValue);
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnDestroy() override;

 private:
  Ref<Engine::Image> fillImage;
  float fillSpeed = 1;  // of the whole, in a second
  Engine::Ease fillEase = Engine::Ease::OutQuad;
  Engine::Tween _fillTween;
  bool _isFilled = false;
};

/// Bounces as long as it is shown.
class BounceableView : public View {
 public:
  void StartBounce() { bounce->StartContinuousAnimate(); }
  void StopBounce() { bounce->StopAnimate(); }
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnAfterShow() override { StartBounce(); }
  void OnAfterHide() override { StopBounce(); }

 private:
  Ref<BounceAnimator> bounce;
};

/// A number that draws the eye when it changes.
class CounterView : public View {
 public:
  void UpdateView(int value);
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnInit() override;

 private:
  Ref<Engine::Rectangle> attentionRect;  // what its animations move
  Ref<Engine::Label> text;
};

/// A view with a picture to tint.
class ColoredView : public View {
 public:
  Engine::Image& Image() const { return *image; }
  void VisitFields(Engine::FieldVisitor& visitor);

 private:
  Ref<Engine::Image> image;
};

}  // namespace Vadirivu
