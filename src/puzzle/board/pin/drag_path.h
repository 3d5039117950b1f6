#pragma once

#include <span>

#include "framework/module.h"

namespace Vadirivu::VodavaVozazu::Pin {
class IProcessor;
}

namespace Vadirivu::VodavaVozazu::Pin::DragPath {

struct InData {
  Pin::IProcessor& pin;
};

/// The straight track along which the player can drag the pin. It takes a track only while it is active.
class IProcessor : public IActivatableProcessor<InData> {
 public:
  /// In the world. The pin travels from the first to the second.
  virtual std::span<const Vector3> Points() const { return {}; }
  virtual float Progress() const { return 0; }

  virtual void SetPath(std::vector<Vector3> /*points*/) {}
  /// Puts the pin there, from 0 to 1.
  virtual void SetPinInProgress(float) {}
  /// The progress nearest to a place in the world.
  virtual float Project(const Vector3&) const { return 0; }

  virtual void Show() {}
  virtual void ShowImmediate() {}
  virtual void Hide() {}
  virtual void HideImmediate() {}
};

}  // namespace Vadirivu::VodavaVozazu::Pin::DragPath
