#pragma once

#include "framework/module.h"

namespace Vadirivu::Sprocklet::UI {

/// What a running level asks of the screen above it. `FindLive<IGameHUD>()` finds it.
class IGameHUD : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// A band is lost: the edge of the screen flashes.
  virtual void BounceVignette() {}
};

}  // namespace Vadirivu::Sprocklet::UI
