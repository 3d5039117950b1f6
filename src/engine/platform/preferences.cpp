#include "engine/platform/preferences.h"

#include <fmt/format.h>

#include <charconv>
#include <filesystem>
#include <future>

#include "engine/core/log.h"
#include "engine/platform/files.h"

// The file has a line for each entry, "1f3a5b7c int soft_gems 40": a checksum of the rest, the type, the name
// and the value, in the order of the names. The last line is "end". The file before it is kept: damaged or
// missing entries are taken from there.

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

/// Nothing when the line is damaged.
std::optional<Values::value_type> ReadLine(std::string_view line) {
  auto checksum = TakeWord(line);
  if (checksum != fmt::format("{:08x}", Checksum(line))) return {};
  auto type = TakeWord(line);
  auto name = Unescape(TakeWord(line));
  if (type == types[0]) return {{name, ToNumber<int>(line)}};
  if (type == types[1]) return {{name, ToNumber<float>(line)}};
  if (type == types[2]) return {{name, Unescape(line)}};
  return {};
}

/// A damaged place. The damaged entries had names between those of their neighbours, so only such names are
/// taken from the older file: entries deleted since must not come back.
struct Gap {
  std::string after, before;  // nothing: up to the end
};

std::vector<Gap> ReadValues(std::string_view content, Values& values) {
  std::vector<Gap> gaps;
  bool isWhole = content.ends_with(lastLine), isDamaged = false;
  if (isWhole) content.remove_suffix(lastLine.size());
  std::string last;
  while (!content.empty()) {
    auto line = content.substr(0, content.find('\n'));
    content.remove_prefix(std::min(line.size() + 1, content.size()));
    auto entry = ReadLine(line);
    if (entry && std::exchange(isDamaged, false)) gaps.push_back({last, entry->first});
    if (entry) {
      last = entry->first;
      values.insert(*std::move(entry));
    } else {
      isDamaged = true;
    }
  }
  if (isDamaged || !isWhole) gaps.push_back({last, ""});
  return gaps;
}

std::string Previous(const std::string& file) {
  return file + ".old";
}

}  // namespace

struct Preferences::Syncing {
  std::future<void> done;
  bool IsDone() const { return done.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
};

Preferences& Preferences::Get() {
  static Preferences preferences;
  return preferences;
}

void Preferences::Open(std::string file) {
  _syncing.reset();  // waits
  _file = std::move(file);
  _values.clear();
  _hasChanged = true;
  auto content = ReadFile(_file), previous = ReadFile(Previous(_file));
  auto gaps = ReadValues(content.value_or(""), _values);
  _onDisk = gaps.empty() && SyncFile(_file) ? _written.load() : -1;
  if (!content && !previous) return;  // the first start
  Values older;
  ReadValues(previous.value_or(""), older);
  std::string names;
  for (auto& gap : gaps)
    for (auto entry = older.upper_bound(gap.after); entry != older.end(); ++entry) {
      if (!gap.before.empty() && entry->first >= gap.before) break;
      names += (names.empty() ? "" : ", ") + entry->first;
      _values.insert(*entry);
    }
  if (!gaps.empty())
    LogError("{} is {}. From the file before it comes: {}", _file, content ? "damaged" : "missing",
             names.empty() ? "nothing" : names);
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
  if (_onDisk == _written) {
    std::error_code error;
    std::filesystem::remove(Previous(_file), error);
    std::filesystem::create_hard_link(_file, Previous(_file), error);
    if (error) std::filesystem::copy_file(_file, Previous(_file), error);  // not every disk knows links
  }
  if (!WriteFileSoon(_file, content + std::string(lastLine))) return;
  _hasChanged = false;
  ++_written;
  if (!_syncing || _syncing->IsDone())
    _syncing = std::make_shared<Syncing>(std::async(std::launch::async, [this] { Sync(); }));
}

/// Beside the game: the disk may take longer than a frame.
void Preferences::Sync() {
  for (int written; _onDisk != (written = _written);) {
    if (!SyncFile(_file)) return;
    _onDisk = written;
  }
}

}  // namespace Engine
