#pragma once

#include <utility>

namespace Engine {

/// Does something on every way out of a scope, also when its task is cancelled:
///
///   door.Open();
///   AtEnd shut([&door] { door.Shut(); });
///   co_await Pass(token);
///
/// What it captures has to live as long as the scope.
template <class Do>
class [[nodiscard]] AtEnd {
 public:
  explicit AtEnd(Do act) : _act(std::move(act)) {}
  AtEnd(const AtEnd&) = delete;
  ~AtEnd() { _act(); }

 private:
  Do _act;
};

}  // namespace Engine
