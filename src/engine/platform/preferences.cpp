#include "engine/platform/preferences.h"

#include <fmt/format.h>

#include <charconv>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/platform/files.h"

// The file has a line for each entry, "1f3a5b7c int soft_gems 40": a checksum of the rest, the type, the name
// and the value. The last line is "end". The file before it is kept: should this one be cut short or missing,
// what it lacks comes from there.

namespace Engine {

namespace {

constexpr std::string_view lastLine = "end\n";
const char* const types[] = {"int", "float", "text"};

using Values = std::map<std::string, Preferences::Value>;

std::uint32_t Checksum(std::string_view text) {
  std::uint32_t sum = 2166136261u;
  for (char c : text) sum = (sum ^ static_cast<std::uint8_t>(c)) * 16777619u;
  return sum;
}

/// Neither a blank nor the end of a line may stand in a name or a text.
std::string Escape(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    if (c == '%' || c == ' ' || c == '\n' || c == '\r') {
      escaped += fmt::format("%{:02x}", c);
    } else {
      escaped += c;
    }
  }
  return escaped;
}
std::string Unescape(std::string_view text) {
  std::string plain;
  for (; !text.empty(); text.remove_prefix(1)) {
    int c = text[0];
    if (c == '%' && text.size() > 2) {
      std::from_chars(text.data() + 1, text.data() + 3, c, 16);
      text.remove_prefix(2);
    }
    plain += static_cast<char>(c);
  }
  return plain;
}

std::string ToLine(const std::string& name, const Preferences::Value& value) {
  auto text = value.index() == 0   ? fmt::format("{}", std::get<int>(value))
              : value.index() == 1 ? fmt::format("{}", std::get<float>(value))
                                   : Escape(std::get<std::string>(value));
  auto line = fmt::format("{} {} {}", types[value.index()], Escape(name), text);
  return fmt::format("{:08x} {}\n", Checksum(line), line);
}

std::string_view TakeWord(std::string_view& line) {
  auto word = line.substr(0, line.find(' '));
  line.remove_prefix(std::min(word.size() + 1, line.size()));
  return word;
}

template <class T>
T ToNumber(std::string_view text) {
  T number{};
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

/// False when the line is damaged.
bool ReadLine(std::string_view line, Values& values) {
  auto checksum = TakeWord(line);
  if (checksum != fmt::format("{:08x}", Checksum(line))) return false;
  auto type = TakeWord(line);
  auto name = Unescape(TakeWord(line));
  if (type == types[0]) values[name] = ToNumber<int>(line);
  if (type == types[1]) values[name] = ToNumber<float>(line);
  if (type == types[2]) values[name] = Unescape(line);
  return true;
}

/// False when the file is missing or cut short.
bool ReadValues(const std::string& file, Values& values) {
  auto content = ReadFile(file);
  if (!content) return false;
  std::string_view rest = *content;
  bool isWhole = rest.ends_with(lastLine);
  if (isWhole) rest.remove_suffix(lastLine.size());
  while (!rest.empty()) {
    auto line = rest.substr(0, rest.find('\n'));
    rest.remove_prefix(std::min(line.size() + 1, rest.size()));
    if (!ReadLine(line, values)) LogError("{}: this entry is damaged and lost: {}", file, line.substr(0, 80));
  }
  return isWhole;
}

std::string Previous(const std::string& file) {
  return file + ".old";
}

}  // namespace

Preferences& Preferences::Get() {
  static Preferences preferences;
  return preferences;
}

void Preferences::Open(std::string file) {
  _file = std::move(file);
  _values.clear();
  _hasChanged = true;
  if (ReadValues(_file, _values)) return;
  Values previous;
  ReadValues(Previous(_file), previous);
  if (previous.empty()) return;
  LogError("{} is missing or cut short, what it lacks comes from the one before it", _file);
  _values.merge(previous);
}

std::optional<Preferences::Value> Preferences::Find(const std::string& name) const {
  auto found = _values.find(name);
  if (found == _values.end()) return {};
  return found->second;
}

void Preferences::Set(const std::string& name, Value value) {
  auto [entry, isNew] = _values.try_emplace(name);
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  _hasChanged = true;
}

void Preferences::Save() {
  if (_file.empty() || !_hasChanged) return;
  std::string content;
  for (auto& [name, value] : _values) content += ToLine(name, value);
  std::error_code error;
  std::filesystem::remove(Previous(_file), error);
  std::filesystem::create_hard_link(_file, Previous(_file), error);
  _hasChanged = !WriteFile(_file, content + std::string(lastLine));
}

}  // namespace Engine
