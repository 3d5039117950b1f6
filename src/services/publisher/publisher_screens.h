#pragma once

#include <functional>

namespace Vadirivu {

/// Screens other than ads that the publisher's SDK shows over the game. The UI fills these in.
struct PublisherScreens {
  static inline std::function<void()> Support;
  static inline bool IsSupportAwaited = false;  // somebody asked for it before there was a screen
  static inline std::function<void(std::function<void(int stars)> onRated)> Rate;
};

}  // namespace Vadirivu
