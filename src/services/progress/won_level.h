#pragma once

#include <string>

namespace Vadirivu {

/// The level in which the program has ended. A won one isn't played again, even if an update has put another one there; one that wasn't
/// won begins anew if another build may have changed it.
struct LeftLevel {
  bool isWon = false, isOutdated = false;
};

/// The level that was won, until the next one is unlocked. The program can end at any moment of its rewards:
/// then the won board comes back, but no reward is given twice.
///
///   if (!WonLevel::Take("TripleChest")) co_return;
///   Purse::Add(Currency::Gems, 100);  // the save keeps both
class WonLevel {
 public:
  /// True only once for each level. The next save keeps that, so book the reward before saving.
  static bool Take(const std::string& reward);
  static bool IsTaken(const std::string& reward);

  /// There may still be rewards to come.
  static bool IsPending() { return IsTaken("Gems"); }
  /// For a loader, when it loads its first level.
  static LeftLevel Left();

  /// Books its gems, once. They are held back from the number that is shown, until a screen lets them fly
  /// there: it takes "Win".
  static void Pay(int gems, const std::string& source, bool isShownLater);
  /// From now on the counter shows them, unless the caller holds them back himself.
  static void TakeUnseen();

  /// Call it when the next level begins. The caller saves.
  static void End();
};

}  // namespace Vadirivu
