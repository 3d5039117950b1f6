#pragma once

#include "engine/core/cancellation.h"

namespace Engine {

/// Tells its subscribers that something has happened, in the order in which they came. A handler may
/// subscribe, end any subscription, raise the same signal again, and even destroy it: then nobody after it
/// hears.
template <class... Args>
class Signal {
 public:
  Signal() = default;
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;
  ~Signal() {
    if (_state && _state->depth > 0) _state.release()->isGone = true;
  }

  /// Lasts until the token is cancelled. Who subscribes while the signal is raised, hears the next one.
  void Subscribe(const CancellationToken& until, std::function<void(Args...)> handler) {
    if (!_state) _state = std::make_unique<State>();
    _state->DropEnded();
    _state->subscriptions.push_back({until, std::move(handler)});
  }

  void Raise(Args... args) {
    if (!_state) return;
    Raising raising(*_state);
    auto& state = raising.state;
    auto subscription = state.subscriptions.begin();
    for (auto count = state.subscriptions.size(); count > 0 && !state.isGone; --count, ++subscription)
      if (!subscription->until.IsCancelled()) subscription->handler(args...);
  }

  /// Whoever has subscribed so far hears nothing more.
  void RemoveAll() {
    if (!_state) return;
    CancellationSource ended;
    ended.Cancel();
    for (auto& subscription : _state->subscriptions) subscription.until = ended.Token();
    _state->DropEnded();
  }

 private:
  struct Subscription {
    CancellationToken until;
    std::function<void(Args...)> handler;
  };

  /// Made for the first who listens, as most signals have nobody. It outlives the signal while that is
  /// raised.
  struct State {
    void DropEnded() {
      if (depth == 0) subscriptions.remove_if([](auto& entry) { return entry.until.IsCancelled(); });
    }
    std::list<Subscription> subscriptions;  // a list, as a running handler must not move
    int depth = 0;
    bool isGone = false;
  };
  struct Raising {
    explicit Raising(State& state) : state(state) { ++state.depth; }
    ~Raising() {
      if (--state.depth > 0) return;
      if (state.isGone) {
        delete &state;
      } else {
        state.DropEnded();
      }
    }
    State& state;
  };

  std::unique_ptr<State> _state;
};

}  // namespace Engine
