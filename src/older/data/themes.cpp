/*
 * Maps levels to themes through ranges that repeat after the last one. `Init` has to run before
 * the lookups, and once only, as each run moves the ends up by one.
 */
#include "older/data/themes.h"

namespace Vadirivu::Older {

void Themes::Init() {
  int previousEnd = 0;
  std::vector<ThemeRange> closed;
  for (auto range : ranges) {
    // Ranges written as 0 to 4 and 7 to 9 become 1 to 5 and 6 to 10.
    ++range.endLevel;
    if (range.endLevel <= previousEnd) continue;
    range.startLevel = previousEnd + 1;
    previousEnd = range.endLevel;
    closed.push_back(range);
  }
  ranges = std::move(closed);
}

/// The very first level counts as level 1 here, also when the ranges begin anew.
const ThemeRange* Themes::Find(int level) const {
  // `Wrapped` reads the last range, so an empty list has to stop here.
  if (ranges.empty()) return nullptr;
  int wrapped = std::max(1, Wrapped(level));
  for (auto& range : ranges)
    if (range.startLevel <= wrapped && wrapped <= range.endLevel) return &range;
  return nullptr;
}

const Theme& Themes::Get(int level) const {
  auto* range = level == 0 ? nullptr : Find(level);
  return At(range ? range->theme : standard);
}
const Theme& Themes::Next(int level) const {
  auto* range = Find(level);
  // Behind the last range this wraps to the first.
  return range ? Get(range->endLevel + 1) : At(standard);
}
int Themes::IndexInTheme(int level) const {
  auto* range = Find(level);
  return range ? Wrapped(level) - range->startLevel : level;
}
int Themes::CountInTheme(int level) const {
  auto* range = Find(level);
  return range ? range->Count() : 0;
}

}  // namespace Vadirivu::Older
