#pragma once

#include <algorithm>
#include <functional>
#include <list>

#include "engine/core/cancellation.h"

// Questions that many listeners answer together. They are asked in the order in which they came, until the
// answer is clear:
//
//   AllEvent<Zip&> canOpen;
//   canOpen.AddListener(Token(), [this](Zip&) { return _hasKey; });
//   if (canOpen.Invoke(zip)) ...

namespace Vadirivu {

template <class... Args>
class FuncEventBase {
 public:
  void AddListener(Engine::CancellationToken until, std::function<bool(Args...)> listener) {
    _listeners.push_back({std::move(until), std::move(listener)});
  }

 protected:
  struct Listener {
    Engine::CancellationToken until;
    std::function<bool(Args...)> ask;
  };
  /// Those of now: a listener may end itself or others while it is asked.
  std::list<Listener> Listeners() {
    std::erase_if(_listeners, [](auto& listener) { return listener.until.IsCancelled(); });
    return _listeners;
  }

 private:
  std::list<Listener> _listeners;
};

/// Yes, unless somebody says no.
template <class... Args>
class AllEvent : public FuncEventBase<Args...> {
 public:
  bool Invoke(Args... args) {
    return std::ranges::all_of(this->Listeners(), [&](auto& listener) {
      return listener.until.IsCancelled() || listener.ask(args...);
    });
  }
};

template <class... Args>
using ValidationEvent = AllEvent<Args...>;

/// No, unless somebody says yes.
template <class... Args>
class AnyEvent : public FuncEventBase<Args...> {
 public:
  bool Invoke(Args... args) {
    return std::ranges::any_of(this->Listeners(), [&](auto& listener) {
      return !listener.until.IsCancelled() && listener.ask(args...);
    });
  }
};

/// No listener of the first kind may say no; if there are listeners of the second kind, one of them must say
/// yes. Without listeners the answer is yes, but without a subject it is no.
template <class... Args>
class IsEvent {
 public:
  enum class IsType { All, AtLeastOne };
  void AddListener(Engine::CancellationToken until, std::function<bool(Args...)> listener, IsType type) {
    _listeners.push_back({std::move(until), std::move(listener), type});
  }
  bool Invoke(Args... args) {
    std::erase_if(_listeners, [](auto& listener) { return listener.until.IsCancelled(); });
    if (_listeners.empty()) return sizeof...(Args) > 0;
    bool needsOne = false, hasOne = false;
    for (auto& [until, ask, type] : std::list(_listeners)) {  // one may end itself or others
      if (until.IsCancelled()) continue;
      bool answer = ask(args...);
      if (type == IsType::All && !answer) return false;
      needsOne |= type == IsType::AtLeastOne;
      hasOne |= type == IsType::AtLeastOne && answer;
    }
    return hasOne || !needsOne;
  }

 private:
  struct Listener {
    Engine::CancellationToken until;
    std::function<bool(Args...)> ask;
    IsType type;
  };
  std::list<Listener> _listeners;
};

}  // namespace Vadirivu
