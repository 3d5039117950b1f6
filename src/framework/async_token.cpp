/*
 * Keeps break points sorted without owning them, and holds a task frame by frame while one of them
 * is active.
 */
#include "framework/async_token.h"

#include <algorithm>

namespace Vadirivu {

std::shared_ptr<AsyncBreakPoint> AsyncBreakSet::Create(int order) {
  std::erase_if(_breakPoints, [](auto& point) { return point.expired(); });
  // Expired points are gone by now, so `lock` gives no null. Equal orders keep their sequence: a
  // new 2 among 1, 2, 3 goes right before the 3.
  auto next = std::ranges::find_if(_breakPoints, [=](auto& point) { return point.lock()->order > order; });
  auto point = std::make_shared<AsyncBreakPoint>(order);
  _breakPoints.insert(next, point);
  return point;
}

bool AsyncBreakSet::IsBreak() const {
  return std::ranges::any_of(_breakPoints, [](auto& entry) {
    auto point = entry.lock();
    return point && point->isActive;
  });
}

bool AsyncBreakSet::IsOnTop(const AsyncBreakPoint& wanted) const {
  for (auto& entry : _breakPoints) {
    auto point = entry.lock();
    if (point.get() == &wanted) return true;
    if (point && point->isActive) return false;
  }
  return false;
}

// Takes the token by value, so the wait doesn't depend on the caller's.
static Engine::Task<> WaitWhileBreak(AsyncTokenEXT t) {
  while (t.IsBreak()) co_await Engine::NextFrame(t);
}
Engine::Task<> AsyncTokenEXT::WaitBreak() const {
  return WaitWhileBreak(*this);
}

}  // namespace Vadirivu
