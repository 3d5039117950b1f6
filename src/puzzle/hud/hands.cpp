/*
 * Hands get callbacks instead of fixed points, so each call projects the place through the main
 * camera as it stands then.
 */
#include "puzzle/hud/hands.h"

namespace Vadirivu::VodavaVozazu {

static Vector2 OnScreen(const Vector3& place) {
  return MainCamera().WorldToViewportPoint(place);
}

void PointAt(ClickHand& hand, Rubber::Point::IProcessor& point, const CancellationToken& until) {
  Hands().PointAt(hand, [point = Ref(point)] { return OnScreen(point->Position()); }, until);
}

void Swipe(const Vector3& from, const Vector3& to, const CancellationToken& until) {
  // Both ends are captured by copy, as the callbacks may run after the caller's vectors are gone.
  Hands().Swipe([from] { return OnScreen(from); }, [to] { return OnScreen(to); }, until);
}

}  // namespace Vadirivu::VodavaVozazu
