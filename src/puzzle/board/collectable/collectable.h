#pragma once

#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu {
NAMED_ENUM(CollectableType, None, Gem, Key, BigGem, Jigsaw)
}  // namespace Vadirivu::VodavaVozazu

namespace Vadirivu::VodavaVozazu::Collectable {

namespace Animator {
class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Zone::Animator::Main::IProcessor> main;
  Ref<IAnimatorProcessor<>> attention;  // it was taken
};
}  // namespace Animator

struct InData {
  CollectableType type;
};

/// Lies on the board until a flying band takes it. What it gives is saved at once.
class IProcessor : public IActivatableProcessor<InData> {
 public:
  virtual CollectableType Type() const { return CollectableType::None; }
  virtual bool IsCollected() const { return false; }
  /// Only changes its state, and gives nothing.
  virtual void SetCollected(bool) {}
  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
  /// Where it was when it was collected, or is.
  virtual Vector3 SmartPosition() const { return Vector3(0); }
  /// A band has taken it, and the player is about to get what it gives. Anything written now reaches the disk
  /// together with that.
  Signal<> Collected;
  /// Takes back what it has given.
  virtual void Revert() {}

  Ref<Animator::IProcessor> animator;
};

}  // namespace Vadirivu::VodavaVozazu::Collectable
