/*
 * Tells the local time in ticks and turns it into a saved number that counts in UTC, and back. The
 * offset between the two comes from OffsetAt: that of the system's time zone at the given moment,
 * or a fixed one between SetClock and ResetClock. A set clock moves on with the unscaled time of
 * the frame loop.
 */
#include "engine/platform/local_time.h"

#include <chrono>
#include <ctime>

#include "engine/core/frame_loop.h"

namespace Engine {

namespace {

constexpr std::int64_t Ticks1970 = 621355968000000000, LastTicks = 3155378975999999999;
// The two highest bits of a saved time say what its ticks count.
constexpr std::uint64_t IsUtc = 1ull << 62, IsLocalMoment = 1ull << 63;

// `since` is the frame loop's unscaled time at which `start` was shown.
struct SetTime {
  LocalTime start;
  double since, hours;
};
std::optional<SetTime>& Set() {
  static std::optional<SetTime> set;
  return set;
}

std::int64_t OffsetAt(std::int64_t utcTicks) {
  if (Set()) return static_cast<std::int64_t>(Set()->hours * 3600 * LocalTime::TicksPerSecond);
  std::time_t seconds = (utcTicks - Ticks1970) / LocalTime::TicksPerSecond;
  std::tm local{};
  localtime_r(&seconds, &local);
  return local.tm_gmtoff * LocalTime::TicksPerSecond;
}

}  // namespace

LocalTime LocalTime::Now() {
  if (Set()) return Set()->start.Later(FrameLoop::Get().UnscaledNow() - Set()->since);
  using namespace std::chrono;
  auto utc = Ticks1970 + duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100;
  return {utc + OffsetAt(utc)};
}

LocalTime LocalTime::Of(int year, int month, int day, int hour, int minute, int second) {
  using namespace std::chrono;
  // A day past the end of its month runs on into the next: 31 April becomes 1 May.
  sys_days date = std::chrono::year(year) / month / day;
  auto seconds = date.time_since_epoch().count() * 86400ll + hour * 3600 + minute * 60 + second;
  return {Ticks1970 + seconds * TicksPerSecond};
}

std::int64_t LocalTime::ToSaved() const {
  // The offset depends on the moment, which is what we look for: a second try settles it but for the hour
  // that is there twice.
  auto utc = ticks - OffsetAt(ticks);
  // Say +2 hours change to +1 at 01:00 UTC. For 01:30 on the wall the first try finds +1 and gives
  // 00:30 UTC, where +2 still holds, so this one gives 23:30 of the day before.
  utc = ticks - OffsetAt(utc);
  // A negative count would spill into the two highest bits, so it becomes 0, which FromSaved
  // returns without an offset.
  return static_cast<std::int64_t>(static_cast<std::uint64_t>(std::max<std::int64_t>(utc, 0)) |
                                   IsLocalMoment);
}

std::optional<LocalTime> LocalTime::FromSaved(std::int64_t saved) {
  auto bits = static_cast<std::uint64_t>(saved);
  auto ticks = static_cast<std::int64_t>(bits & (IsUtc - 1));
  if (ticks > LastTicks) return {};
  // With neither bit set, the ticks are already local and stay as they are.
  bool isMoment = bits & (IsUtc | IsLocalMoment);
  return LocalTime{isMoment && ticks > 0 ? ticks + OffsetAt(ticks) : ticks};
}

void SetClock(LocalTime now, double hoursEastOfGreenwich) {
  Set() = {now, FrameLoop::Get().UnscaledNow(), hoursEastOfGreenwich};
}
void ResetClock() {
  Set().reset();
}

}  // namespace Engine
