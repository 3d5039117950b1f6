#pragma once

#include <span>

#include "puzzle/board/input_layer.h"
#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu::HittableTarget {

NAMED_ENUM(SkinType, None = -1, Star, Ring)

namespace View {
/// Switched off when the target was hit.
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int SkinID() const { return -1; }  // a `SkinType`
  virtual void SetSkin(int /*skinId*/) {}
  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
};
}  // namespace View

namespace Path {
/// A straight track, with a drawing of it.
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual Engine::Bounds Bounds() const { return {}; }
  virtual void SetPoints(std::span<const Vector3>) {}
  virtual void SetupPath(float /*length*/, float /*degrees*/) {}
  virtual Vector3 Evaluate(float /*position*/) const { return Vector3(0); }
  virtual Vector3 WorldPointToPointOnPath(const Vector3&) const { return Vector3(0); }
};
}  // namespace Path

class IProcessor;

namespace Input {
struct InData {
  HittableTarget::IProcessor& target;
  int id;
};
class IProcessor : public IInputProcessor<InData> {
 public:
  Signal<> InputDown;
  Ref<IInputCollider> collider;
};
}  // namespace Input

namespace Animator {
namespace Standard {
class IProcessor : public IAnimatorProcessor<> {};
}  // namespace Standard
class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Standard::IProcessor> fracturedDestruct, roadHide, idleMove, particleTail;
};
}  // namespace Animator

/// A star or a ring that a flying band has to hit. One on a pin keeps the pin locked until then.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}
  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
  virtual Engine::Bounds Bounds() const { return {}; }

  Ref<Transform> root;
  Ref<Input::IProcessor> input;
  Ref<Path::IProcessor> path;
  Ref<View::IProcessor> view;
  Ref<Animator::IProcessor> animator;
  Ref<Zone::Collider::IProcessor> collider;
};

}  // namespace Vadirivu::VodavaVozazu::HittableTarget
