/*
 * Keeps a signal's subscriptions in a linked list that holds still while the signal is being
 * raised. A raise counts up the depth and walks as far as the subscription that was last when it
 * began, skipping cancelled ones. These are unlinked and freed only at depth 0, when a raise ends
 * or on the next change to the list.
 */
#include "engine/core/signal.h"

namespace Engine {

struct SignalBase::State {
  Subscription *first = nullptr, *last = nullptr;
  int depth = 0;  // how often it is being raised
  bool isGone = false;

  ~State() {
    while (first) delete std::exchange(first, first->next);
  }

  /// They are freed only when the list is whole again, as that may do anything.
  void DropEnded() {
    if (depth > 0) return;
    Subscription* ended = nullptr;
    last = nullptr;
    for (auto** link = &first; *link;) {
      auto* subscription = *link;
      if (subscription->until.IsCancelled()) {
        *link = std::exchange(subscription->next, ended);
        ended = subscription;
      } else {
        last = subscription;
        link = &subscription->next;
      }
    }
    while (ended) delete std::exchange(ended, ended->next);
  }
};

SignalBase::~SignalBase() {
  if (_state && _state->depth > 0) {
    // A handler has destroyed the signal: the raises still running need the state, and the
    // outermost one deletes it.
    _state->isGone = true;
  } else {
    delete _state;
  }
}

void SignalBase::Add(Subscription* subscription) {
  if (!_state) _state = new State;
  // Sweeping here too keeps cancelled subscriptions from piling up in a signal that is never
  // raised.
  _state->DropEnded();
  (_state->last ? _state->last->next : _state->first) = subscription;
  _state->last = subscription;
}

void SignalBase::RemoveAll() {
  if (!_state) return;
  CancellationSource ended;
  // Cancelled rather than deleted, as a raise under way may stand on one of them.
  ended.Cancel();
  for (auto* subscription = _state->first; subscription; subscription = subscription->next)
    subscription->until = ended.Token();
  _state->DropEnded();
}

SignalBase::Raising::Raising(State* state) : _state(state), _last(state->last) {
  ++state->depth;
}

SignalBase::Raising::~Raising() {
  if (--_state->depth > 0) return;
  if (_state->isGone) {
    delete _state;
  } else {
    _state->DropEnded();
  }
}

SignalBase::Subscription* SignalBase::Raising::Next() {
  while (_at != _last && !_state->isGone) {
    _at = _at ? _at->next : _state->first;
    if (!_at->until.IsCancelled()) return _at;
  }
  return nullptr;
}

}  // namespace Engine
