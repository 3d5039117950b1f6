#pragma once

#include <functional>

namespace Vadirivu {

/// What the publisher's SDK shows over the game beside ads. Whoever can show it, fills it in.
struct PublisherScreens {
  static inline std::function<void()> Support;
  static inline std::function<void(std::function<void(int stars)> onRated)> Rate;
};

}  // namespace Vadirivu
