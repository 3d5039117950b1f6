#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine {

/// The running program, as its saved data and the publisher know it.
struct Application {
  static inline std::string version = "1.0.0";  // major.minor.patch
  static std::string buildId;                   // of each build another

  /// What the player's system speaks, the best first: "de", "en". The program itself fills it in.
  static inline std::vector<std::string> languages;

  /// Starts another scene in place of the one that runs, once this frame is over. `between` comes when
  /// nothing of the old one is left. The program itself fills it in.
  static inline std::function<void(std::string file, std::function<void()> between)> StartScene;
};

}  // namespace Engine
