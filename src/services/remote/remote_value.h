#pragma once

#include <optional>

#include "engine/platform/preferences.h"
#include "services/remote/json.h"

// Values that the publisher can tune from afar. One line in the feature that reads it names the key and the
// value that the game is built with:
//
//   static const RemoteInt gemsPerLevel("gems_per_level", 10);
//   static const RemoteList<DisplayPeriod> shopPeriods("show_shop_periods",
//                                                      {{.FromLevel = 7, .Interval = 7}});
//   ...
//   purse.Add(Currency::Gems, gemsPerLevel);
//
// Define it outside of functions. Each value is stored at the first start, which has to know all of them, and
// the player keeps it until the program has another version. What several features read stands in
// `remote_config.h`.

namespace Vadirivu {

/// How long a player keeps what he first received.
enum class Kept {
  UntilUpdate,
  AsReceived,  // the same, and it is stored exactly as received
  Never        // follows the publisher at every start
};

class AnyRemoteValue {
 public:
  using Form = Engine::Preferences::Value;  // in which it comes and is stored

  AnyRemoteValue(const AnyRemoteValue&) = delete;

  const char* const key;
  const Kept kept;

  static const std::vector<const AnyRemoteValue*>& All();
  /// What the player has, what the publisher says now, or what the game is built with.
  static std::optional<Form> Find(const std::string& key);

  void Read() const;
  Form ToStore() const { return kept == Kept::AsReceived && _received ? *_received : Current(); }
  virtual Form BuiltIn() const = 0;

 protected:
  AnyRemoteValue(const char* key, Kept kept);
  mutable bool _isRead = false;

 private:
  virtual bool Take(const Form& form) const = 0;
  virtual void TakeBuiltIn(bool isDamaged) const = 0;
  virtual Form Current() const = 0;

  mutable std::optional<Form> _received;
};

// Records and their lists are JSON.
bool FromForm(const AnyRemoteValue::Form& form, int& value);
bool FromForm(const AnyRemoteValue::Form& form, float& value);
bool FromForm(const AnyRemoteValue::Form& form, std::string& value);
bool FromForm(const AnyRemoteValue::Form& form, std::vector<int>& values);         // "7, 7, 9"
bool FromForm(const AnyRemoteValue::Form& form, std::vector<std::string>& words);  // "Beach,Office"
bool FromJsonForm(const AnyRemoteValue::Form& form, Engine::AnyField value);
template <class T>
bool FromForm(const AnyRemoteValue::Form& form, T& record) {
  return FromJsonForm(form, record);
}
AnyRemoteValue::Form ToForm(int value);
AnyRemoteValue::Form ToForm(float value);
AnyRemoteValue::Form ToForm(const std::string& value);
AnyRemoteValue::Form ToForm(const std::vector<int>& values);
AnyRemoteValue::Form ToForm(const std::vector<std::string>& words);
template <class T>
AnyRemoteValue::Form ToForm(T record) {
  return ToJson(record);
}

/// A damaged list stays empty.
template <class T>
constexpr bool isRecordList = false;
template <class T>
  requires Engine::FieldAccess::HasFields<T>
constexpr bool isRecordList<std::vector<T>> = true;

template <class T>
class RemoteValue final : public AnyRemoteValue {
 public:
  /// Removes unusable entries. False when nothing is left: then the built-in value counts.
  using Check = bool (*)(T& value);

  RemoteValue(const char* key, T builtIn, Kept kept = Kept::UntilUpdate, Check check = nullptr)
      : AnyRemoteValue(key, kept), _builtIn(std::move(builtIn)), _check(check) {}

  const T& operator*() const {
    if (!_isRead) Read();
    return _value;
  }
  const T* operator->() const { return &**this; }
  operator const T&() const { return **this; }
  /// For tests: until the next start.
  void operator=(T value) { _value = std::move(value), _isRead = true; }

  Form BuiltIn() const override { return ToForm(_builtIn); }

 private:
  bool Take(const Form& form) const override {
    T value{};
    if (!FromForm(form, value) || (_check && !_check(value))) return false;
    _value = std::move(value);
    return true;
  }
  void TakeBuiltIn(bool isDamaged) const override { _value = isDamaged && isRecordList<T> ? T{} : _builtIn; }
  Form Current() const override { return ToForm(**this); }

  T _builtIn;
  Check _check;
  mutable T _value{};
};

using RemoteInt = RemoteValue<int>;
using RemoteFloat = RemoteValue<float>;
using RemoteText = RemoteValue<std::string>;
template <class T>
using RemoteList = RemoteValue<std::vector<T>>;

}  // namespace Vadirivu
