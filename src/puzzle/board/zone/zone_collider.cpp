/*
 * Reports bands that enter a trigger while the collider is active, one report for each band id.
 * The ids are kept until a reset; deactivating alone does not clear them.
 */
#include <set>

#include "engine/physics/physics.h"
#include "puzzle/band/parts.h"
#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu::Zone::Collider::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  Ref<Engine::Collider> trigger;
  bool meetsCollected = false;  // rings that belong to the dish already, and fly on unseen
  FIELDS(trigger, meetsCollected)

  void OnActivate() override {
    trigger->TriggerEntered.Subscribe(ActivatableToken(),
                                      [this](Engine::Collider& other) { OnEntered(other); });
  }
  void OnReset() override {
    ResetActiveState();
    _collidedIDs.clear();
  }

  void OnEntered(Engine::Collider& other) {
    auto* collectable = other.Object().TryGet<Rubber::ICollectable>();
    // These all share the id -1, so they are turned away before the set.
    if (collectable && collectable->GetID() == -1) return;  // out of a gate, and only for show
    // Leaves no id behind, so a band skipped here does not count as met.
    if (collectable && collectable->IsCollected() && !meetsCollected) return;
    // The insert succeeds only for a new id: band 7 is raised on its first entry and ignored on
    // its second.
    if (collectable && _collidedIDs.insert(collectable->GetID()).second)
      RubberCollectableCollided.Raise(*collectable, other.Mover());
  }

  std::set<int> _collidedIDs;
};

static const NamedComponent<Processor> collider("Zone.Collider");

}  // namespace Vadirivu::VodavaVozazu::Zone::Collider::Default
