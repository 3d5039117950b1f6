#pragma once

#include <compare>
#include <cstdint>
#include <functional>

#include "engine/core/fields.h"

namespace Vadirivu {

/// What the player's clock shows, in ticks of 100 ns since the year 1:
///
///   DateTime end = DateTime::Now() + 12 * DateTime::Hour;   // FIELDS(end): saved records keep it
///   if (DateTime::Now() >= end) ...
///
/// In a record it is kept as the moment that it was, so it still fits after a journey or when summer time
/// ends. 0 is no time.
struct DateTime {
  static constexpr std::int64_t Second = 10'000'000, Minute = 60 * Second, Hour = 60 * Minute,
                                Day = 24 * Hour;

  std::int64_t ticks = 0;

  static DateTime Now();
  /// What it shows in Greenwich: for what lasts so many hours, wherever the player travels.
  static DateTime UtcNow();
  /// Seconds since 1970 in Greenwich. A test sets its own clock.
  static inline std::function<double()> Clock;

  std::int64_t ToBinary() const;
  /// Invalid numbers give no time.
  static DateTime FromBinary(std::int64_t binary);

  /// Its midnight.
  DateTime Date() const { return {ticks - ticks % Day}; }
  /// A saved midnight isn't one any more after a journey: this is the day that it began.
  DateTime BegunDay() const { return (*this + Day / 2).Date(); }
  int Seconds() const { return static_cast<int>(ticks % Minute / Second); }

  auto operator<=>(const DateTime&) const = default;
  DateTime operator+(std::int64_t more) const { return {ticks + more}; }
  std::int64_t operator-(const DateTime& other) const { return ticks - other.ticks; }
};

inline void Visit(Engine::FieldVisitor& visitor, DateTime& time) {
  auto binary = time.ToBinary(), before = binary;
  visitor.Integer(binary, 8, true);
  if (binary != before) time = DateTime::FromBinary(binary);
}

}  // namespace Vadirivu
