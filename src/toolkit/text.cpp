/*
 * Converts text to numbers, lists and words, and colours, durations and raw input to text. The
 * parsers build on one another: ToVersion and ToIntList split with ToStringList and read the parts
 * with ParseInt, which trims first. The case converters share ToWords and differ in how they join
 * its words, except ToSpacedDashCase, which splits with a pattern of its own. The duration formats
 * take their numbers from Clock, and both hash functions pass their algorithm to one static ToHex.
 */
#include "toolkit/text.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <charconv>
#include <regex>

#include "engine/core/log.h"

namespace Vadirivu {

// The result is a view into the caller's characters, so it must not outlive them.
std::string_view Trim(std::string_view text) {
  constexpr auto blanks = " \t\n\r";
  // In a text of blanks alone nothing is found and min turns npos into the size, which empties the
  // view. Below, npos + 1 then wraps to 0, so the result is empty too.
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::optional<int> ParseInt(std::string_view text) {
  text = Trim(text);
  // from_chars reads a minus but no plus, so a leading plus is taken off first.
  if (text.starts_with('+')) text.remove_prefix(1);
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The second test refuses "12a", where reading stops early. Empty text and numbers too large for
  // an int come back as an error.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

std::vector<std::string> ToStringList(std::string_view source, char separator) {
  std::vector<std::string> parts;
  while (true) {
    // Empty parts are kept: "a,,b" gives "a", "" and "b", and an empty source gives one empty
    // part. So the list has at least one entry.
    auto end = source.find(separator);
    parts.emplace_back(source.substr(0, end));
    // This must come before the next line: npos + 1 would wrap to 0, remove nothing and loop for
    // ever.
    if (end == std::string_view::npos) return parts;
    source.remove_prefix(end + 1);
  }
}

std::vector<int> ToIntList(std::string_view source, char separator) {
  std::vector<int> numbers;
  for (auto& part : ToStringList(source, separator)) {
    // Parts left out close the gap: "1,x,3" gives 1 and 3, so an index here need not match the one
    // in the source.
    if (auto number = ParseInt(part)) {
      numbers.push_back(*number);
    } else {
      Engine::LogWarning("\"{}\" in \"{}\" is no number", part, source);
    }
  }
  return numbers;
}

Version ToVersion(std::string_view version) {
  auto parts = ToStringList(version, '.');
  // Makes the three reads below valid: "1.12" gains an empty part, which ParseInt refuses and
  // which so becomes 0, while a fourth part is dropped.
  parts.resize(3);
  return {ParseInt(parts[0]).value_or(0), ParseInt(parts[1]).value_or(0), ParseInt(parts[2]).value_or(0)};
}

/// A word is a run of capitals that ends before a word like "Button" or with the name; else small letters
/// with a capital before and digits behind them; else a single capital, or digits.
std::vector<std::string> ToWords(const std::string& name) {
  auto isUpper = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
  auto isLower = [](char letter) { return letter >= 'a' && letter <= 'z'; };
  auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
  std::vector<std::string> words;
  for (std::size_t at = 0; at < name.size();) {
    // In "UIButton2Go" the first run of capitals is "UIB". A small letter follows, so the B is
    // given back and "UI" is the word; the next round takes "Button2", the last one "Go".
    auto end = at;
    auto skip = [&](auto isOne) {
      while (end < name.size() && isOne(name[end])) ++end;
    };
    skip(isUpper);
    auto capitals = end - at;
    // The blank stands for the end of the name, so that capitals at the very end count as a last
    // run.
    char next = end < name.size() ? name[end] : ' ';
    bool isLast = !isLower(next) && !isDigit(next) && next != '_';
    if (capitals >= 2 && (isLast || (capitals >= 3 && isLower(next)))) {
      if (!isLast) --end;
    } else {
      // Goes back to just behind the first capital, if there is one. Thus "ABc" becomes "A" and
      // "Bc", as two capitals before a small letter are no run of their own.
      auto letters = end = at + std::min<std::size_t>(capitals, 1);
      skip(isLower);
      // Digits join small letters or stand alone, but do not join a single capital: "B2" gives "B"
      // and "2".
      if (end > letters || capitals == 0) skip(isDigit);
    }
    // Nothing matched, as with an underscore: the character is skipped and lands in no word.
    // Without this step the loop would stay here.
    if (end == at) {
      ++at;
    } else {
      words.push_back(name.substr(at, end - at));
      at = end;
    }
  }
  return words;
}

static std::string Join(const std::vector<std::string>& words, std::string_view between) {
  std::string joined;
  for (auto& word : words) joined += (joined.empty() ? "" : std::string(between)) + word;
  return joined;
}
static std::vector<std::string> ToTitledWords(const std::string& name) {
  auto words = ToWords(name);
  // ToWords gives no empty words, so there is a first letter to change.
  for (auto& word : words) word[0] = static_cast<char>(std::toupper(word[0]));
  return words;
}

std::string ToSnakeCase(const std::string& name) {
  auto text = Join(ToWords(name), "_");
  std::ranges::transform(text, text.begin(),
                         [](char letter) { return static_cast<char>(std::tolower(letter)); });
  return text;
}
std::string ToPascalCase(const std::string& name) {
  return Join(ToTitledWords(name), "");
}
std::string ToSpacedCase(const std::string& name) {
  return Join(ToTitledWords(name), " ");
}
std::string ToSpacedDashCase(const std::string& name) {
  // Built once, at the first call, as compiling a regex is costly. Each alternative matches at
  // least one character, which the access to one[0] below needs.
  static const std::regex word(
      R"([A-Z]{2,}(?=[A-Z,-][a-z,-]+[0-9,-]*|\b)|[A-Z,-]?[a-z,-]+[0-9,-]*|[A-Z,-]|[0-9,-]+)");
  std::vector<std::string> words(std::sregex_token_iterator(name.begin(), name.end(), word), {});
  for (auto& one : words) one[0] = static_cast<char>(std::toupper(one[0]));
  return Join(words, " ");
}
std::string ToHex(const Engine::Color& color) {
  std::string text;
  // Expects parts from 0 to 1, which give two digits each. The cast drops the fraction: 0.5
  // becomes 127 and is written as 7F.
  for (float part : {color.r, color.g, color.b, color.a})
    text += fmt::format("{:02X}", static_cast<int>(part * 255));
  return text;
}
std::string RemoveDigits(std::string text) {
  std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
  return text;
}

namespace {

struct Clock {
  explicit Clock(TimeSpan time) {
    // Fractions of a second are dropped first, then the rest is split: 7507 seconds are 2 hours, 5
    // minutes and 7 seconds. Hours start again at 24, so 25 hours read as 1.
    auto all = static_cast<std::int64_t>(time.count());
    seconds = static_cast<int>(all % 60);
    minutes = static_cast<int>(all / 60 % 60);
    hours = static_cast<int>(all / 3600 % 24);
  }
  int hours, minutes, seconds;
};

}  // namespace

std::string ToHoursMinutesFormat(TimeSpan time) {
  Clock clock(time);
  return (clock.hours > 0 ? fmt::format("{}h ", clock.hours) : "") +
         (clock.minutes > 0 ? fmt::format("{}m", clock.minutes) : "");
}

std::string ToHoursMinutesSecondsFormat(TimeSpan time) {
  Clock clock(time);
  std::string text;
  auto add = [&](int number, char unit) {
    // Parts that are 0 are left out, also in the middle: 7205 seconds give "2h 5s", and a time
    // under one second gives an empty text.
    if (number > 0) text += fmt::format("{}{}{}", text.empty() ? "" : " ", number, unit);
  };
  add(clock.hours, 'h');
  add(clock.minutes, 'm');
  add(clock.seconds, 's');
  return text;
}

std::string ToStringSmart(TimeSpan time, ClockParts shown) {
  Clock clock(time);
  std::string text;
  auto add = [&](bool isShown, int number) {
    // fmt checks constant patterns while compiling; this one is chosen during the run and so needs
    // runtime().
    if (isShown) text += fmt::format(fmt::runtime(shown.doubleDigits ? "{:02}:" : "{}:"), number);
  };
  add(shown.hours, clock.hours);
  add(shown.minutes, clock.minutes);
  if (shown.seconds) text += fmt::format("{:02}", clock.seconds);
  return text;
}

std::int16_t FloatHelper::Encode(float value) {
  // Clamped before the cast, because converting a float that does not fit is undefined. 1.5
  // becomes 384, and 128 becomes 32767, one step below it.
  return static_cast<std::int16_t>(std::clamp(value * 256, -32768.f, 32767.f));
}

static std::string ToHex(std::string_view input, const EVP_MD* kind) {
  // Has room for the longest digest; length then tells how many bytes were filled, such as 16 for
  // MD5, which make 32 digits.
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  EVP_Digest(input.data(), input.size(), digest, &length, kind, nullptr);
  return fmt::format("{:02X}", fmt::join(digest, digest + length, ""));
}
std::string ToMD5Hash(std::string_view input) {
  return ToHex(input, EVP_md5());
}
std::string ToSHA256Hash(std::string_view input) {
  return ToHex(input, EVP_sha256());
}

}  // namespace Vadirivu
