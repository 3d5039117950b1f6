#pragma once

#include "engine/core/cancellation.h"

namespace Engine {

/// What signals of all kinds have in common, so that it is compiled only once.
class SignalBase {
 public:
  SignalBase() = default;
  SignalBase(const SignalBase&) = delete;
  SignalBase& operator=(const SignalBase&) = delete;
  ~SignalBase();

  /// Whoever has subscribed so far hears nothing more.
  void RemoveAll();

 protected:
  struct Subscription {
    explicit Subscription(const CancellationToken& until) : until(until) {}
    Subscription(const Subscription&) = delete;
    virtual ~Subscription() = default;

    CancellationToken until;
    Subscription* next = nullptr;
  };
  struct State;

  /// Hands out, one by one, those who had subscribed when it was made. The subscriptions stay in their places
  /// as long as it is there, even when the signal goes.
  class Raising {
   public:
    explicit Raising(State* state);
    Raising(const Raising&) = delete;
    ~Raising();
    Subscription* Next();

   private:
    State* _state;
    Subscription *_at = nullptr, *_last = nullptr;
  };

  void Add(Subscription* subscription);

  State* _state = nullptr;  // made for the first who listens, as most signals have nobody
};

/// Tells its subscribers that something has happened, in the order in which they came. A handler may
/// subscribe, end any subscription, raise the same signal again, and even destroy it: then nobody after it
/// hears.
template <class... Args>
class Signal : public SignalBase {
 public:
  /// Lasts until the token is cancelled. Who subscribes while the signal is raised, hears the next one.
  void Subscribe(const CancellationToken& until, std::function<void(Args...)> handler) {
    Add(new Handler(until, std::move(handler)));
  }

  void Raise(Args... args) {
    if (!_state) return;
    Raising raising(_state);
    while (auto* subscription = raising.Next()) static_cast<Handler*>(subscription)->handler(args...);
  }

 private:
  struct Handler final : Subscription {
    Handler(const CancellationToken& until, std::function<void(Args...)> handler)
        : Subscription(until), handler(std::move(handler)) {}
    std::function<void(Args...)> handler;
  };
};

}  // namespace Engine
