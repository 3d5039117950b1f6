#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"
#include "framework/module.h"

// Small movements of buttons and icons. Each stops its tweens when it ends.

namespace Vadirivu {

/// A shine that runs over a button, which swells meanwhile.
class BlinkAnimator : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  BlinkAnimator();
  ~BlinkAnimator() override;
  void StartAnimate();
  void StopAnimate(bool resetsScale);
  void PauseAnimate();
  void ContinueAnimate();

  FIELDS(bounceRoot, blink, blinkAlpha, bounceScale, startBlinkPos, endBlinkPos, blinkDuration, blinkDelay,
         blinkEase, bounceEase)

 protected:
  void OnDestroy() override { KillAll(); }

 private:
  void KillAll();
  void Fade(float alpha);

  Engine::OptionalRef<Transform> bounceRoot;
  Ref<Engine::Image> blink;
  float blinkAlpha = 0.8f, bounceScale = 1.06f;
  float startBlinkPos = -200, endBlinkPos = 200;  // the shine's local x
  float blinkDuration = 0.6f, blinkDelay = 1.4f;
  Engine::Ease blinkEase = Engine::Ease::InOutSine, bounceEase = Engine::Ease::InOutSine;
  std::vector<Engine::Tween> _tweens;
  std::optional<Vector3> _defaultScale;
};

class BounceAnimator : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void StartContinuousAnimate() { Animate(-1); }
  void SingleTimeAnimate() { Animate(2); }
  /// Leaves it at scale 1.
  void StopAnimate();
  Transform& GetTransform() const { return bounceRoot ? bounceRoot->Object().transform : Object().transform; }

  FIELDS(bounceRoot, bounceScale, bounceDuration, bounceDelay, bounceEase)

 protected:
  void OnDestroy() override { _bounceTween.Kill(); }

 private:
  void Animate(int loops);

  Engine::OptionalRef<Engine::Rectangle> bounceRoot;
  float bounceScale = 1.16f, bounceDuration = 0.8f;
  float bounceDelay = 0;  // for what still springs into its place
  Engine::Ease bounceEase = Engine::Ease::OutQuad;
  Engine::Tween _bounceTween;
};

/// Darkens a picture under the finger.
class ColorChangeAnimator : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void AnimateIn() { Animate(inColor); }
  void AnimateOut() { Animate(outColor); }
  void AnimateOutImmediately();

  FIELDS(image, inColor, outColor, fadeDuration, fadeEase)

 protected:
  void OnCreate() override;
  void OnDestroy() override { _animationTween.Kill(); }

 private:
  void Animate(const Color& color);

  Engine::OptionalRef<Engine::Image> image;  // by default that of its own object
  Color inColor{0.78f, 0.78f, 0.78f, 1}, outColor;
  float fadeDuration = 0.1f;
  Engine::Ease fadeEase = Engine::Ease::OutQuad;
  Engine::Tween _animationTween;
};

/// Lets an icon glow and swell.
class GlowAnimator : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init();  // keeps how the icon looks now
  void StartGlowAnimation();
  void StopGlowAnimation();

  FIELDS(glowIcon, glowAnimationDuration, glowAnimationEase, endGlowColor, endGlowScale)

 protected:
  void OnDestroy() override { _glowTween.Kill(); }

 private:
  Engine::Tween TintAndScale(const Color& color, const Vector3& scale) const;

  Ref<Engine::Image> glowIcon;
  float glowAnimationDuration = 0.5f;
  Engine::Ease glowAnimationEase = Engine::Ease::InOutSine;
  Color endGlowColor;
  float endGlowScale = 1.05f;
  Engine::Tween _glowTween;
  Color _startColor{0, 0, 0, 0};
  Vector3 _startScale{0};
};

/// Turns its object as long as it is active.
class RotateAnimator : public Engine::Component {
 public:
  FIELDS(rotation, duration, delay, ease)

 protected:
  void OnEnable() override;
  void OnDisable() override { _tween.Kill(); }

 private:
  Vector3 rotation{0, 0, -360};  // degrees in each loop
  float duration = 10, delay = 0;
  Engine::Ease ease = Engine::Ease::Linear;
  Engine::Tween _tween;
};

/// Keeps a full-screen rectangle below a notch: it shrinks about its pivot until its top fits, and stays as
/// wide as the screen.
class SafeArea : public Engine::Component {
 public:
  void SetSafeArea(const Engine::Area& safeArea);

 protected:
  void OnEnable() override;
};

/// For what stands left of the middle, as counters need the room: where the screen is wider, it comes nearer to the middle.
class MiddleFitter : public Engine::Component {
 public:
  FIELDS(aside)

 protected:
  void OnCreate() override;

 private:
  void Fit();
  float aside = 72;  // on a narrow screen, in units of the canvas
};

/// Puts a rectangle's anchors at the corners of the safe area.
class SafeAreaFitter : public Engine::Component {
 protected:
  void OnCreate() override;

 private:
  void Fit();
};

}  // namespace Vadirivu
