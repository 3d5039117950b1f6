#include "engine/render/camera.h"
#include "services/debug/rows.h"

// Marks that data can put on an object of a level.

namespace Vadirivu::Older {

/// Puts it on another layer.
class LayerSetter final : public Engine::Component {
  void OnCreate() override { Object().layer = layer; }
  int layer = 29;
  FIELDS(layer)
};
static const NamedComponent<LayerSetter> layerSetter("LayerSetter");

/// Only marks it.
template <int>
class Mark final : public Engine::Component {};
static const NamedComponent<Mark<0>> blocker("Blocker");
static const NamedComponent<Mark<1>> lock("Lock");
static const NamedComponent<Mark<2>> turnManager("TurnManager");
static const NamedComponent<Mark<3>> pinSetter("PinSetter");
static const NamedComponent<Mark<4>> levelCreator("LevelCreator");
static const NamedComponent<Mark<5>> viewSwitcher("SceneObjectViewSwitcher");
static const NamedComponent<Mark<6>> zoneTuner("ColorZoneEditorTuner");

/// Can be under a finger.
class Point final : public Engine::Component {};
static const NamedComponent<Point> point("Older.Point");

/// Finds the point that it covers, as the player sees it.
class FingerPoint final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Transform* Detected() const {
    auto from = Engine::Camera::Main().Object().transform.Position();
    auto way = Engine::Normalized(Object().transform.Position() - from);
    Transform* nearest = nullptr;
    float best = reach;
    for (auto* scene : Engine::Scene::All())
      for (auto* each : scene->Root().All<Point>(false)) {
        auto& place = each->Object().transform;
        float distance = glm::length(glm::cross(place.Position() - from, way));
        if (distance < best) best = distance, nearest = &place;
      }
    return nearest;
  }

 private:
  float reach = 0.4f;
  FIELDS(reach)
};
static const NamedComponent<FingerPoint> fingerPoint("Older.FingerPoint");

static const Debug::Rows rows("Tools", [](Debug::Page& page) {
  page.Fact("Under the hand", [] {
    auto& hand = Engine::FindLive<FingerPoint>();
    auto* place = hand.IsLive() ? hand.Detected() : nullptr;
    return place ? place->Object().Path() : "nothing";
  });
});

}  // namespace Vadirivu::Older
