#pragma once

namespace Vadirivu::Older {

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
