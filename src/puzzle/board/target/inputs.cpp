/*
 * Takes the touches on a target or on the lock of a pin. The collider decides whether the finger's
 * ray meets it, and is switched on and off with the input that owns it. Both kinds signal a press
 * in the same way; the one on a rail also moves its target during a drag.
 */
#include "engine/physics/physics.h"
#include "puzzle/board/target/target.h"

namespace Vadirivu::VodavaVozazu::HittableTarget::Input {

using ToolKit::InputData;

/// All inputs report the same distance.
namespace Collider::Default {

class Processor final : public ActivatableProcessorBase<IInputColliderProcessor<>> {
  ToolKit::IntersectInfo Intersect(const InputData& touch) const override {
    Engine::RayHit hit;
    // The hit itself is not used. With distance 0 for every hit, the distance cannot decide
    // between two of these inputs.
    return IsActive() && collider->Meets(touch.WorldRay, hit) ? ToolKit::IntersectInfo{true, 0, 0}
                                                              : ToolKit::IntersectInfo();
  }
  Ref<Engine::Collider> collider;
  FIELDS(collider)
};

static const NamedComponent<Processor> collider("HittableTarget.Touch");

}  // namespace Collider::Default

/// A lock on a pin: a touch shows what opens it.
class Lock : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const final { return Data().id; }
  int Layer() const final { return static_cast<int>(InputLayer::HittableTarget); }
  void OnInputDown(const InputData&) final { InputDown.Raise(); }

 private:
  FIELDS(collider)
  void OnActivate() final { collider->Activate(); }
  void OnDeactivate() final { collider->Deactivate(); }
  // A reset leaves the input off together with its collider, so it has to be activated again
  // before it takes touches.
  void OnReset() final { Deactivate(); }
};

/// A target on a rail follows the finger.
class Drag final : public Lock {
  void OnInputDrag(const InputData& touch) override {
    float distance;
    // The finger is followed on the board's plane, where x is 0. A ray that does not meet it
    // leaves the target where it is.
    if (!touch.WorldRay.Meets(Vector3(0), {-1, 0, 0}, distance)) return;
    auto& target = Data().target;
    // The point under the finger may lie beside the rail, so the path turns it into one of its own
    // first.
    target.view->SetPosition(target.path->WorldPointToPointOnPath(touch.WorldRay.At(distance)));
  }
};

static const NamedComponent<Lock> lock("HittableTarget.Input.OnPin");
static const NamedComponent<Drag> drag("HittableTarget.Input");

}  // namespace Vadirivu::VodavaVozazu::HittableTarget::Input
