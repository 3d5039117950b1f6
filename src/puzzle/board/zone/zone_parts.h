#pragma once

#include "framework/module.h"

namespace Engine {
class Body;
}
namespace Vadirivu::VodavaVozazu::Rubber {
class ICollectable;
}

// The parts of zones, gates and targets.
namespace Vadirivu::VodavaVozazu::Zone {

/// Notices flying bands, each only once until it is reset.
namespace Collider {
class IProcessor : public IActivatableProcessor<> {
 public:
  Signal<Rubber::ICollectable&, Engine::Body&> RubberCollectableCollided;  // with the body that flew in
};
}  // namespace Collider

namespace View {
namespace Skin {
class IProcessor : public IActivatableProcessor<> {};
}  // namespace Skin
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int SkinID() const { return -1; }
  virtual void SetSkin(int /*skinId*/) {}
};
}  // namespace View

struct MoverData {
  float speed = 0;  // units a second
  int ease = 0;     // an `Engine::Ease`
  std::vector<Vector3> wayPoints;
};

/// Carries its object to the first point, then along all of them, to and fro.
namespace Mover {
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual void Setup(MoverData) {}
  /// The bounds of an object, with all of its way.
  virtual Engine::Bounds GetWaypointsBounds(const Engine::Bounds& bounds) const { return bounds; }
};
}  // namespace Mover

namespace Animator {

namespace Main {
class IProcessor : public IMainAnimatorProcessor<> {};
}  // namespace Main

/// Draws the eye to the zone, at an offset from it.
namespace Attention {
class IProcessor : public IAnimatorProcessor<NoneData, const Vector3&> {};
}  // namespace Attention

class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Main::IProcessor> main;
  Ref<Attention::IProcessor> attention, tutorialAttention;
};

}  // namespace Animator
}  // namespace Vadirivu::VodavaVozazu::Zone
