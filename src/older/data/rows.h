#pragma once

#include "older/data/levels.h"

namespace Vadirivu::Older {

/// The player's progress in one row of majong levels. Each change is saved at once.
class Row {
 public:
  explicit Row(const RowEntry& entry);

  const RowEntry& Entry() const { return *_entry; }
  bool IsStarted() const { return Is(started); }
  bool IsComplete() const { return Is(complete); }
  bool IsUnlocked() const { return Is(unlocked); }
  /// The player has seen the introduction.
  bool IsConfirmed() const { return Is(confirmed); }
  void Confirm() { Set(confirmed, true); }

  /// False when it was open before.
  bool TryUnlock(int level);
  void Unlock() { Set(unlocked, true); }
  /// Goes on where it was left. False when there is nothing to play.
  bool Start();
  void Stop();
  /// False after the last one.
  bool GoOn();
  void Complete();

  /// All rows share the number of the level, so it may come from a longer one.
  int LevelIndex() const;
  const LevelEntry& Level() const { return _entry->levels[static_cast<std::size_t>(LevelIndex())]; }
  int Count() const { return static_cast<int>(_entry->levels.size()); }

 private:
  static constexpr const char *started = "CHALLENGE_IS_STARTED_", *complete = "CHALLENGE_IS_COMPLETE_",
                              *unlocked = "CHALLENGE_IS_LOCKED_", *confirmed = "CHALLENGE_IS_CONFIRM_START_";
  bool Is(const char* flag) const;
  void Set(const char* flag, bool value);

  const RowEntry* _entry;
};

/// All rows, of which one at most is played.
class Rows {
 public:
  explicit Rows(const LevelList& levels);
  std::vector<Row> all;  // the last is for developers

  Row* Current();
  /// From 1 on, 0 when it isn't listed.
  int NumberOf(const Row* row) const;
  /// The one that opens with this level; only one at a time.
  Row* TryUnlock(int level);
  bool IsAnyUnlocked() const;
};

}  // namespace Vadirivu::Older
