/*
 * Joins the places of a dragged finger on the plane x = 0 into stretches and looks for pins near
 * each stretch. A pin that is met has its band tried, and the band collapses if it shares no pin
 * and nothing idle lies ahead of it. The last place is the only state kept between calls.
 */
#include "puzzle/level/board_inputs.h"
#include "puzzle/level/level_queries.h"
#include "services/sound/haptics.h"

namespace Vadirivu::Older::Swipe {

using namespace VodavaVozazu;
using ToolKit::InputData;

/// A finger that is drawn over pins lets go of all bands that share none of theirs. Bands that would get
/// caught stay.
class Processor final : public Gameplay::Input::ProcessorBase {
  int Layer() const override { return static_cast<int>(InputLayer::PinSwipe); }

  void OnInputDown(const InputData& touch) override { _last = OnBoard(touch); }
  void OnInputDrag(const InputData& touch) override {
    auto place = OnBoard(touch);
    if (!touch.HasMoved || !place) return;
    for (auto& pin : Data().level->pins)
      if (IsOnWay(pin->root->Position(), _last.value_or(*place), *place)) TryRelease(*pin);
    // Kept only after all pins are checked, as the stretch must begin where the last one ended.
    _last = place;
  }

  static std::optional<Vector3> OnBoard(const InputData& touch) {
    float distance;
    if (!touch.WorldRay.Meets(Vector3(0), {-1, 0, 0}, distance)) return {};
    return touch.WorldRay.At(distance);
  }
  /// However fast the finger is.
  bool IsOnWay(Vector3 place, const Vector3& from, const Vector3& to) const {
    place.x = 0;
    Vector3 way = to - from;
    // This is the squared length. From (0,0,0) to (0,0,2), a pin at (0,0.3,1) gives part = 2 / 4 =
    // 0.5, so it is 0.3 from the stretch and within 0.45. A stretch of length 0 is treated as a
    // point.
    float length = glm::dot(way, way),
          part = length > 0 ? std::clamp(glm::dot(place - from, way) / length, 0.f, 1.f) : 0;
    return glm::distance(place, from + way * part) < reach;
  }

  /// The only band on it.
  static Pin::Connector::IProcessor* FindOnly(const Pin::IProcessor& pin) {
    // Null both for an empty pin and for one with two active points, even if both belong to one
    // band.
    Pin::Connector::IProcessor* only = nullptr;
    for (auto& connector : pin.Connectors())
      if (connector->point->IsActive() && std::exchange(only, &*connector)) return nullptr;
    return only;
  }
  void TryRelease(const Pin::IProcessor& pin) {
    auto* connector = FindOnly(pin);
    if (!connector || connector->point->GetFlags() != Rubber::Point::Flags::None) return;
    auto& band = *connector->rubber;
    for (auto* point : band.path->ToActivePoints())
      if (!FindOnly(LevelExtensions::FindPin(*Data().level, *point))) return;
    Rubber::Physics::IntersectData ahead;
    // A hit holds the band back only while what it hits isn't busy.
    if (band.physics->TryIntersect(connector->point->GetID(), ahead) && !ahead.tag->IsBusy()) return;
    Count(ToolKit::InputActionType::Success);
    Haptics::Play(HapticType::LightImpact);
    connector->point->Collapse();
  }

  float reach = 0.45f;
  FIELDS(collider, reach)

  std::optional<Vector3> _last;
};

static const NamedComponent<Processor> input("Older.Input.Swipe");

}  // namespace Vadirivu::Older::Swipe
