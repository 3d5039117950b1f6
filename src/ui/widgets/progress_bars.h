#pragma once

#include "ui/views/text_component.h"
#include "ui/views/view.h"

namespace Vadirivu {

/// Shows a part of something, 0 to 1. `Value` is where it goes, `ViewValue` what is seen now.
class ProgressBarBase : public View {
 public:
  float Value() const { return _currentValue; }
  float Multiplier() const { return multiplier; }
  /// What the whole stands for in its label: "6/12".
  void SetMultiplier(float value);

  // Each returns the running tween.

  Engine::Tween SetValue(float value, float seconds, Engine::Ease ease = Engine::Ease::OutQuad,
                         bool startsFromView = true, float delay = 0);
  Engine::Tween SetValueFromTo(float from, float to, float seconds, Engine::Ease ease = Engine::Ease::OutQuad,
                               float delay = 0);
  /// Moves what is seen, and leaves `Value`.
  Engine::Tween AnimateBar(float from, float to, float seconds, Engine::Ease ease = Engine::Ease::OutQuad,
                           float delay = 0);
  Engine::Tween SetValue_Speed(float value, float secondsPerBar, Engine::Ease ease = Engine::Ease::OutQuad,
                               bool startsFromView = true);
  Engine::Tween SetValueFromTo_Speed(float from, float to, float secondsPerBar,
                                     Engine::Ease ease = Engine::Ease::OutQuad);

  void SetValueImmediately(float value);
  void FinishAnimationsImmediately();

  virtual float ViewValue() const { return 0; }
  // Without the view's events and animations.
  virtual void SwitchOn() { Object().SetActive(true); }
  virtual void SwitchOff() { Object().SetActive(false); }

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  virtual void UpdateView(float /*value*/) {}
  virtual void OnSetMultiplier(float) {}
  void OnDestroy() override;

 private:
  float multiplier = 1, _currentValue = 0;
  Engine::Tween _tween;
};

class ImageProgressBar : public ProgressBarBase {
 public:
  float ViewValue() const override { return image->FillAmount(); }
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void UpdateView(float value) override;

  Ref<UITextComponent> progressText;
  float minFill = 0, maxFill = 1;
  Ref<Engine::Image> image;
};

class RubbersCounterProgressBar : public ImageProgressBar {
 public:
  /// A second bar, which is there at once.
  void SetQuickFillProgress(float progress);
  Engine::Tween AnimateColor(const Color& color, float seconds, Engine::Ease ease, float delay);
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnDestroy() override;

 private:
  Engine::OptionalRef<Engine::Image> quickFill;
  Engine::Tween _colorAnimation;
};

/// Shows it as the size of a scrollbar's handle, or where a slider's handle stands.
class ScrollProgressBar : public ProgressBarBase {
 public:
  float ViewValue() const override { return _shown; }
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void UpdateView(float value) override;

 private:
  Ref<Engine::Rectangle> handle;
  bool isSlider = false;
  float _shown = 0;
};

class TransformProgressBar : public ProgressBarBase {
 public:
  float ViewValue() const override { return handle->LocalScale().x; }
  void SwitchOn() override;
  void SwitchOff() override;
  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void UpdateView(float value) override;

 private:
  Engine::OptionalRef<Transform> viewRoot;
  Ref<Transform> handle;
};

/// One bar over another, and a light that runs over both.
class DoubleProgressBar : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  ProgressBarBase& BackgroundBar() const { return *backgroundBar; }
  Engine::Tween Blick(float seconds);
  FIELDS(foregroundBar, backgroundBar, blickBar)

 protected:
  void OnDestroy() override { _blickTween.Kill(); }

 private:
  Ref<ProgressBarBase> foregroundBar, backgroundBar;
  Ref<Engine::Image> blickBar;
  Engine::Tween _blickTween;
};

/// A badge that counts seconds down.
class UITimer : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init();
  void ShowImmediately();
  void HideImmediately();
  void SetProgress(float secondsLeft, float allSeconds);
  FIELDS(root, number, image)

 private:
  Ref<Transform> root;
  Ref<Engine::Label> number;
  Ref<Engine::Image> image;
  bool _isShown = false;
};

}  // namespace Vadirivu
