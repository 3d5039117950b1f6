#pragma once

#include "engine/platform/preferences.h"

namespace Vadirivu {

/// A stored number that is read at its first use, and then never changes.
template <class T>
  requires std::same_as<T, int> || std::same_as<T, float>
class LazyValue {
 public:
  LazyValue(std::string key, T configValue) : _key(std::move(key)), _configValue(configValue) {}

  T Value() {
    if (!_value) {
      auto& stored = Engine::Preferences::Get();
      if constexpr (std::same_as<T, int>)
        _value = stored.Int(_key, _configValue);
      else
        _value = stored.Float(_key, _configValue);
    }
    return *_value;
  }

 private:
  std::string _key;
  T _configValue;
  std::optional<T> _value;
};

/// A stored switch. Whatever is above 0 counts as on.
class PrefsBool {
 public:
  PrefsBool(std::string key, bool defaultValue) : _key(std::move(key)), _defaultValue(defaultValue) {}
  bool Value() const { return Engine::Preferences::Get().Int(_key, _defaultValue) > 0; }
  void SetValue(bool value) { Engine::Preferences::Get().Set(_key, value ? 1 : 0); }

 private:
  std::string _key;
  int _defaultValue;
};

// The same by other rules: only 1 counts as on.
inline bool GetBool(const std::string& key) {
  return Engine::Preferences::Get().Int(key, 0) == 1;
}
inline void SetBool(const std::string& key, bool state) {
  Engine::Preferences::Get().Set(key, state ? 1 : 0);
}

}  // namespace Vadirivu
