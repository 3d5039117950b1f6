#pragma once

#include "puzzle/board/zone/zone.h"

enum class MathOperation { Plus, Minus };
VALUES(MathOperation, Plus, Minus)

namespace Vadirivu::VodavaVozazu::Gate {

namespace View {
class IProcessor : public Zone::View::IProcessor {
 public:
  virtual void SetNumber(int) {}
};
}  // namespace View

/// Turns each band that flies through it into several, or takes some away.
class IProcessor : public IActivatableProcessor<Zone::InData> {
 public:
  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}
  virtual ZoneType Type() const { return ZoneType::None; }

  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
  virtual Engine::Quaternion Rotation() const { return {1, 0, 0, 0}; }
  virtual void SetRotation(const Engine::Quaternion&) {}
  virtual Engine::Vector2 Size() const { return {1, 1}; }
  virtual void SetSize(const Engine::Vector2&) {}
  virtual Engine::Bounds Bounds() const { return {}; }

  virtual ::MathOperation MathOperation() const { return ::MathOperation::Plus; }
  virtual void SetMathOperation(::MathOperation) {}
  virtual int ChangerNumber() const { return 0; }
  virtual void SetChangerNumber(int) {}

  Ref<Zone::Animator::IProcessor> animator;
  Ref<View::IProcessor> view;
  Ref<Zone::Mover::IProcessor> mover;
  Ref<Zone::Collider::IProcessor> collider;
};

}  // namespace Vadirivu::VodavaVozazu::Gate
