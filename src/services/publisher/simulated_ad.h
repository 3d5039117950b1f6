#pragma once

#include <functional>
#include <string>

namespace Vadirivu {

/// What the player sees where the publisher's SDK would show an ad.
struct SimulatedAd {
  struct Ad {
    std::string placement;
    std::function<void(bool isFinished)> onClosed;  // once
    bool isRewarded = true;                         // otherwise it closes by itself
  };
  static void Play(Ad ad);
  static inline bool areThereAny = true;  // testers look at what the game does without them
  /// The UI fills it in; without it an ad ends by itself after half a second.
  static inline std::function<void(Ad ad)> Screen;
};

}  // namespace Vadirivu
