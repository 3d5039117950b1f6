#pragma once

#include "ui/widgets/chests.h"

// Indicators that the screen above the board shows for a moment:
//
//   keys->SetupStart(1);                  // he has one
//   keys->ShowLast(0.3f);                 // finds the second
//
//   jigsaw->SetupImage(part);
//   jigsaw->ShowLast(0.3f);

namespace Vadirivu {

/// "Tap to play", which swells and shrinks while it is shown.
class TapToPlayView : public View {
 public:
  FIELDS_OF(View, text, bounceDuration, bounceScale, bounceEase)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  Ref<Transform> text;
  float bounceDuration = 0.6f, bounceScale = 0.08f;
  Engine::Ease bounceEase = Engine::Ease::InOutSine;
  Vector3 _originalScale{1};
  Engine::OwnedTween _bounce{Token()};
};

/// The edge of the screen in the colour of the place.
class VignetteView : public View {
 public:
  void SetupColor(const Color& color);
  FIELDS_OF(View, partsImages)

 private:
  std::vector<Ref<Engine::Image>> partsImages;
};

/// The chest keys that the player carries.
class Keys : public View {
 public:
  void SetupStart(int count);
  /// One more fades in. An empty tween when he has all.
  Engine::Tween ShowLast(float seconds);
  void HideLast();
  /// Where a found key flies to.
  Ref<Engine::Rectangle> KeyMovePoint;
  FIELDS_OF(View, keys, KeyMovePoint)

 private:
  std::vector<Ref<ChestKey>> keys;
};

/// The part of a picture that the level hides.
class JigsawView : public View {
 public:
  void SetupImage(const Engine::Sprite& sprite);
  Engine::Tween ShowLast(float seconds);
  void HideLast();
  void Reset();
  /// Where the found part flies to.
  Ref<Engine::Rectangle> JigMovePoint;
  FIELDS_OF(View, piece, pattern, JigMovePoint)

 private:
  Ref<ChestKey> piece;
  Ref<Engine::Image> pattern;  // its silhouette
};

}  // namespace Vadirivu
