#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>

namespace Engine {

/// Named values that outlive the program: progress, settings, what was received from afar. All of them are in
/// memory; `Save` writes them. Damaged entries are taken from the file before it, which is logged.
class Preferences {
 public:
  using Value = std::variant<int, float, std::string>;

  static Preferences& Get();

  /// Reads the file, and writes to it from now on. Without a file nothing is written.
  void Open(std::string file);

  std::optional<Value> Find(const std::string& name) const;
  bool Has(const std::string& name) const { return _values.contains(name); }
  /// The fallback counts when there is no entry, or one of another type.
  int Int(const std::string& name, int fallback = 0) const { return Read(name, fallback); }
  float Float(const std::string& name, float fallback = 0) const { return Read(name, fallback); }
  std::string Text(const std::string& name, const std::string& fallback = {}) const {
    return Read(name, fallback);
  }

  void Set(const std::string& name, Value value);
  void Delete(const std::string& name) { _hasChanged |= _values.erase(name) > 0; }
  void DeleteAll() { _values.clear(), _hasChanged = true; }
  /// Writes the file now, if something has changed. Call it often: a player may end the program at any
  /// moment.
  void Save();

 private:
  void Sync();
  template <class T>
  T Read(const std::string& name, const T& fallback) const {
    auto found = _values.find(name);
    auto* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
  }

  std::map<std::string, Value> _values;
  std::string _file;
  bool _hasChanged = false;  // since it was written
  // The file is numbered each time it is written. Until the number on the disk is the same, a power failure
  // may take it, and the file before it stays.
  std::atomic<int> _written = 0, _onDisk = 0;
  struct Syncing;
  std::shared_ptr<Syncing> _syncing;  // its end waits
};

}  // namespace Engine
