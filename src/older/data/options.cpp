/*
 * Saves single preferences at once and settles the player's test group. A saved group wins;
 * otherwise the publisher's number is taken if it is in range, and saved. Failing both, A holds
 * unsaved, so the next Init asks again.
 */
#include "older/data/options.h"

#include "services/publisher/omb_kit.h"

namespace Vadirivu::Older {

void Keep(const std::string& key, Engine::Preferences::Value value) {
  Engine::Preferences::Get().Set(key, std::move(value));
  Engine::Preferences::Get().Save();
}

constexpr int groups = 5;
constexpr const char* groupKey = "TestsConfigType";
static TestType group = TestType::A;

void TestsConfig::Init() {
  group = TestType::A;
  if (int saved = Engine::Preferences::Get().Int(groupKey, -1); saved >= 0 && saved < groups) {
    group = static_cast<TestType>(saved);
    return;
  }
  auto version = OmbKit::Get().configNumber("version");
  if (version && *version >= 0 && *version < groups) SetConfig(static_cast<TestType>(*version));
}
TestType TestsConfig::Get() {
  return group;
}
void TestsConfig::SetConfig(TestType type) {
  group = type;
  Keep(groupKey, static_cast<int>(type));
}
void TestsConfig::ResetConfig() {
  // -1 is outside the groups, so Init passes over it.
  Keep(groupKey, -1);
  Init();
}

}  // namespace Vadirivu::Older
