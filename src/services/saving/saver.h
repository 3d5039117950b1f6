#pragma once

#include <variant>

#include "engine/core/bytes.h"
#include "framework/module.h"

namespace Vadirivu::ToolKit {

/// What the store of the device can hold.
using SavedValue = std::variant<int, float, std::string>;

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// Entries begin with the name of their value's type: one key may have a value of each type. What is no
// number, text or list tells its name beside its definition, and keeps it wherever the code goes:
//
//   enum class EntryPoint { Map, Menu };
//   SAVED_AS(EntryPoint, "Vadirivu.Sprocklet.EntryPoint")

#define SAVED_AS(Type, name)                    \
  inline std::string SavedNameOf(const Type*) { \
    return name;                                \
  }

inline std::string SavedNameOf(const int*) {
  return "System.Int32";
}
inline std::string SavedNameOf(const float*) {
  return "System.Single";
}
inline std::string SavedNameOf(const bool*) {
  return "System.Boolean";
}
inline std::string SavedNameOf(const std::string*) {
  return "System.String";
}
template <class T>
std::string SavedNameOf(const std::vector<T>*) {
  return SavedNameOf(static_cast<const T*>(nullptr)) + "[]";
}

/// No other numbers: a size would lie where nobody looks for an int.
template <class T>
concept Savable = requires(const T* type) { SavedNameOf(type); };

template <Savable T>
std::string GetPrefsName(const std::string& key) {
  return SavedNameOf(static_cast<const T*>(nullptr)) + key;
}

/// Converts any value to the text of its bytes and back. Damaged text gives no value.
struct DataSerializer {
  template <class T>
  static std::string Serialize(T value) {
    return ToBase64(Engine::ToBytes(value));
  }
  template <class T>
  static std::optional<T> Deserialize(const std::string& text) {
    T value{};
    if (text.empty()) return value;
    auto bytes = FromBase64(text);
    if (!bytes || !Engine::FromBytes(*bytes, value)) return {};
    return value;
  }
};

/// How a value lies in the store: numbers and texts as they are, bools as 0 or 1, all else as text.
template <class T>
SavedValue ToSavedValue(const T& value) {
  if constexpr (std::same_as<T, bool>) {
    return value ? 1 : 0;
  } else if constexpr (std::constructible_from<SavedValue, std::in_place_type_t<T>, T>) {
    return value;
  } else {
    return DataSerializer::Serialize(value);
  }
}
template <class T>
std::optional<T> FromSavedValue(const SavedValue& saved) {
  if constexpr (std::same_as<T, bool>) {
    if (auto* value = std::get_if<int>(&saved)) return *value != 0;
  } else if constexpr (std::constructible_from<SavedValue, std::in_place_type_t<T>, T>) {
    if (auto* value = std::get_if<T>(&saved)) return *value;
  } else {
    if (auto* text = std::get_if<std::string>(&saved)) return DataSerializer::Deserialize<T>(*text);
  }
  return {};
}

/// The player's progress, by type and key. What is written reaches the disk with `Save`: call it after a
/// group of writes. This base class is the missing saver, which keeps nothing.
///
///   int hints = saver.Deserialize(SaverKeys::PuzzleHintCount, 0);
///   saver.Serialize(hints + 5, SaverKeys::PuzzleHintCount);
///   saver.Save();
class ISaver {
 public:
  virtual ~ISaver() = default;

  template <Savable T>
  void Serialize(const T& value, const std::string& key) {
    Write(GetPrefsName<T>(key), ToSavedValue(value));
  }
  void Serialize(const char* text, const std::string& key) { Serialize(std::string(text), key); }
  /// The first time, the default is stored. A damaged entry is logged and reads as the default.
  template <Savable T>
  T Deserialize(const std::string& key, const T& defaultValue = {}) {
    auto name = GetPrefsName<T>(key);
    auto saved = Read(name);
    if (!saved) {
      Serialize(defaultValue, key);
      return defaultValue;
    }
    if (auto value = FromSavedValue<T>(*saved)) return *value;
    ReportDamage(name);
    return defaultValue;
  }
  template <Savable T>
  bool Has(const std::string& key) const {
    return Read(GetPrefsName<T>(key)).has_value();
  }
  template <Savable T>
  void Clear(const std::string& key) {
    Delete(GetPrefsName<T>(key));
  }
  /// Deletes everything in the store, even entries that other code has made.
  virtual void ClearAll() {}
  virtual void Save() {}

 private:
  virtual std::optional<SavedValue> Read(const std::string& /*name*/) const { return {}; }
  virtual void Write(const std::string& /*name*/, const SavedValue&) {}
  virtual void Delete(const std::string& /*name*/) {}
  static void ReportDamage(const std::string& name);
};

}  // namespace Vadirivu::ToolKit

namespace Vadirivu::Shared::Saver {

/// The saver as a feature: the first that the game builds.
class IProcessor : public IModuleProcessor<>, public ToolKit::ISaver {};

}  // namespace Vadirivu::Shared::Saver

namespace Vadirivu {

/// The player's saver, for whoever reads or writes progress.
inline Shared::Saver::IProcessor& Saver() {
  return SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
}

}  // namespace Vadirivu
