#pragma once

#include "framework/module.h"

namespace Vadirivu::VodavaVozazu::Rubber {
class ICollectable;
}

// What zones, gates and targets are made of.
namespace Vadirivu::VodavaVozazu::Zone {

/// Notices flying bands, each only once until it is reset.
namespace Collider {
class IProcessor : public IActivatableProcessor<> {
 public:
  Signal<Rubber::ICollectable&, Transform&> RubberCollectableCollided;  // with the body that flew in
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
  int ease = 0;     // of the level's data, 0 when it says none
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
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Show() {}
  virtual void Hide() {}
  virtual void ShowImmediately() {}
  virtual void HideImmediately() {}
};

Task<> AsyncHide(IProcessor& main, CancellationToken token);
/// At once in the very first loop of the game.
Task<> AsyncHideInLoop(IProcessor& main, CancellationToken token);
}  // namespace Main

namespace Attention {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play(const Vector3& /*offset*/ = Vector3(0)) {}
  virtual void Stop() {}
};
}  // namespace Attention

class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Main::IProcessor> main;
  Ref<Attention::IProcessor> attention, tutorialAttention;
};

}  // namespace Animator
}  // namespace Vadirivu::VodavaVozazu::Zone
