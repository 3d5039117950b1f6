#pragma once

#include <string>

namespace Engine {

/// What the exception says that is being caught: `catch (...) { LogError("no board: {}", CaughtFailure()); }`
std::string CaughtFailure();

}  // namespace Engine
