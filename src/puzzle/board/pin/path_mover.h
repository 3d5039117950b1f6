#pragma once

#include <span>

#include "framework/module.h"

namespace Vadirivu::VodavaVozazu::Pin {
class IProcessor;
}

namespace Vadirivu::VodavaVozazu::Pin::PathMover {

struct InData {
  Pin::IProcessor& pin;
};

/// Carries the pin along a curve that is drawn on the board: round and round, or to and fro when it is open.
class IProcessor : public IModuleProcessor<InData> {
 public:
  /// In the world. Empty for a pin that stays.
  virtual std::span<const Vector3> Path() const { return {}; }
  virtual float Progress() const { return 0; }

  /// 0 Catmull-Rom, 1 B-spline, 2 Bézier, 3 linear.
  virtual void SetPath(std::vector<Vector3> /*points*/, int /*type*/, bool /*isClosed*/) {}
  /// Puts the pin there, from 0 to 1.
  virtual void SetProgress(float) {}
  virtual void StartMove() {}
  virtual void StopMove() {}
  /// The drawing of the curve.
  virtual void Show() {}
  virtual void Hide() {}
};

}  // namespace Vadirivu::VodavaVozazu::Pin::PathMover
