#pragma once

#include <compare>
#include <cstdint>
#include <optional>

namespace Engine {

/// What the clock on the player's wall shows: ticks of 100 ns since the beginning of the year 1.
struct LocalTime {
  static constexpr std::int64_t TicksPerSecond = 10'000'000, TicksPerDay = TicksPerSecond * 86400;

  std::int64_t ticks = 0;

  static LocalTime Now();
  static LocalTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  LocalTime Midnight() const { return {ticks - ticks % TicksPerDay}; }  // before it
  LocalTime Later(double seconds) const {
    return {ticks + static_cast<std::int64_t>(seconds * TicksPerSecond)};
  }
  double SecondsSince(LocalTime other) const {
    return static_cast<double>(ticks - other.ticks) / TicksPerSecond;
  }
  auto operator<=>(const LocalTime&) const = default;

  /// For saved records: it stays the same moment when the player travels. Nothing when the bits are no time.
  std::int64_t ToSaved() const;
  static std::optional<LocalTime> FromSaved(std::int64_t saved);
};

/// For tests and scripts: from now on the clock shows this and goes on with the game, unscaled.
void SetClock(LocalTime now, double hoursEastOfGreenwich = 0);
/// That of the device again.
void ResetClock();

}  // namespace Engine
