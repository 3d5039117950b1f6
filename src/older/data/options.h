#pragma once

#include "engine/platform/preferences.h"

// What is the same for a player each time he plays.

namespace Vadirivu::Older {

/// On the disk at once.
void Keep(const std::string& key, Engine::Preferences::Value value);

/// Options that no player ever sees: the developers' panel switches them on.
class Option {
 public:
  constexpr explicit Option(const char* key) : _key(key) {}
  bool Get() const { return Engine::Preferences::Get().Int(_key) != 0; }
  void Set(bool isOn) const { Keep(_key, isOn ? 1 : 0); }

 private:
  const char* _key;
};

namespace Options {
inline constexpr Option Crowd("CROWD_CHALLENGE");
inline constexpr Option NoChallenge("SKIP_RUBBER_CHALLENGE");
inline constexpr Option Cracks("RUBBER_FISSURES");
inline constexpr Option FreeGrips("FREE_GRIPS");
}  // namespace Options

/// Players of different groups get different offers. The first group that the publisher names stays.
enum class TestType { A, B, C, D, E };

struct TestsConfig {
  static void Init();
  static TestType Get();
  static bool Is(TestType type) { return Get() == type; }
  static void SetConfig(TestType type);
  /// Asks the publisher anew.
  static void ResetConfig();
};

}  // namespace Vadirivu::Older
