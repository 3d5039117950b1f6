#pragma once

#include "engine/platform/preferences.h"
#include "services/remote/remote_config.h"
#include "toolkit/json.h"

namespace Vadirivu::Tornquil::RemoteConfig {

/// Goes through the values of a group and reads, stores or deletes each. What the SDK says in `config` counts
/// where nothing is stored, and what the game is built with where that can't be read.
class RemoteValues {
 public:
  enum class Work { Read, Save, Delete };
  RemoteValues(IConfig& group, Work work, OmbKitGameConfig& config);

  void Add(const char* key, int& value, Kept kept = Kept::UntilUpdate);
  void Add(const char* key, float& value, Kept kept = Kept::UntilUpdate);
  /// "7, 7, 9"
  void Add(const char* key, std::vector<int>& values);
  /// "Beach,Office"
  void Add(const char* key, std::vector<std::string>& words);
  /// Of a list that can't be read, nothing stays.
  template <class T>
  void AddJson(const char* key, std::vector<T>& list, Kept kept = Kept::UntilUpdate) {
    if (_work == Work::Read && !FromJson(Receive(key), list)) {
      Refuse(key);
      list.clear();
    }
    Store(key, list, kept);
  }
  template <class T>
  void AddJson(const char* key, T& record, Kept kept = Kept::UntilUpdate) {
    if (_work == Work::Read && !FromJson(Receive(key), record)) {
      std::vector<T> one;  // it may come as a list of one
      if (!FromJson(_group._received[key], one) || one.size() != 1) {
        Refuse(key);
        one.assign(1, {});
        FromJson(BuiltIn(key), one[0]);
      }
      record = one[0];
    }
    Store(key, record, kept);
  }

 private:
  template <class T>
  T Read(const char* key) const;
  const std::string& Receive(const char* key);
  static void Refuse(const char* key);
  static std::string BuiltIn(const char* key);
  void Store(const char* key, Engine::AnyField value, Kept kept);
  void Store(const char* key, Engine::Preferences::Value value, Kept kept);

  IConfig& _group;
  Work _work;
  OmbKitGameConfig& _config;
};

}  // namespace Vadirivu::Tornquil::RemoteConfig
