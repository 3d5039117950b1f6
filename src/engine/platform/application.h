#pragma once

#include <string>

namespace Engine {

/// The running program, as its saved data and the publisher know it.
struct Application {
  static inline std::string version = "1.0.0";  // major.minor.patch
  static std::string buildId;  // of each build another
};

}  // namespace Engine
