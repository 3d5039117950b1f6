#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>

namespace Engine {

enum class LogLevel { Info, Warning, Error };

/// Writes a line to standard error and hands it to all listeners: `LogError("{}: {}", file, why)`.
void Log(LogLevel level, const std::string& line);

template <class... Args>
void LogInfo(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}

/// Hears every line until it goes: for tests, and for the error panel of a debug build.
class LogListener {
 public:
  explicit LogListener(std::function<void(LogLevel, const std::string&)> hear);
  LogListener(const LogListener&) = delete;
  ~LogListener();

 private:
  friend void Log(LogLevel, const std::string&);
  std::function<void(LogLevel, const std::string&)> _hear;
};

}  // namespace Engine
