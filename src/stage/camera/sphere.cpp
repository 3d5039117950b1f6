/*
 * Turns `pivot` and `lookPoint` into a target for the current blender. `Refresh` only sets a flag
 * that the tick picks up, so several calls before it lead to one update.
 */
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::Camera::Sphere::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void Refresh() override { _isDirty |= IsActive(); }
  void RefreshImmediately() override {
    if (!IsActive()) return;
    _isDirty = false;
    auto forward = Engine::Normalized(lookPoint - pivot);
    // With both points in one place there is no direction to look in. The blender keeps its
    // target, and the flag is already cleared.
    if (forward == Vector3(0)) return;
    auto& blender = Data().camera.Blender();
    blender.position = pivot;
    blender.rotation = Engine::LookRotation(forward);
    // Clears what another controller may have left, so that `lookPoint` lies in the middle of the
    // picture.
    blender.shift = Vector2(0);
    blender.Refresh();
  }

 protected:
  void OnInit() override { RunTick(Phase::PreLateUpdate); }
  void OnTick(float) override {
    if (_isDirty) RefreshImmediately();
  }

 private:
  bool _isDirty = false;
};

static const NamedComponent<Processor> sphere("CameraSphere");

}  // namespace Vadirivu::Sprocklet::Camera::Sphere::Default
