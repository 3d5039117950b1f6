/*
 * Lists the points that hang, with the time each has hung, and can move one back to its pin with a
 * short tween. The Busy flag ties the two together: a point on its way home no longer counts as
 * hanging, so the next refresh drops it.
 */
#include "puzzle/flow/stuck_points.h"

#include "engine/tween/tween.h"

namespace Vadirivu::VodavaVozazu {

using Engine::Ease, Engine::TweenTo;
using Rubber::Point::Flags;

static bool Hangs(const Rubber::Point::IProcessor& point) {
  return point.Has(Flags::Stuck) && !point.Has(Flags::Busy);
}

void StuckPoints::Refresh(const Level::IProcessor& board, float deltaTime) {
  // Erasing keeps the order of the rest. A point caught again later goes to the end and starts
  // from zero seconds.
  std::erase_if(*this, [&](auto& item) { return !Hangs(LevelExtensions::FindPoint(board, item.pointId)); });
  for (auto& rubber : board.rubbers)
    for (auto& point : rubber->path->Points())
      if (point->IsActive() && Hangs(*point) &&
          std::ranges::find(*this, point->GetID(), &StuckPoint::pointId) == end())
        push_back({point->GetID()});
  for (auto& item : *this) item.seconds += deltaTime;
}

bool ReturnToPin(const Level::IProcessor& board, Rubber::Point::IProcessor& stuck) {
  Ref point = stuck;
  auto& connector = Pin::FindConnector(LevelExtensions::FindPin(board, stuck), stuck);
  if (!Hangs(stuck) || connector.point != stuck) return false;
  // Without this a second call during the tween would pass the check above and start a rival one.
  point->Set(Flags::Busy, true);
  auto move = TweenTo([=] { return point->Position(); }, [=](Vector3 place) { point->SetPosition(place); },
                      connector.Position(), 0.1f);
  auto bend = TweenTo([=] { return point->RadiusIndex(); },
                      [=](float index) { point->SetRadiusIndex(index); }, 1, 0.1f);
  Engine::Sequence::New()
      .Append(move.SetEase(Ease::InSine))
      .Join(bend.SetEase(Ease::InSine))
      .OnComplete([=] {
        point->Set(Flags::Busy, false);
        point->Set(Flags::Stuck, false);
      })
      .SetTarget(stuck);
  return true;
}

}  // namespace Vadirivu::VodavaVozazu
