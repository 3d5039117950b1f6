/*
 * Passes the wish to stop from a source to whoever holds its token. Callbacks wait in the token's
 * state under rising ids and are called once, oldest first; a source with parents registers its
 * own `Cancel` with them.
 */
#include "engine/core/cancellation.h"

#include <algorithm>

namespace Engine {

void CancellationToken::DeleteState() noexcept {
  delete _state;
}

int CancellationToken::OnCancel(std::function<void()> callback) const {
  if (!_state) return 0;
  // Too late to wait, so it is called at once; 0 means that there is nothing to forget.
  if (_state->isCancelled) return callback(), 0;
  _state->callbacks.emplace_back(++_state->lastId, std::move(callback));
  return _state->lastId;
}

void CancellationToken::Forget(int callbackId) const {
  if (_state) std::erase_if(_state->callbacks, [=](auto& entry) { return entry.first == callbackId; });
}

CancellationSource::CancellationSource(const CancellationToken& parent,
                                       const CancellationToken& otherParent) {
  for (auto& token : {parent, otherParent})
    if (token._state) _parents.emplace_back(token, token.OnCancel([this] { Cancel(); }));
}

CancellationSource::~CancellationSource() {
  // The parents' callbacks hold `this`, so they must go before the source does.
  for (auto& [parent, callbackId] : _parents) parent.Forget(callbackId);
  Cancel();
}

void CancellationSource::Restart() {
  // The new token is in place before old callbacks run, as they may ask for it or destroy the
  // source.
  auto ended = std::exchange(_token, NewToken());
  if (std::ranges::any_of(_parents, [](auto& entry) { return entry.first.IsCancelled(); })) Cancel();
  Cancel(ended);
}

CancellationToken CancellationSource::NewToken() {
  CancellationToken token;
  token._state = new CancellationToken::State;
  return token;
}

/// A callback may forget another or destroy the source: so each is taken out first, and the token is a copy.
void CancellationSource::Cancel(CancellationToken token) {
  auto& callbacks = token._state->callbacks;
  token._state->isCancelled = true;
  while (!callbacks.empty()) {
    auto callback = std::move(callbacks.front().second);
    callbacks.pop_front();
    callback();
  }
}

}  // namespace Engine
