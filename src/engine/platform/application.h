#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine {

/// The running program, as its saved data and the publisher know it.
struct Application {
  static constexpr const char* name = "Bands";
  static inline std::string version = "1.0.0";  // major.minor.patch
  static std::string buildId;                   // of each build another

  /// The languages of the player's system, the preferred one first: "de", "en". `main` fills it in.
  static inline std::vector<std::string> languages;

  /// Starts another scene in place of the one that runs, once this frame is over. `between` is called when
  /// nothing of the old one is left. `main` fills it in.
  static inline std::function<void(std::string file, std::function<void()> between)> StartScene;
};

}  // namespace Engine
