#include "engine/scene/scene.h"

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

}  // namespace Vadirivu::Older
