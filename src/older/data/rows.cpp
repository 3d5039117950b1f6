/*
 * Keeps the progress of rows as flags in the preferences, each under a prefix and the row's name.
 * The level number has one key for all rows, so Start sets it to 0 unless the row is already
 * started; after Stop a row thus begins anew.
 */
#include "older/data/rows.h"

#include "older/data/options.h"

namespace Vadirivu::Older {

using Engine::Preferences;
constexpr const char *levelKey = "CHALLENGE_CURRENT_LEVEL", *anyKey = "FIRST_CHALLENGE_UNLOCKED";

Row::Row(const RowEntry& entry) : _entry(&entry) {}

bool Row::Is(const char* flag) const {
  return Preferences::Get().Int(flag + _entry->name) != 0;
}
void Row::Set(const char* flag, bool value) {
  Keep(flag + _entry->name, value ? 1 : 0);
}

bool Row::TryUnlock(int level) {
  if (IsUnlocked()) return false;
  Set(unlocked, level >= _entry->unlock);
  return IsUnlocked();
}

bool Row::Start() {
  if (!IsUnlocked() || _entry->levels.empty()) {
    Complete();
    return false;
  }
  if (!IsStarted()) {
    Keep(levelKey, 0);
    Set(started, true);
  }
  return true;
}
void Row::Stop() {
  if (IsStarted()) Set(started, false);
}
bool Row::GoOn() {
  if (LevelIndex() + 1 >= Count()) return false;
  Keep(levelKey, LevelIndex() + 1);
  return true;
}
void Row::Complete() {
  // A locked row that Start sends here stays unmarked.
  if (!IsUnlocked() || !IsStarted()) return;
  Set(started, false);
  Set(complete, true);
  Set(confirmed, false);
}
int Row::LevelIndex() const {
  // A saved 7 in a row of five levels gives 4, and an empty row gives 0.
  return std::clamp(Preferences::Get().Int(levelKey), 0, std::max(0, Count() - 1));
}

// Each Row points to its entry in levels, which must outlive the rows and keep its entries in
// place.
Rows::Rows(const LevelList& levels) {
  for (auto& entry : levels.challenges) all.emplace_back(entry);
  all.emplace_back(levels.parts);
}

Row* Rows::Current() {
  auto found = std::ranges::find_if(all, [](auto& row) { return row.IsStarted() && row.Count() > 0; });
  return found == all.end() ? nullptr : &*found;
}
int Rows::NumberOf(const Row* row) const {
  // Pointer arithmetic, so row has to point into all.
  return row ? static_cast<int>(row - all.data()) + 1 : 0;
}
Row* Rows::TryUnlock(int level) {
  // Stops before the last row, which no level opens.
  for (std::size_t i = 0; i + 1 < all.size(); ++i)
    if (all[i].TryUnlock(level)) {
      Keep(anyKey, 1);
      return &all[i];
    }
  return nullptr;
}
bool Rows::IsAnyUnlocked() const {
  return Preferences::Get().Int(anyKey) != 0;
}

}  // namespace Vadirivu::Older
