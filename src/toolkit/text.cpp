#include "toolkit/text.h"

#include <algorithm>
#include <array>
#include <bit>
#include <charconv>
#include <cmath>

#include "engine/core/log.h"

namespace Vadirivu {

std::optional<int> ParseInt(std::string_view text) {
  auto isBlank = [](char letter) { return letter == ' ' || letter == '\t'; };
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  if (text.starts_with('+')) text.remove_prefix(1);
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

std::vector<std::string> ToStringList(std::string_view source, char separator) {
  std::vector<std::string> parts;
  while (true) {
    auto end = source.find(separator);
    parts.emplace_back(source.substr(0, end));
    if (end == std::string_view::npos) return parts;
    source.remove_prefix(end + 1);
  }
}

std::vector<int> ToIntList(std::string_view source, char separator) {
  std::vector<int> numbers;
  for (auto& part : ToStringList(source, separator)) {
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
    auto end = at;
    auto skip = [&](auto isOne) {
      while (end < name.size() && isOne(name[end])) ++end;
    };
    skip(isUpper);
    auto capitals = end - at;
    char next = end < name.size() ? name[end] : ' ';
    bool isLast = !isLower(next) && !isDigit(next) && next != '_';
    if (capitals >= 2 && (isLast || (capitals >= 3 && isLower(next)))) {
      if (!isLast) --end;
    } else {
      auto letters = end = at + std::min<std::size_t>(capitals, 1);
      skip(isLower);
      if (end > letters || capitals == 0) skip(isDigit);
    }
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
std::string RemoveDigits(std::string text) {
  std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
  return text;
}

namespace {

struct Clock {
  explicit Clock(TimeSpan time) {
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
    if (isShown) text += fmt::format(fmt::runtime(shown.doubleDigits ? "{:02}:" : "{}:"), number);
  };
  add(shown.hours, clock.hours);
  add(shown.minutes, clock.minutes);
  if (shown.seconds) text += fmt::format("{:02}", clock.seconds);
  return text;
}

std::int16_t FloatHelper::Encode(float value) {
  return static_cast<std::int16_t>(std::clamp(value * 256, -32768.f, 32767.f));
}

namespace {

/// Both digests work on blocks of 64 bytes behind which the length in bits is written.
std::string Padded(std::string_view input, bool isBigEndian) {
  std::string bytes(input);
  bytes += '\x80';
  while (bytes.size() % 64 != 56) bytes += '\0';
  std::uint64_t bits = input.size() * 8;
  for (int i = 0; i < 8; ++i) bytes += static_cast<char>(bits >> 8 * (isBigEndian ? 7 - i : i));
  return bytes;
}

std::uint32_t WordAt(const std::string& bytes, std::size_t at, bool isBigEndian) {
  std::uint32_t word = 0;
  for (std::size_t i = 0; i < 4; ++i)
    word |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[at + i]))
            << 8 * (isBigEndian ? 3 - i : i);
  return word;
}

/// The first bits behind the point of the square and cube roots of primes, of which both constants tables are
/// made.
std::uint32_t FractionOf(double value) {
  return static_cast<std::uint32_t>((value - std::floor(value)) * 4294967296.0);
}

template <std::size_t Count>
std::array<int, Count> Primes() {
  std::array<int, Count> primes{};
  std::size_t count = 0;
  for (int number = 2; count < Count; ++number)
    if (std::none_of(primes.begin(), primes.begin() + count, [=](int prime) { return number % prime == 0; }))
      primes[count++] = number;
  return primes;
}

}  // namespace

std::string ToMD5Hash(std::string_view input) {
  static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
  auto bytes = Padded(input, false);
  std::array<std::uint32_t, 4> sum = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  for (std::size_t block = 0; block < bytes.size(); block += 64) {
    auto [a, b, c, d] = sum;
    for (std::uint32_t i = 0; i < 64; ++i) {
      auto round = i / 16;
      auto mixed = round == 0   ? (b & c) | (~b & d)
                   : round == 1 ? (d & b) | (~d & c)
                   : round == 2 ? b ^ c ^ d
                                : c ^ (b | ~d);
      auto word = (round == 0 ? i : round == 1 ? 5 * i + 1 : round == 2 ? 3 * i + 5 : 7 * i) % 16;
      auto constant = static_cast<std::uint32_t>(std::abs(std::sin(i + 1.0)) * 4294967296.0);
      auto turned =
          std::rotl(a + mixed + constant + WordAt(bytes, block + 4 * word, false), turns[round][i % 4]);
      a = d, d = c, c = b, b += turned;
    }
    sum = {sum[0] + a, sum[1] + b, sum[2] + c, sum[3] + d};
  }
  std::string text;
  for (auto word : sum)
    for (int i = 0; i < 4; ++i) text += fmt::format("{:02X}", word >> 8 * i & 0xff);
  return text;
}

std::string ToSHA256Hash(std::string_view input) {
  static const auto primes = Primes<64>();
  auto bytes = Padded(input, true);
  std::array<std::uint32_t, 8> sum;
  for (std::size_t i = 0; i < 8; ++i) sum[i] = FractionOf(std::sqrt(primes[i]));
  for (std::size_t block = 0; block < bytes.size(); block += 64) {
    std::array<std::uint32_t, 64> words;
    for (std::size_t i = 0; i < 64; ++i) {
      if (i < 16) {
        words[i] = WordAt(bytes, block + 4 * i, true);
        continue;
      }
      auto late = words[i - 2], early = words[i - 15];
      words[i] = words[i - 16] + (std::rotr(early, 7) ^ std::rotr(early, 18) ^ early >> 3) + words[i - 7] +
                 (std::rotr(late, 17) ^ std::rotr(late, 19) ^ late >> 10);
    }
    auto [a, b, c, d, e, f, g, h] = sum;
    for (std::size_t i = 0; i < 64; ++i) {
      auto first = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) + ((e & f) ^ (~e & g)) +
                   FractionOf(std::cbrt(primes[i])) + words[i];
      auto second = (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
      h = g, g = f, f = e, e = d + first, d = c, c = b, b = a, a = first + second;
    }
    sum = {sum[0] + a, sum[1] + b, sum[2] + c, sum[3] + d, sum[4] + e, sum[5] + f, sum[6] + g, sum[7] + h};
  }
  std::string text;
  for (auto word : sum) text += fmt::format("{:08X}", word);
  return text;
}

}  // namespace Vadirivu
