/*
 * Shows progress along numbered points towards a chest. Road turns one progress number into a
 * passed flag for each point and a fraction for the bar, either animated or at once. Init numbers
 * the points and puts the row at zero, and a point that already has the wanted state ignores the
 * call.
 */
#include "ui/widgets/road.h"

namespace Vadirivu {

static const NamedComponent<ProgressPoint> progressPoint("ProgressPoint");
static const NamedComponent<ChestPoint> chestPoint("ChestPoint");
static const NamedComponent<Road> road("Road");

void ProgressPoint::SetNumber(int value) {
  number->text = std::to_string(value);
}

void ProgressPoint::ShowLook(bool isPassed) {
  open->SetActive(!isPassed);
  passed->SetActive(isPassed);
}

void ProgressPoint::SetPassed(bool isPassed) {
  // Empty until the first call, so that one gets through even with false.
  if (_isPassed == isPassed) return;
  _isPassed = isPassed;
  statesRoot->SetLocalScale(1);
  _hop = Engine::Sequence::New()
             .Append(Engine::ScaleTo(*statesRoot, 0.8f, 0.1f))
             .Append([this, isPassed] { ShowLook(isPassed); })
             .Append(Engine::ScaleTo(*statesRoot, 1.2f, 0.2f))
             .Append(Engine::ScaleTo(*statesRoot, 1, 0.1f));
}

void ProgressPoint::SetPassedImmediately(bool isPassed) {
  if (_isPassed == isPassed) return;
  _isPassed = isPassed;
  _hop.Kill();
  statesRoot->SetLocalScale(1);
  ShowLook(isPassed);
}

void ChestPoint::ShowRays() {
  rays->Object().SetActive(true);
  rays->SetLocalScale(0);
  rays->SetLocalRotation({1, 0, 0, 0});
  _grow = Engine::ScaleTo(*rays, 1, 0.4f);
  // Linear, so that one turn runs into the next without a change of speed.
  _turn = Engine::LocalRotateBy(*rays, {0, 0, -360}, 5).SetEase(Engine::Ease::Linear).SetLoops(-1);
}
void ChestPoint::HideRaysImmediately() {
  rays->Object().SetActive(false);
  _grow.Kill();
  _turn.Kill();
}

void Road::Init() {
  bar->ShowImmediately();
  for (std::size_t i = 0; i < points.size(); ++i) points[i]->SetNumber(static_cast<int>(i) + 1);
  SetPointsProgressImmediately(0);
}

/// It leads from the first point through the others to the chest.
float Road::BarValue(int progress) const {
  // With four points, progress 1 gives 0.25 and progress 5 is held at 1. No points give 0 instead
  // of a division by zero.
  return points.empty()
             ? 0
             : std::clamp(static_cast<float>(progress) / static_cast<float>(points.size()), 0.f, 1.f);
}

void Road::SetPointsProgress(int progress) {
  for (int i = 0; i < PointsCount(); ++i) points[static_cast<std::size_t>(i)]->SetPassed(i < progress);
  bar->SetValue(BarValue(progress), 0.4f);
}
void Road::SetPointsProgressImmediately(int progress) {
  for (int i = 0; i < PointsCount(); ++i)
    points[static_cast<std::size_t>(i)]->SetPassedImmediately(i < progress);
  bar->SetValueImmediately(BarValue(progress));
}

}  // namespace Vadirivu
