#pragma once

#include "engine/core/cancellation.h"

namespace Engine {

/// Common to signals of all kinds, so that it is compiled only once.
class SignalBase {
 public:
  SignalBase() = default;
  SignalBase(const SignalBase&) = delete;
  SignalBase& operator=(const SignalBase&) = delete;
  ~SignalBase();

  /// Ends all subscriptions.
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

  /// Hands out, one by one, the subscriptions that existed when it was made. The subscriptions stay in their
  /// places as long as it is there, even when the signal goes.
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

  State* _state = nullptr;  // made for the first subscriber, as most signals have none
};

/// Tells its subscribers that something has happened, in the order in which they came. A handler may
/// subscribe, end any subscription, raise the same signal again, and even destroy it: then the later handlers
/// aren't called.
template <class... Args>
class Signal : public SignalBase {
 public:
  /// Lasts until the token is cancelled. A handler added while the signal is being raised is first called by
  /// the next raise.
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
