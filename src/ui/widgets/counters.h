#pragma once

#include "engine/ui/label.h"
#include "services/progress/rewards.h"
#include "ui/views/layouts.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

/// A number with a word before it: "CHALLENGE 3", "2/5". It draws the eye when it changes.
class UniversalCounter : public View {
 public:
  int Value() const { return currV; }
  Transform& Icon() const { return icon->Object().transform; }

  UniversalCounter& SetupMax(int max);  // -1 is as much as there can be
  UniversalCounter& SetupMin(int min);
  UniversalCounter& SetupStart(int value);  // even beyond its ends
  UniversalCounter& SetupStartImmediately(int value);
  UniversalCounter& SetupIcon(const Engine::Sprite& sprite);
  UniversalCounter& SetupPrefix(const std::string& text, bool addsSpace);
  UniversalCounter& SetupShowMax(bool isShown);

  // All stay within minimum and maximum.
  void Add(int amount = 1);
  /// False, and nothing changes, when there is not enough.
  bool Subtract(int amount = 1);
  void UpdateV(int value);
  void UpdateV(int value, int max);

  void UpdateView();
  void UpdateViewImmediately() { SetView(currV); }
  void SetView(int value);

  void VisitFields(Engine::FieldVisitor& visitor);

 private:
  int Clamped(std::int64_t value) const;

  std::string localization;  // the key of a text with a place for the number
  Engine::OptionalRef<Engine::Image> icon;
  Ref<Engine::Label> counter;
  int minV = 0, maxV = 0, currV = 0;
  std::string prefix;
  bool showMax = true;
};

/// A currency of the idle game: its counter shakes when there is not enough.
class CounterContainer : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  View& Counter() const { return *counter; }
  UniversalCounter& SourceCounter() const { return *counter; }
  ToolKit::SequenceAnimator& ShakeAnimator() const { return *shakeAnimator; }
  void ActivateBg() { counterBg->SetEnabled(true); }
  void DeactivateBg() { counterBg->SetEnabled(false); }
  FIELDS(counter, counterBg, shakeAnimator)

 private:
  Ref<UniversalCounter> counter;
  Engine::OptionalRef<Engine::Image> counterBg;
  Ref<ToolKit::SequenceAnimator> shakeAnimator;
};

class SplashView;

/// Places of the UI behind which props of the environment stand, by id.
class EnvironmentPropsPoints : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  struct PropPositionerPointInfo {
    int ID = 0;
    Ref<Transform> point;
    FIELDS(ID, point)
  };
  /// False, and the fallback, when there is none.
  bool TryGetPoint(int id, Ref<Transform>& point) const;
  FIELDS(points, fallbackPoint)

 private:
  std::vector<PropPositionerPointInfo> points;
  Engine::OptionalRef<Transform> fallbackPoint;
};

/// Flies icons from where something was earned to the counter that it adds to, or to `endPoint` in a game that has counters
/// of its own.
class GemsTransporter : public IGemsTransporter {
 public:
  /// Whatever flies goes on over the next screens.
  void OutlastScreen();
  float Duration() const override { return duration; }
  /// Move it to where something is earned.
  Transform& StartPoint() const { return *startPoint; }
  Engine::Tween TransportGem(bool isOnlyLeft) override;
  Engine::Tween TransportGem(const Vector3& from) override;
  Engine::Tween TransportGem(const Vector3& from, const Vector3& to, bool isOnlyLeft);
  Engine::Tween TransportHammer() override;
  /// All icons are back, wherever they were.
  void Reset();
  /// Those that fly.
  int FlyingCount() const { return static_cast<int>(_flying.size()); }

  FIELDS(gemScale, horizontalOffsetRange, horizontalLeftOffsetRange, duration, moveEase, gemTemplate,
         startPoint, endPoint)

 private:
  Engine::Tween Fly(const Vector3& from, const UniversalCounter& to, bool isOnlyLeft);
  SceneObject& TakeIcon();
  void ReturnIcon(SceneObject& icon);

  Vector3 gemScale{1};
  Vector2 horizontalOffsetRange{-0.25f, 0.25f}, horizontalLeftOffsetRange{-0.25f, 0};  // of the way's length
  float duration = 1.5f;
  Engine::Ease moveEase = Engine::Ease::InQuad;
  Template<> gemTemplate;
  Engine::OptionalRef<Transform> startPoint, endPoint;
  std::vector<Ref<SceneObject>> _free, _flying;
};

/// What the player owns, at the top of the screen.
class HUD : public ScreenView {
 public:
  View& GemCounter() const { return *gemCounter; }
  /// Once all gems have landed that still fly there.
  Task<> HideGems(CancellationToken token);
  UniversalCounter& SourceGemCounter() const { return *gemCounter; }

  Ref<CounterContainer> dollarsCounterContainer, hammersCounterContainer;
  Ref<UniversalCounter> RubbersCounter;
  Engine::OptionalRef<Transform> FinishRubberTargetPoint;
  Ref<SplashView> splashView;
  Ref<EnvironmentPropsPoints> PropsPoints;
  Engine::OptionalRef<HorizontalAndVerticalLayoutGroup> countersLayoutGroup;
  /// Flies gems to their counter, from wherever its start point was moved.
  Ref<GemsTransporter> gemsTransporter;

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  void OnInit() override;

 private:
  std::array<View*, 3> Counters() const;
  void RecalculateCountersPositions();

  Ref<UniversalCounter> gemCounter;
  bool countersRepositioningEnabled = true;
  Vector2 offsetBetweenCounters{0, -130};
  Vector2 _startPoint{0};
};
using HUDSplitter = ScreenSplitter<HUD>;

/// The one of the game.
HUD& Counters();

/// As `ShowUntil`. But when the splash covers the screen by then, it goes at once, as the splash has it in its picture.
void ShowUntilCovered(View& view, const CancellationToken& until);

}  // namespace Vadirivu
