/*
 * Runs tweens on images and transforms for small button and icon effects, and fits rectangles to
 * the screen's shape and safe area. An animator keeps the handles of its running tweens and kills
 * them before it starts others on the same property, as two at once would both write it.
 * `GlowAnimator` needs `Init` before its first start, since it returns to the look kept there. The
 * fitters work out anchors or scale from the screen's present size, at creation and again whenever
 * it is resized, while `SafeArea` does so when it is enabled or told an area.
 */
#include "ui/views/small_animators.h"

#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"

namespace Vadirivu {

using namespace Engine;

static const NamedComponent<BlinkAnimator> blink("BlinkAnimator");
static const NamedComponent<BounceAnimator> bounce("BounceAnimator");
static const NamedComponent<ColorChangeAnimator> colorChange("ColorChangeAnimator");
static const NamedComponent<GlowAnimator> glow("GlowAnimator");
static const NamedComponent<RotateAnimator> rotate("RotateAnimator");
static const NamedComponent<Vadirivu::SafeArea> safeArea("SafeArea");
static const NamedComponent<MiddleFitter> middleFitter("MiddleFitter");
static const NamedComponent<SafeAreaFitter> safeAreaFitter("SafeAreaFitter");

static Tween TintTo(const Ref<Image>& image, const Color& color, float seconds) {
  return TweenTo([image] { return image->color; }, [image](Color tint) { image->color = tint; }, color,
                 seconds)
      .SetTarget(*image);
}

BlinkAnimator::BlinkAnimator() = default;
BlinkAnimator::~BlinkAnimator() = default;

void BlinkAnimator::KillAll() {
  for (auto& tween : _tweens) tween.Kill();
  _tweens.clear();
}

// Only adds a tween and leaves earlier ones running, so callers empty `_tweens` first.
void BlinkAnimator::Fade(float alpha) {
  _tweens.push_back(TintTo(blink, blink->color.WithAlpha(alpha), 0.1f));
}

void BlinkAnimator::StartAnimate() {
  // This puts the scale back, but also starts a fade to 0. `KillAll` has to follow, or that fade
  // would work against the one to `blinkAlpha`.
  StopAnimate(true);
  KillAll();
  auto& shine = blink->Object().transform;
  shine.SetLocalPosition({startBlinkPos, shine.LocalPosition().y, shine.LocalPosition().z});
  Fade(blinkAlpha);
  _tweens.push_back(LocalMoveTo(shine, Axis::X, endBlinkPos, blinkDuration)
                        .SetDelay(blinkDelay)
                        .SetEase(blinkEase)
                        .SetLoops(-1));
  // One way takes half of a shine and its delay: by default (0.6 + 1.4) * 0.5 = 1 second up and 1
  // second back.
  _tweens.push_back(ScaleTo(*bounceRoot, *_defaultScale * bounceScale, (blinkDuration + blinkDelay) * 0.5f)
                        .SetLoops(-1, LoopKind::Yoyo)
                        .SetEase(bounceEase));
}

void BlinkAnimator::StopAnimate(bool resetsScale) {
  // Kept only once, before the first swelling. Taken again later, it could be a scale halfway
  // through a bounce.
  if (resetsScale && !_defaultScale) _defaultScale = bounceRoot->LocalScale();
  KillAll();
  Fade(0);
  if (resetsScale) bounceRoot->SetLocalScale(*_defaultScale);
}

void BlinkAnimator::PauseAnimate() {
  for (auto& tween : _tweens) tween.Pause();
}
void BlinkAnimator::ContinueAnimate() {
  for (auto& tween : _tweens) tween.Play();
}

// With Yoyo each loop is one way, so 2 loops swell and come back, and -1 goes on without end.
void BounceAnimator::Animate(int loops) {
  StopAnimate();
  _bounceTween = ScaleTo(GetTransform(), bounceScale, bounceDuration * 0.5f)
                     .SetDelay(bounceDelay)
                     .SetLoops(loops, LoopKind::Yoyo)
                     .SetEase(bounceEase);
}

void BounceAnimator::StopAnimate() {
  _bounceTween.Kill();
  GetTransform().SetLocalScale(1);
}

void ColorChangeAnimator::OnCreate() {
  if (auto* found = Object().TryGet<Image>(); found && !image) image = *found;
}
void ColorChangeAnimator::Animate(const Color& color) {
  _animationTween.Kill();
  _animationTween = TintTo(image, color, fadeDuration).SetEase(fadeEase);
}
void ColorChangeAnimator::AnimateOutImmediately() {
  _animationTween.Kill();
  image->color = outColor;
}

// Call it while the icon is at rest. Without it the kept color is transparent and the kept scale
// 0.
void GlowAnimator::Init() {
  _startColor = glowIcon->color;
  _startScale = glowIcon->Object().transform.LocalScale();
}

Tween GlowAnimator::TintAndScale(const Color& color, const Vector3& scale) const {
  return Sequence::New()
      .Append(TintTo(glowIcon, color, glowAnimationDuration).SetEase(glowAnimationEase))
      .Join(ScaleTo(glowIcon->Object().transform, scale, glowAnimationDuration).SetEase(glowAnimationEase));
}

void GlowAnimator::StartGlowAnimation() {
  _glowTween.Kill();
  // Each round ends at the kept look, so it must also begin there, or the loop would jump.
  glowIcon->color = _startColor;
  glowIcon->Object().transform.SetLocalScale(_startScale);
  _glowTween = Sequence::New()
                   .Append(TintAndScale(endGlowColor, Vector3(endGlowScale)))
                   .Append(TintAndScale(_startColor, _startScale))
                   .SetLoops(-1);
}

void GlowAnimator::StopGlowAnimation() {
  // The way back starts from wherever the killed glow left the icon.
  _glowTween.Kill();
  _glowTween = TintAndScale(_startColor, _startScale);
}

// Incremental loops go on from the angle reached, so a `rotation` that is no whole turn doesn't
// snap back either.
void RotateAnimator::OnEnable() {
  _tween = LocalRotateBy(Object().transform, rotation, duration)
               .SetDelay(delay)
               .SetEase(ease)
               .SetLoops(-1, LoopKind::Incremental);
}

void Vadirivu::SafeArea::OnEnable() {
  auto& screen = Screen::Get();
  SetSafeArea({screen.SafeMin(), screen.SafeMax()});
}

void Vadirivu::SafeArea::SetSafeArea(const Area& safeArea) {
  auto& rectangle = Object().Get<Rectangle>();
  auto isAt = [](const Vector2& anchor, const Vector2& corner) {
    auto off = anchor - corner;
    return glm::dot(off, off) < 1e-10f;
  };
  if (!isAt(rectangle.AnchorMin(), {0, 0}) || !isAt(rectangle.AnchorMax(), {1, 1})) return;
  // Clears the widening of an earlier call, which `Width` would otherwise include.
  rectangle.SetOffsetMin({0, 0});
  rectangle.SetOffsetMax({0, 0});
  float width = rectangle.Width(), screenHeight = Screen::Get().Size().y;
  if (screenHeight < 1 || safeArea.Size().y <= 0) return;
  // The top lies 1 - pivot above the pivot, and only that part shrinks. With a height of 2000, a
  // safe top of 1900 and a pivot of 0.5, it is 1 - 0.05 / 0.5 = 0.9, which puts the top at 0.5 +
  // 0.9 * 0.5 = 0.95.
  float scale = 1 - (1 - safeArea.max.y / screenHeight) / (1 - rectangle.Pivot().y);
  // Written this way round it also catches NaN, which a pivot at the very top gives when nothing
  // is cut off.
  if (!(scale > 0)) scale = 1;
  Object().transform.SetLocalScale(scale);
  // A width of 900 at scale 0.9 has to become 1000, so 50 go to each side.
  float wider = (width / scale - width) * 0.5f;
  rectangle.SetOffsetMin({-wider, 0});
  rectangle.SetOffsetMax({wider, 0});
}

void MiddleFitter::OnCreate() {
  Fit();
  Screen::Get().Resized.Subscribe(Token(), [this] { Fit(); });
}

void MiddleFitter::Fit() {
  auto& least = Canvas::Of(Object()).reference;
  float width = std::max(least.y * Screen::Get().Aspect(), least.x);
  // Half of the extra width, but at most `aside`. With a reference width of 1000 and a real one of
  // 1200 it is 0.5 + 72 / 1200 = 0.56; without extra width it stays 0.5.
  float middle = 0.5f + std::min((width - least.x) / 2, aside) / width;
  Object().Get<Rectangle>().SetAnchors({middle, 1}, {middle, 1});
}

void SafeAreaFitter::OnCreate() {
  Fit();
  Screen::Get().Resized.Subscribe(Token(), [this] { Fit(); });
}

void SafeAreaFitter::Fit() {
  auto& screen = Screen::Get();
  Object().Get<Rectangle>().SetAnchors(screen.SafeMin() / screen.Size(), screen.SafeMax() / screen.Size());
}

}  // namespace Vadirivu
