#pragma once

#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu {
NAMED_ENUM(ZoneType, None, BlackHole, Color, Gate)
}  // namespace Vadirivu::VodavaVozazu

namespace Vadirivu::VodavaVozazu::Zone {

struct InData {
  ZoneType type;
};

/// A place on the board that takes flying bands. The level shows it by its main animator.
template <class TView>
class IPlace : public IActivatableProcessor<InData> {
 public:
  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}
  virtual ZoneType Type() const { return ZoneType::None; }

  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
  virtual Engine::Quaternion Rotation() const { return {1, 0, 0, 0}; }
  virtual void SetRotation(const Engine::Quaternion&) {}
  virtual Engine::Vector2 Size() const { return {1, 1}; }  // its width and height on the board
  virtual void SetSize(const Engine::Vector2&) {}
  /// Includes all of its way, if it moves.
  virtual Engine::Bounds Bounds() const { return {}; }

  Ref<Animator::IProcessor> animator;
  Ref<TView> view;
  Ref<Mover::IProcessor> mover;
  Ref<Collider::IProcessor> collider;
};

class IProcessor : public IPlace<View::IProcessor> {};

}  // namespace Vadirivu::VodavaVozazu::Zone
