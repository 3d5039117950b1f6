#include "puzzle/hud/hands.h"

namespace Vadirivu::VodavaVozazu {

static Vector2 OnScreen(const Vector3& place) {
  return MainCamera().WorldToViewportPoint(place);
}

void PointAt(ClickHand& hand, Rubber::Point::IProcessor& point, const CancellationToken& until) {
  Hands().ShowImmediatelySafe();
  ShowUntil(hand, until);
  auto place = [hand = Ref(hand), point = Ref(point)] {
    hand->SetPosition(OnScreen(point->Position()) * Hands().CanvasResolution());
  };
  place();
  Engine::EachFrame(Phase::PostLateUpdate, until, place);
}

static Task<> SwipeOnAndOn(Vector3 from, Vector3 to, CancellationToken until) {
  while (!until.IsCancelled()) {
    auto size = Hands().CanvasResolution();
    co_await Hands().swipeHand->Animate(OnScreen(from) * size, OnScreen(to) * size, until);
  }
}
void Swipe(const Vector3& from, const Vector3& to, const CancellationToken& until) {
  Hands().ShowImmediatelySafe();
  SwipeOnAndOn(from, to, until).Forget();
  until.OnCancel([] { Hands().swipeHand->StopAnimate(); });
}

}  // namespace Vadirivu::VodavaVozazu
