#pragma once

#include "engine/platform/preferences.h"
#include "services/saving/saver.h"

// Savers for code that runs before the game has built its own, or beside it. All name entries alike.

namespace Vadirivu::ToolKit {

/// Writes every value as the text of its bytes, numbers too: never use it for a type and key of another
/// saver. What is written reaches the disk with `Save`.
struct PrefsSaver {
  template <class T>
  static bool HasData(const std::string& key) {
    return Store().Has(GetPrefsName<T>(key));
  }
  template <class T>
  static void ClearData(const std::string& key) {
    Store().Delete(GetPrefsName<T>(key));
  }
  template <class T>
  static void Serialize(const T& data, const std::string& key) {
    Store().Set(GetPrefsName<T>(key), DataSerializer::Serialize(data));
  }
  /// The first time, a new T is stored.
  template <class T>
  static T Deserialize(const std::string& key) {
    if (!HasData<T>(key)) Serialize(T{}, key);
    return DataSerializer::Deserialize<T>(Store().Text(GetPrefsName<T>(key))).value_or(T{});
  }
  static void Save() { Store().Save(); }

 protected:
  static Engine::Preferences& Store() { return Engine::Preferences::Get(); }
};

}  // namespace Vadirivu::ToolKit

namespace Vadirivu::SDK::Systems {

/// Entries like those of the saver, on the disk after each write.
struct PrefsSaver : ToolKit::PrefsSaver {
  template <class T>
  static void ClearData(const std::string& key) {
    ToolKit::PrefsSaver::ClearData<T>(key);
    Save();
  }
  template <class T>
  static void Serialize(const T& data, const std::string& key) {
    Store().Set(ToolKit::GetPrefsName<T>(key), ToolKit::ToSavedValue(data));
    Save();
  }
  /// The first time, a new T is stored.
  template <class T>
  static T Deserialize(const std::string& key) {
    if (!HasData<T>(key)) Serialize(T{}, key);
    return ToolKit::FromSavedValue<T>(*Store().Find(ToolKit::GetPrefsName<T>(key))).value_or(T{});
  }
};

}  // namespace Vadirivu::SDK::Systems
