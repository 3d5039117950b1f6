#pragma once

#include "services/variants/choice.h"

namespace Vadirivu::VodavaVozazu::Pin {
class IProcessor;
}

// The parts that move a pin.
namespace Vadirivu::VodavaVozazu::Pin::Animator {

/// Shows that the pin is locked: it is tinted and wears a padlock.
namespace Lock {
class IProcessor : public IModuleProcessor<NoneData, IReadOnlyAnimator> {
 public:
  virtual void Show(const Vector3& /*direction*/ = {0, 0, 1}) {}
  virtual void Hide() {}
  virtual void ShowImmediately() {}
  virtual void HideImmediately() {}
};
}  // namespace Lock

/// Answers each layer of bands that the pin loses.
namespace Click {
class IProcessor : public IModuleProcessor<> {
 public:
  /// The highest layer that still holds the pin, or -1, and the highest of all.
  virtual void Play(int /*nActiveLayers*/, int /*nLayers*/) {}
  virtual void Stop() {}
};
}  // namespace Click

/// Brings the pin on to the board and takes it off.
namespace Main {
class IProcessor : public IMainAnimatorProcessor<> {};
}  // namespace Main

/// Sways a pin that still holds bands when the player does nothing.
namespace Idle {
class IProcessor : public IAnimatorProcessor<> {};
}  // namespace Idle

/// One of the ways in which a pin goes away or changes its look: for the connector of a band, by its id.
namespace Standard {
struct InData {
  Pin::IProcessor& pin;
};
class IProcessor : public IAnimatorProcessor<InData, int> {};
}  // namespace Standard

struct InData {
  Pin::IProcessor& pin;
};

/// Hands out the animators of a pin.
class IProcessor : public IModuleProcessor<InData> {
 public:
  /// The missing one when the pin has none of this id.
  virtual Standard::IProcessor& GetStandard(int /*id*/) { return None<Standard::IProcessor>(); }

  Choice<Lock::IProcessor> lock;
  Choice<Click::IProcessor> click;
  Ref<Main::IProcessor> main;
  Ref<Idle::IProcessor> idle;
};

}  // namespace Vadirivu::VodavaVozazu::Pin::Animator
