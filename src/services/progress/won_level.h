#pragma once

#include <string>

namespace Vadirivu {

/// The level that was won, until the next one is unlocked. The program can end at any moment of its rewards:
/// then the won board comes back, and what was given once isn't given again.
///
///   if (!WonLevel::Take("TripleChest")) co_return;
///   Purse::Add(Currency::Gems, 100);  // the save keeps both
class WonLevel {
 public:
  /// True once. The next save keeps it, so book the reward before that.
  static bool Take(const std::string& reward);
  static bool IsTaken(const std::string& reward);

  /// There may still be rewards to come.
  static bool IsPending() { return IsTaken("Gems"); }

  /// Books its gems, once. They are held back from the number that is shown, until a screen lets them fly
  /// there: it takes "Win".
  static void Pay(int gems, const std::string& source, bool isShownLater);
  /// From now on the counter shows them, or whoever asked holds them back himself.
  static void TakeUnseen();

  /// The next level begins. Somebody else saves.
  static void End();
};

}  // namespace Vadirivu
