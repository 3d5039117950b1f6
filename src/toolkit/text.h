#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/vector.h"

namespace Vadirivu {

/// Without the blanks and line ends round it.
std::string_view Trim(std::string_view text);
/// A whole number; only blanks may surround it.
std::optional<int> ParseInt(std::string_view text);
/// "1.12.3"; what is missing or no number is 0.
struct Version {
  int major = 0, minor = 0, patch = 0;
};
Version ToVersion(std::string_view version);

std::vector<std::string> ToStringList(std::string_view source, char separator);
/// For texts from afar: a part that is no number is left out, with a warning.
std::vector<int> ToIntList(std::string_view source, char separator);

/// "UIButton2Go" has the words UI, Button2 and Go.
std::vector<std::string> ToWords(const std::string& name);
std::string ToSnakeCase(const std::string& name);       // main_camera_id
std::string ToPascalCase(const std::string& name);      // MainCamera
std::string ToSpacedCase(const std::string& name);      // Main Camera
std::string ToSpacedDashCase(const std::string& name);  // Rubber- Band: commas and dashes belong to words
std::string RemoveDigits(std::string text);
std::string ToHex(const Engine::Color& color);  // RRGGBBAA
inline Engine::Color Reverse(const Engine::Color& color) {
  return {1 - color.r, 1 - color.g, 1 - color.b, color.a};
}

// Whole days are not shown.
using TimeSpan = std::chrono::duration<double>;
std::string ToHoursMinutesFormat(TimeSpan time);         // "2h 5m", and behind full hours a blank
std::string ToHoursMinutesSecondsFormat(TimeSpan time);  // "2h 5m 7s"
struct ClockParts {
  bool seconds = true, minutes = true, hours = true;
  bool doubleDigits = true;
};
std::string ToStringSmart(TimeSpan time, ClockParts shown = {});  // "02:05:07"

// Upper-case hexadecimal digits.
std::string ToMD5Hash(std::string_view input);
std::string ToSHA256Hash(std::string_view input);

/// Two ids of 16 bits in one; -1 when one of them is none.
struct IDHelper {
  static int Combine(int id1, int id2) {
    return id1 == -1 || id2 == -1
               ? -1
               : static_cast<int>(static_cast<std::uint32_t>(id1) + (static_cast<std::uint32_t>(id2) << 16));
  }
  static int GetFirst(int id) { return static_cast<std::int16_t>(id); }
  static int GetSecond(int id) { return id >> 16; }
};

/// A number from -128 to 128 in 16 bits, in steps of 1/256. What lies outside becomes the nearest end.
struct FloatHelper {
  static std::int16_t Encode(float value);
  static float Decode(std::int16_t value) { return static_cast<float>(value) / 256; }
};

}  // namespace Vadirivu
