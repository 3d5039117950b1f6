#include "toolkit/date_time.h"

#include <chrono>
#include <ctime>

// The saved form: the ticks in 62 bits and above them what kind of time it is. A local time is saved as that
// of Greenwich, and counts down from the top when that lies before the year 1.

namespace Vadirivu {

namespace {

constexpr std::int64_t year1970 = 719162 * DateTime::Day, year10000 = 3155378976000000000;
constexpr std::uint64_t tickBits = (std::uint64_t{1} << 62) - 1, localTime = std::uint64_t{2} << 62;

/// How far the clocks here are ahead of Greenwich, by the rules of that time.
std::int64_t OffsetAt(std::time_t seconds) {
  std::tm local{};
  return localtime_r(&seconds, &local) ? local.tm_gmtoff * DateTime::Second : 0;
}

std::time_t ToSeconds(std::int64_t ticks) {
  return (ticks - year1970) / DateTime::Second;
}

std::int64_t ToLocal(std::int64_t greenwich) {
  return greenwich + OffsetAt(ToSeconds(greenwich));
}

std::int64_t ToGreenwich(std::int64_t local) {
  auto seconds = ToSeconds(local);
  std::tm time{};
  gmtime_r(&seconds, &time);
  time.tm_isdst = -1;
  return local - OffsetAt(std::mktime(&time));
}

}  // namespace

DateTime DateTime::UtcNow() {
  using namespace std::chrono;
  double seconds = Clock ? Clock() : duration<double>(system_clock::now().time_since_epoch()).count();
  return {year1970 + static_cast<std::int64_t>(seconds * Second)};
}
DateTime DateTime::Now() {
  return {ToLocal(UtcNow().ticks)};
}

std::int64_t DateTime::ToBinary() const {
  if (ticks == 0) return 0;
  return static_cast<std::int64_t>((static_cast<std::uint64_t>(ToGreenwich(ticks)) & tickBits) | localTime);
}

DateTime DateTime::FromBinary(std::int64_t binary) {
  auto bits = static_cast<std::uint64_t>(binary);
  auto saved = static_cast<std::int64_t>(bits & tickBits);
  if (saved > year10000) saved -= static_cast<std::int64_t>(tickBits) + 1;
  auto ticks = bits & localTime ? ToLocal(saved) : saved;
  return {ticks > 0 && ticks < year10000 ? ticks : 0};
}

}  // namespace Vadirivu
