#pragma once

#include <algorithm>
#include <map>
#include <optional>

#include "engine/core/at_end.h"
#include "engine/core/signal.h"
#include "engine/core/task.h"

// Values that raise a signal when they are set:
//
//   ReactiveProperty<int> gems{5};
//   gems.Subscribe(Token(), [this](int value) { Show(value); });
//   gems.Set(gems + 1);
//
// Every subscription needs a token. `Subscriptions` gives one for each object that comes and goes:
//
//   Subscriptions<> _pins{Token()};
//   pin.Tapped.Subscribe(_pins.Start(&pin), [&] { ... });
//   _pins.End(&pin);

namespace Vadirivu {

template <class... Args>
using ReactiveAction = Engine::Signal<Args...>;

template <class T>
class ReactiveProperty {
 public:
  ReactiveProperty(T value = {}) : _value(value), _oldValue(value) {}
  ReactiveProperty(const ReactiveProperty&) = delete;
  virtual ~ReactiveProperty() {
    if (_isGone) *_isGone = true;
  }

  const T& Value() const { return _value; }
  operator const T&() const { return _value; }
  const T& OldValue() const { return _oldValue; }

  /// Calls all handlers, even if the value is the old one. A handler may set it again: then that round of
  /// calls comes first. It may also delete the property: then nobody else is called.
  void Set(T value) {
    _oldValue = std::exchange(_value, std::move(value));
    OnChanged();
    bool isGone = false;
    auto* outer = std::exchange(_isGone, &isGone);
    Engine::AtEnd end([&] {  // also when a handler fails
      if (!isGone) {
        _isGone = outer;
      } else if (outer) {
        *outer = true;
      }
    });
    for (auto& handlers : _handlers) {
      handlers.Raise(_value, _oldValue);
      if (isGone) return;
    }
  }
  void Setup(T value, T oldValue) {  // tells nobody
    _value = std::move(value);
    _oldValue = std::move(oldValue);
  }
  void Setup(T value) { Setup(value, value); }

  /// The handler takes the new and the old value, or nothing, or the new value: they are called in this
  /// order.
  template <class Handler>
  void Subscribe(const Engine::CancellationToken& until, Handler handler) {
    if constexpr (std::invocable<Handler, T, T>) {
      _handlers[0].Subscribe(until, std::move(handler));
    } else if constexpr (std::invocable<Handler>) {
      _handlers[1].Subscribe(until,
                             [handler = std::move(handler)](const T&, const T&) mutable { handler(); });
    } else {
      _handlers[2].Subscribe(
          until, [handler = std::move(handler)](const T& value, const T&) mutable { handler(value); });
    }
  }

 protected:
  virtual void OnChanged() {}  // before all handlers

 private:
  T _value, _oldValue;
  Engine::Signal<T, T> _handlers[3];
  bool* _isGone = nullptr;  // of the `Set` that is calling them
};

/// Announces each item after it has come or gone.
template <class T>
class ReactiveList {
 public:
  Engine::Signal<T> Added, Removed;

  void Add(T item) { Insert(_items.size(), std::move(item)); }
  void Insert(std::size_t index, T item) {
    if (index > _items.size()) throw std::out_of_range("outside of the list");
    _items.insert(_items.begin() + static_cast<std::ptrdiff_t>(index), item);
    Added.Raise(item);
  }
  /// The first that equals it; false when there is none.
  bool Remove(const T& item) {
    auto found = std::ranges::find(_items, item);
    if (found != _items.end()) return RemoveAt(static_cast<std::size_t>(found - _items.begin())), true;
    return false;
  }
  void RemoveAt(std::size_t index) {
    auto item = _items.at(index);
    _items.erase(_items.begin() + static_cast<std::ptrdiff_t>(index));
    Removed.Raise(item);
  }
  void Clear() { _items.clear(); }  // announces nothing

  const std::vector<T>& Items() const { return _items; }
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }
  std::size_t size() const { return _items.size(); }
  const T& operator[](std::size_t index) const { return _items[index]; }

 private:
  std::vector<T> _items;
};

/// A token for each of many objects, by its address or id. All of them end with the owner.
template <class Key = const void*>
class Subscriptions {
 public:
  explicit Subscriptions(Engine::CancellationToken owner) : _owner(std::move(owner)) {}

  /// Ends the subscriptions that were started for this key before.
  Engine::CancellationToken Start(const Key& key) {
    return (_sources[key] = std::make_unique<Engine::CancellationSource>(_owner))->Token();
  }
  void End(const Key& key) { _sources.erase(key); }
  void EndAll() { _sources.clear(); }
  bool Has(const Key& key) const { return _sources.contains(key); }

 private:
  Engine::CancellationToken _owner;
  std::map<Key, std::unique_ptr<Engine::CancellationSource>> _sources;
};

/// Calls the handler only for the next call.
template <class... Args, class Handler>
void SubscribeForSingleCall(Engine::Signal<Args...>& signal, const Engine::CancellationToken& until,
                            Handler handler) {
  auto once = std::make_shared<Engine::CancellationSource>(until);
  signal.Subscribe(once->Token(), [once, handler = std::move(handler)](Args... args) mutable {
    once->Cancel();
    handler(args...);
  });
}
/// With the new value.
template <class T, class Handler>
void SubscribeForSingleCall(ReactiveProperty<T>& property, const Engine::CancellationToken& until,
                            Handler handler) {
  auto once = std::make_shared<Engine::CancellationSource>(until);
  property.Subscribe(once->Token(), [once, handler = std::move(handler)](const T& value) mutable {
    once->Cancel();
    handler(value);
  });
}

/// Waits for the next call for which the condition holds and gives its value. It goes on in the update after.
/// The source is a `Signal` or a `ReactiveProperty`.
template <class T, template <class...> class Source, std::predicate<T> Condition>
Engine::Task<T> AsyncWaitCallsUntil(Source<T>& signal, Condition condition, Engine::CancellationToken token) {
  std::optional<T> result;
  Engine::CancellationSource heard(token);
  signal.Subscribe(heard.Token(), [&](T value) {
    if (!condition(value)) return;
    result = value;
    heard.Cancel();
  });
  co_await Engine::WaitUntil([&] { return result.has_value(); }, token);
  co_return *result;
}
template <class T, template <class...> class Source, std::predicate<T> Condition>
Engine::Task<T> AsyncWaitCallsWhile(Source<T>& signal, Condition condition, Engine::CancellationToken token) {
  return AsyncWaitCallsUntil(signal, std::not_fn(std::move(condition)), std::move(token));
}
template <class T, template <class...> class Source>
Engine::Task<T> AsyncWaitCall(Source<T>& signal, Engine::CancellationToken token) {
  return AsyncWaitCallsUntil(signal, [](const T&) { return true; }, std::move(token));
}
Engine::Task<> AsyncWaitCall(Engine::Signal<>& signal, Engine::CancellationToken token);

/// A handler that keeps the first value that it is called with, for whoever waits for it, before or after.
template <class T = void>
class EventAwaiter {
 public:
  void operator()(T value) const {
    if (!*_value) *_value = std::move(value);
  }
  Engine::Task<T> WaitCall(Engine::CancellationToken token) const {
    auto value = _value;
    co_await Engine::WaitUntil([value] { return value->has_value(); }, token);
    co_return **value;
  }

 private:
  std::shared_ptr<std::optional<T>> _value = std::make_shared<std::optional<T>>();
};
template <>
class EventAwaiter<void> {
 public:
  void operator()() const { *_isInvoked = true; }
  Engine::Task<> WaitCall(Engine::CancellationToken token) const {
    auto isInvoked = _isInvoked;
    co_await Engine::WaitUntil([isInvoked] { return *isInvoked; }, token);
  }

 private:
  std::shared_ptr<bool> _isInvoked = std::make_shared<bool>();
};

}  // namespace Vadirivu
