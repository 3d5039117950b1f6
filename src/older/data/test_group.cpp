/*
 * Settles the player's test group, keeps it in memory and in the preferences, and lets a saved
 * group win over the one the publisher names.
 */
#include "older/data/test_group.h"

#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::Older {

constexpr int groups = 5;
constexpr const char* key = "TestsConfigType";
static TestType group = TestType::A;

void TestsConfig::Init() {
  group = TestType::A;
  // -1 means that nothing is saved, as after `ResetConfig`.
  if (int saved = Engine::Preferences::Get().Int(key, -1); saved >= 0 && saved < groups) {
    group = static_cast<TestType>(saved);
    return;
  }
  auto version = OmbKit::Get().configNumber("version");
  // Saved at once, so the next start no longer asks.
  if (version && *version >= 0 && *version < groups) SetConfig(static_cast<TestType>(*version));
}
TestType TestsConfig::Get() {
  return group;
}
void TestsConfig::SetConfig(TestType type) {
  group = type;
  Engine::Preferences::Get().Set(key, static_cast<int>(type));
  Engine::Preferences::Get().Save();
}
void TestsConfig::ResetConfig() {
  Engine::Preferences::Get().Set(key, -1);
  Engine::Preferences::Get().Save();
  Init();
}

}  // namespace Vadirivu::Older
