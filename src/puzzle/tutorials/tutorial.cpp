/*
 * Runs a lesson for as long as its count, the level and its own conditions allow, and gives
 * lessons the means to light up places and to hold back input. Each lesson races against the level
 * being solved. What the helpers change is undone when their token is cancelled, so a lesson has
 * to keep that token's source alive for as long as the effect should last.
 */
#include "puzzle/tutorials/tutorial.h"

namespace Vadirivu::VodavaVozazu::Tutorials {

/// A frame later: the last touch may be the right one.
static Task<> WaitUntilSolved(CancellationToken t) {
  co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
  co_await NextFrame(t);
}

Task<> Tutorial::Run(AsyncTokenEXT t) {
  // First the player is asked to begin.
  Ref<View> prompt = *Hud().TapToPlay;
  if (prompt->IsVisible()) co_await WaitUntil([prompt] { return !prompt->IsVisible(); }, t);
  _count = std::max(Saver().Deserialize(_key, 0), 0);
  while (_count < Limit() && IsLevel(_flags) && IsPossible()) {
    int before = _count;
    CancellationSource showing(t);
    // Index 0 means that the lesson ended by itself. Index 1 means that the level was solved
    // first, which leaves the loop without counting here.
    if (co_await WhenAny(ListOf(Teach(showing.Token()), WaitUntilSolved(showing.Token())), t) > 0) co_return;
    // Unless Teach has counted already, this brings the loop nearer to its limit: with a limit of
    // 1, the count goes from 0 to 1 and the loop ends.
    if (_count == before) Count();
  }
}

void Tutorial::Count() {
  Saver().Serialize(++_count, _key);
  Saver().Save();
}

// A number and not a flag, as lessons may overlap: when one of two ends, it falls from 2 to 1 and
// the board is still not free.
static int lessonsWithTheBoard = 0;

bool IsBoardFree() {
  return lessonsWithTheBoard == 0 && Puzzle().gameplay->input->IsActive();
}
Task<> WaitForInput(CancellationToken t) {
  co_await WaitUntil(IsBoardFree, t);
}

void LightUp(std::vector<Ref<Transform>> places, const CancellationToken& until, bool isOne) {
  Hands().ShowImmediatelySafe();
  auto light = [places = std::move(places), isOne] {
    std::vector<Vector2> points;
    for (auto& place : places) points.emplace_back(MainCamera().WorldToViewportPoint(place->Position()));
    Hands().darkZone->SetLightPoints(points, isOne);
  };
  // Sets the spots before the darkness appears; the call in each frame then keeps them on places
  // that move, or that the camera moves past.
  light();
  SharedData::IsFirstLoop ? Hands().darkZone->ShowImmediately() : Hands().darkZone->Show();
  Engine::EachFrame(Phase::PostLateUpdate, until, light);
  until.OnCancel([] { Hands().darkZone->Hide(); });
}

void TouchOnly(const std::vector<Ref<Pin::IProcessor>>& pins, const CancellationToken& until) {
  for (auto& pin : Board().pins)
    if (!std::ranges::count(pins, pin))
      for (auto& connector : pin->Connectors()) connector->input->Deactivate();
  ++lessonsWithTheBoard;
  until.OnCancel([] {
    --lessonsWithTheBoard;
    for (auto& pin : Board().pins)
      for (auto& connector : pin->Connectors()) connector->input->Activate();
  });
}

void TouchOnlyCamera(const CancellationToken& until) {
  Ref input = Puzzle().gameplay->input;
  for (int layer : input->Layers()) {
    if (layer == static_cast<int>(InputLayer::CameraZoom) ||
        layer == static_cast<int>(InputLayer::CameraScroll))
      continue;
    input->DeactivateLayer(layer);
    // Only layers switched off here are switched on again, as the two camera layers never get this
    // far.
    until.OnCancel([=] { input->ActivateLayer(layer); });
  }
}

Pin::Connector::IProcessor& TopOf(const Pin::IProcessor& pin) {
  return pin.Connectors().empty() ? None<Pin::Connector::IProcessor>() : *pin.Connectors()[0];
}
bool IsTouched(const Rubber::Point::IProcessor& point) {
  return !point.IsActive() || point.Has(Rubber::Point::Flags::Animated);
}

}  // namespace Vadirivu::VodavaVozazu::Tutorials
