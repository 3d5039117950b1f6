/*
 * Encodes bytes as Base64 text and back, so that binary records fit a store of numbers and text.
 */
#include "services/saving/saver.h"

#include "engine/core/log.h"

namespace Vadirivu::ToolKit {

namespace {

constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (; !bytes.empty(); bytes.remove_prefix(std::min<std::size_t>(3, bytes.size()))) {
    unsigned bits = 0;
    for (std::size_t i = 0; i < 3; ++i)
      bits = bits << 8 | (i < bytes.size() ? static_cast<std::uint8_t>(bytes[i]) : 0u);
    // A group of n bytes gives n + 1 digits, then padding: the single byte 77 gives digits 19 and
    // 16, so "TQ==".
    for (std::size_t i = 0; i < 4; ++i) text += i <= bytes.size() ? digits[bits >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  text.remove_suffix(padding);
  std::string bytes;
  unsigned bits = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    auto digit = digits.find(text[i]);
    if (digit == digits.npos) return {};
    bits = bits << 6 | static_cast<unsigned>(digit);
    // The first digit of four completes no byte; the others leave 4, 2 and 0 surplus bits to shift
    // off. For "TQ==", 19 * 64 + 16 is 1232, and shifted by 4 that is 77 again.
    if (i % 4 != 0) bytes += static_cast<char>(bits >> (6 - 2 * (i % 4)));
  }
  return bytes;
}

void ISaver::ReportDamage(const std::string& name) {
  Engine::LogError("the saved entry \"{}\" is damaged, its default counts", name);
}

}  // namespace Vadirivu::ToolKit
