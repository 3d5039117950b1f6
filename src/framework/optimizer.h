#pragma once

#include "framework/processor.h"

namespace Vadirivu {

/// While the splash is shown, this prepares everything that would make the first level stall.
class IOptimizer : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual void Optimize() {}
  virtual bool IsComplete() const { return true; }
};

template <class TInData = NoneData>
using IOptimizerProcessor = IModuleProcessor<TInData, IOptimizer>;

inline Task<> AsyncOptimize(IOptimizer& optimizer, CancellationToken token) {
  optimizer.Optimize();
  co_await WaitUntil([&optimizer] { return optimizer.IsComplete(); }, token);
}

}  // namespace Vadirivu
