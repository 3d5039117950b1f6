#pragma once

#include "ui/views/ui_main.h"
#include "ui/widgets/dark_zone.h"

// Hands that show what to do, and the dark round it:
//
//   auto& hands = UIMain::Get().GetWindow<TutorialHands>();
//   hands.PointAt(*hands.obliqueHand, [] { return TutorialHands::OnScreen(Button().Rect->Center()); }, t);
//   hands.Swipe(from, to, t, true);
//   ...
//   co_await hands.swipeHand->Animate(from, to, t);  // once

namespace Vadirivu {

/// Where something is seen now, as a viewport point. It is asked in each frame: boards move, and windows change their size.
using PlaceOnScreen = std::function<Vector2()>;

/// Taps a place as long as it is shown.
class ClickHand : public View {
 public:
  Vector2 Position() const { return root->AnchoredPosition(); }
  void SetPosition(const Vector2& anchoredPosition);
  FIELDS_OF(View, root, hand, startPoint, targetPoint)

 protected:
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  Ref<Engine::Rectangle> root, hand, startPoint, targetPoint;
  Engine::OwnedTween _tap{Token()};
};

/// Presses, draws its finger along a way and lifts it.
class SwipeHand : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// Ends with the swipe, or when that is stopped.
  Task<> Animate(PlaceOnScreen from, PlaceOnScreen to, CancellationToken token);
  /// Again and again, until it is stopped.
  void AnimateOnAndOn(PlaceOnScreen from, PlaceOnScreen to) { Start(std::move(from), std::move(to), -1); }
  void StopAnimate();
  bool IsSwiping() const { return _swipe.IsPlaying(); }
  FIELDS(hand, round, startPoint, targetPoint)

 private:
  void Start(PlaceOnScreen from, PlaceOnScreen to, int loops);

  Ref<Engine::Rectangle> hand, startPoint, targetPoint;
  Engine::OptionalRef<Transform> round;  // the ring under the finger
  Engine::OwnedTween _swipe{Token()}, _fade{Token()};
  float _way = 0;  // from 0 to 1
};

/// Two fingers that go apart.
class ZoomHand : public View {
 public:
  void StartAnimate();
  void StopAnimate() { _pinch.Kill(); }
  FIELDS_OF(View, arrow, main, main2, mainTarget, mainTarget2, hand, hand2, startPoint, startPoint2,
            targetPoint, targetPoint2)

 protected:
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  Ref<Engine::Rectangle> arrow, main, main2, mainTarget, mainTarget2;
  Ref<Engine::Rectangle> hand, hand2, startPoint, startPoint2, targetPoint, targetPoint2;
  Engine::OwnedTween _pinch{Token()};
};

class TutorialHands : public ScreenView {
 public:
  Ref<ClickHand> obliqueHand, tinyHand, tinyHandLeft, verticalHand;
  Ref<SwipeHand> swipeHand;
  Ref<ZoomHand> zoomHand;
  Ref<View> zoomWheel;
  Ref<DarkZone> darkZone;
  Ref<LineDarkZone> lineDarkZone;

  /// The size of its canvas on this screen. Hands count from its lower left.
  Vector2 CanvasResolution() const { return Rect->Size(); }
  /// Where a point of another screen is seen.
  static Vector2 OnScreen(const Vector3& point);

  // These end with their token.

  void PointAt(ClickHand& hand, PlaceOnScreen place, const CancellationToken& until);
  /// Again and again; with light on the way, and all else dark.
  void Swipe(PlaceOnScreen from, PlaceOnScreen to, const CancellationToken& until, bool isLit = false);

  /// Whether a hand shows what to do.
  bool IsTeaching() const;

  /// How the player can zoom: by two fingers, or by a mouse's wheel.
  View& Zoom();

  FIELDS_OF(ScreenView, obliqueHand, tinyHand, tinyHandLeft, verticalHand, swipeHand, zoomHand, zoomWheel,
            darkZone, lineDarkZone)

 protected:
  void OnInit() override;

 private:
  void MakeWay();
};

}  // namespace Vadirivu
