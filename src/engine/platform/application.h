#pragma once

#include <string>

namespace Engine {

/// The running program, as its saved data and the publisher know it.
struct Application {
  static inline std::string version = "1.0.0";  // major.minor.patch
  static inline std::string buildId = "1";      // of each build another
  /// The game can't be played. The window stays, for the player to read why; without one the program ends with an error.
  static inline bool hasFailed = false;
};

}  // namespace Engine
