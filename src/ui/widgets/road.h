#pragma once

#include "ui/views/view.h"
#include "ui/widgets/progress_bars.h"

// Steps to a chest:
//
//   { "template": "ui/road.json", "name": "ProgressRoad" }
//
//   road->Init();
//   road->SetPointsProgressImmediately(2);
//   ...
//   road->SetPointsProgress(3);        // the third step hops, the bar follows
//   road->Chest().ShowRays();

namespace Vadirivu {

class ProgressPoint : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void SetNumber(int number);
  void SetPassed(bool isPassed);
  void SetPassedImmediately(bool isPassed);
  bool IsPlaying() const { return _hop.IsPlaying(); }
  FIELDS(statesRoot, open, passed, number)

 private:
  void ShowLook(bool isPassed);

  Ref<Transform> statesRoot;
  Ref<SceneObject> open, passed;
  Ref<Engine::Label> number;
  std::optional<bool> _isPassed;
  Engine::OwnedTween _hop{Token()};
};

/// The chest at its end.
class ChestPoint : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void ShowRays();
  void HideRaysImmediately();
  View& Checkmark() const { return *checkmark; }
  FIELDS(rays, checkmark)

 private:
  Ref<Transform> rays;
  Ref<View> checkmark;
  Engine::OwnedTween _grow{Token()}, _turn{Token()};
};

class Road : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init();
  int PointsCount() const { return static_cast<int>(points.size()); }
  /// How many steps are done. Only those that change move.
  void SetPointsProgress(int progress);
  void SetPointsProgressImmediately(int progress);
  ChestPoint& Chest() const { return *chest; }
  FIELDS(points, chest, bar)

 private:
  float BarValue(int progress) const;

  std::vector<Ref<ProgressPoint>> points;
  Ref<ChestPoint> chest;
  Ref<ProgressBarBase> bar;
};

}  // namespace Vadirivu
