#include "engine/core/log.h"

#include <cstdio>
#include <mutex>
#include <vector>

namespace Engine {

/// Lines may come from the sound or a saving thread. Recursive, as a listener may log itself.
static std::recursive_mutex& Mutex() {
  static std::recursive_mutex mutex;
  return mutex;
}
static std::vector<LogListener*>& Listeners() {
  static std::vector<LogListener*> listeners;
  return listeners;
}

void Log(LogLevel level, const std::string& line) {
  std::lock_guard lock(Mutex());
  static constexpr const char* names[] = {"", "warning: ", "error: "};
  std::fprintf(stderr, "%s%s\n", names[static_cast<int>(level)], line.c_str());
  auto listeners = Listeners();
  for (auto* listener : listeners) listener->_hear(level, line);
}

LogListener::LogListener(std::function<void(LogLevel, const std::string&)> hear) : _hear(std::move(hear)) {
  std::lock_guard lock(Mutex());
  Listeners().push_back(this);
}
LogListener::~LogListener() {
  std::lock_guard lock(Mutex());
  std::erase(Listeners(), this);
}

}  // namespace Engine
