#pragma once

#include "engine/core/cancellation.h"

namespace Engine {

/// Tells its subscribers that something has happened, in the order in which they came. A handler may
/// subscribe, end any subscription and raise the same signal again.
template <class... Args>
class Signal {
 public:
  Signal() = default;
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;

  /// Lasts until the token is cancelled. Who subscribes while the signal is raised, hears the next one.
  void Subscribe(const CancellationToken& until, std::function<void(Args...)> handler) {
    DropEnded();
    _subscriptions.push_back({until, std::move(handler)});
  }

  void Raise(Args... args) {
    struct Raising {
      explicit Raising(int& depth) : depth(depth) { ++depth; }
      ~Raising() { --depth; }
      int& depth;
    };
    {
      Raising raising(_depth);
      auto subscription = _subscriptions.begin();
      for (auto count = _subscriptions.size(); count > 0; --count, ++subscription)
        if (!subscription->until.IsCancelled()) subscription->handler(args...);
    }
    DropEnded();
  }

  /// Whoever has subscribed so far hears nothing more.
  void RemoveAll() {
    CancellationSource ended;
    ended.Cancel();
    for (auto& subscription : _subscriptions) subscription.until = ended.Token();
    DropEnded();
  }

 private:
  struct Subscription {
    CancellationToken until;
    std::function<void(Args...)> handler;
  };

  void DropEnded() {
    if (_depth == 0) _subscriptions.remove_if([](auto& entry) { return entry.until.IsCancelled(); });
  }

  std::list<Subscription> _subscriptions;  // a list, as a running handler must not move
  int _depth = 0;
};

}  // namespace Engine
