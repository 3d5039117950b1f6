#pragma once

#include <limits>

#include "framework/activatable.h"

// Touches on the board. An input says what a touch does, its collider where it is met:
//
//   class IProcessor : public IInputProcessor<InData> { public: Ref<Collider::IProcessor> collider; };
//   class Processor final : public OldActivatableProcessorBase<IProcessor> {
//     void OnInputClick(const ToolKit::InputData&) override { Data().point.Collapse(); }
//   };

namespace Vadirivu {

namespace ToolKit {

enum class InputActionType { Success, Failed };
VALUES(InputActionType, Success, Failed)

struct InputData {
  Vector2 TouchPosition{0};  // pixels of the screen
  Engine::Ray WorldRay;      // from the camera through it
  int TouchID = -1;          // the finger
};

/// Where a touch meets a collider: the smallest forward distance wins, then the smallest distance across.
struct IntersectInfo {
  static constexpr float Far = std::numeric_limits<float>::max();
  bool IsHit = false;
  float PlaneDistance = Far, ForwardDistance = Far;
};

/// A finger belongs to the input that it went down on. That hears `Down`, `Drag` in every frame, then `Click`
/// when the finger was over it all the time, or else `ClickFailed`, and `Up`.
class IInput : public IActivatable {
 public:
  virtual int GetID() const { return -1; }
  virtual int Layer() const { return -1; }
  /// Keeps its finger from the inputs of all other layers.
  virtual bool IsBlocking() const { return false; }
  virtual int GetActionsCount(InputActionType) const { return 0; }
  virtual void OnInputDown(const InputData&) {}
  virtual void OnInputDrag(const InputData&) {}
  virtual void OnInputUp(const InputData&) {}
  virtual void OnInputClick(const InputData&) {}
  virtual void OnInputClickFailed(const InputData&) {}
};

class IInputCollider : public IActivatable {
 public:
  virtual int GetID() const { return -1; }
  virtual IntersectInfo Intersect(const InputData&) const { return {}; }
};

}  // namespace ToolKit

template <class TInData = NoneData>
using IInputProcessor = IModuleProcessor<TInData, ToolKit::IInput>;
template <class TInData = NoneData>
using IInputColliderProcessor = IModuleProcessor<TInData, ToolKit::IInputCollider>;

}  // namespace Vadirivu
