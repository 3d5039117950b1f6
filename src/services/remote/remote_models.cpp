/*
 * Answers which levels fall on a schedule of periods by scanning the list in order for the first
 * match. Display and spawn lookups share one stepping rule, while reward counts look at the range
 * alone.
 */
#include "services/remote/remote_models.h"

#include <algorithm>

namespace Vadirivu::RemoteConfigExtensions {

namespace {

template <class Period>
bool Covers(const Period& period, int level) {
  // Steps count from FromLevel: from 7 with interval 7, levels 7, 14 and 21 are covered. An
  // interval below 1 acts as 1, or the remainder would divide by zero, and the 64-bit subtraction
  // can't overflow.
  return period.FromLevel <= level && level <= period.ToLevel &&
         (std::int64_t{level} - period.FromLevel) % std::max(period.Interval, 1) == 0;
}

template <class Period>
const Period* Find(const std::vector<Period>& periods, int level) {
  auto found = std::ranges::find_if(periods, [&](auto& period) { return Covers(period, level); });
  return level < 0 || found == periods.end() ? nullptr : &*found;
}

}  // namespace

bool CanDisplay(const std::vector<DisplayPeriod>& periods, int level) {
  return Find(periods, level) != nullptr;
}
bool CanDisplay(const DisplayPeriod& period, int level) {
  return Covers(period, level);
}

bool TryGetIndex(const std::vector<DisplayPeriod>& periods, int level, int& index) {
  index = -1;
  if (!CanDisplay(periods, level)) return false;
  // Starting from -1, each covered level adds one: with 7, 14 and 21 covered, level 21 gets 2. A
  // level that several periods cover counts once.
  for (int covered = std::max(GetLowBorder(periods), 0); covered <= level; ++covered)
    index += CanDisplay(periods, covered);
  return true;
}

int GetLowBorder(const std::vector<DisplayPeriod>& periods) {
  int border = INT_MAX;
  for (auto& period : periods) border = std::min(border, period.FromLevel);
  return border;
}
int GetLowBorder(const std::vector<DisplayPeriod>& periods, int level) {
  auto found = std::ranges::find_if(periods, [&](auto& period) { return Covers(period, level); });
  return found == periods.end() ? 0 : found->FromLevel;
}

int GetPrevLevel(const std::vector<DisplayPeriod>& periods, int level) {
  // The search ends at 0 whether or not 0 is covered: with 7 and 14 covered, 14 gives 7 and 7
  // gives 0.
  while (--level > 0 && !CanDisplay(periods, level)) {
  }
  return std::max(level, 0);
}

bool CanSpawn(const std::vector<SpawnPeriod>& periods, int level) {
  return Find(periods, level) != nullptr;
}
float GetChance(const std::vector<SpawnPeriod>& periods, int level) {
  auto* found = Find(periods, level);
  return found ? found->Chance : 0;
}

int GetCount(const std::vector<RubbersRewardPerLevelPeriod>& periods, int level) {
  for (auto& period : periods)
    if (period.FromLevel <= level && level <= period.ToLevel) return period.Count;
  return 0;
}

}  // namespace Vadirivu::RemoteConfigExtensions
