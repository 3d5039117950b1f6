#pragma once

#include "framework/module.h"
#include "services/progress/level_flags.h"

namespace Vadirivu {

/// The player's variant number of an A/B key: what he first received, else what the SDK says now, else -1.
int GetABVariant(const std::string& abKey);

/// One of several features or settings, by the player's variant. All of them are started, not only the chosen
/// one.
///
///   "lock": {
///     "abKey": "lock_version", "modules": { "1": "Lock/V1", "2": "Lock/V2" }, "fallbackModule": "Lock/V0"
///   }
template <class T>
class ABSplitter {
 public:
  std::string abKey;
  ListedDictionary<int, T> modules;
  T fallbackModule;

  /// Asks for the variant anew.
  T& Get() {
    auto* module = modules.Find(GetABVariant(abKey));
    return module ? *module : fallbackModule;
  }
  /// Keeps to its first answer.
  T& GetCached() {
    if (!_cached) _cached = &Get();
    return *_cached;
  }
  template <class Call>
  void ForEach(Call call) {
    for (auto& [variant, module] : modules) call(module);
    call(fallbackModule);
  }
  /// Of features held by `Ref`.
  template <class... InData>
  void Init(const InData&... data) {
    ForEach([&](T& module) { module->Init(data...); });
  }

  FIELDS(abKey, modules, fallbackModule)

 private:
  T* _cached = nullptr;
};

/// Whether the player has a certain variant.
struct ABValidator {
  std::string abKey;
  int value = 0;
  int GetValue() const { return GetABVariant(abKey); }
  bool Validate() const { return GetValue() == value; }
  FIELDS(abKey, value)
};

namespace Splitters {

/// One of several features by what a level has. The first whose flags the level has all, counts: list the
/// more specific ones first, and `None` takes every level.
template <class T>
class LevelFlagsSplitter {
 public:
  ListedDictionary<Sprackle::LevelFlags, T> elements;
  T fallbackModule;

  T& Get(Sprackle::LevelFlags level) {
    for (auto& [flags, element] : elements)
      if (Has(level, flags)) return element;
    return fallbackModule;
  }
  template <class Call>
  void ForEach(Call call) {
    for (auto& [flags, element] : elements) call(element);
    call(fallbackModule);
  }
  template <class... InData>
  void Init(const InData&... data) {
    ForEach([&](T& element) { element->Init(data...); });
  }

  FIELDS(elements, fallbackModule)
};

}  // namespace Splitters

}  // namespace Vadirivu
