/*
 * Collects the debug menu's rows from wherever they are declared and makes them readable and
 * settable as texts. Rows objects put fill functions into one static dictionary; RowsOf runs those
 * of a section on an empty Page, whose methods wrap typed getters and setters into text ones. The
 * script command `debug` goes through the same rows and calls the setter of the one that is named.
 */
#include "services/debug/rows.h"

#include <charconv>
#include <stdexcept>

#include "engine/script/script.h"
#include "framework/module.h"
#include "toolkit/text.h"

namespace Vadirivu::Debug {

namespace {

using Fill = std::function<void(Page& page)>;

// Made at the first call, since static Rows objects in other source files may register before this
// file's own statics exist.
ListedDictionary<std::string, std::vector<Fill>>& All() {
  static ListedDictionary<std::string, std::vector<Fill>> all;
  return all;
}

[[noreturn]] void Refuse(const std::string& value, const char* kind) {
  throw std::invalid_argument(fmt::format("\"{}\" is no {}", value, kind));
}

// from_chars takes no leading plus, so it is cut off; it does take "inf" and "nan", which isfinite
// refuses. The whole text must be a number: "12a" stops before the end and is refused.
double ToNumber(const std::string& text) {
  double number = 0;
  auto digits = Trim(text);
  if (digits.starts_with('+')) digits.remove_prefix(1);
  auto end = digits.data() + digits.size();
  auto [last, error] = std::from_chars(digits.data(), end, number);
  if (error != std::errc{} || last != end || !std::isfinite(number)) Refuse(text, "number");
  // 1e9 still fits into a 32-bit int, so setters that take an int can convert the value.
  if (std::abs(number) > 1e9) Refuse(text, "number that the game can count to");
  return number;
}

}  // namespace

// A gap makes the next letter a capital, an apostrophe doesn't: "Player's gems" becomes
// "PlayersGems". The first letter stays as it is.
std::string Row::Word() const {
  std::string word;
  bool begins = false;
  for (char letter : name) {
    bool isLetter = std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
    if (isLetter) word += static_cast<char>(begins ? std::toupper(letter) : letter);
    if (letter != '\'') begins = !isLetter;
  }
  return word;
}

void Page::Button(std::string name, std::function<void()> press) {
  rows.push_back({std::move(name), RowKind::Button, [] { return std::string(); },
                  [press = std::move(press)](auto&) { press(); }});
}

void Page::Switch(std::string name, std::function<bool()> get, std::function<void(bool)> set) {
  auto turn = [set = std::move(set)](const std::string& value) {
    if (value != "on" && value != "off") Refuse(value, "state of a switch");
    set(value == "on");
  };
  rows.push_back({std::move(name), RowKind::Switch, [get = std::move(get)] { return get() ? "on" : "off"; },
                  std::move(turn)});
}
// Keeps a reference, so the bool must outlive the row, as a static one does.
void Page::Switch(std::string name, bool& value) {
  Switch(std::move(name), [&value] { return value; }, [&value](bool isOn) { value = isOn; });
}

void Page::Number(std::string name, std::function<double()> get, std::function<void(double)> set) {
  rows.push_back({std::move(name), RowKind::Number,
                  [get = std::move(get)] { return fmt::format("{:.9g}", get()); },
                  [set = std::move(set)](auto& value) { set(ToNumber(value)); }});
}

void Page::Text(std::string name, std::function<std::string()> get,
                std::function<void(const std::string&)> set) {
  rows.push_back({std::move(name), RowKind::Text, std::move(get), std::move(set)});
}

void Page::Choice(std::string name, std::vector<std::string> choices, std::function<int()> get,
                  std::function<void(int)> set) {
  auto choose = [choices, set = std::move(set)](const std::string& value) {
    auto found = std::ranges::find(choices, value);
    if (found == choices.end()) Refuse(value, "choice");
    set(static_cast<int>(found - choices.begin()));
  };
  auto tell = [choices, get = std::move(get)] {
    // -1 turns into a huge unsigned number, fails the range check and gives an empty text.
    auto index = static_cast<std::size_t>(get());
    return index < choices.size() ? choices[index] : std::string();
  };
  // The choices are moved only here, after both functions have taken their copies.
  rows.push_back({std::move(name), RowKind::Choice, std::move(tell), std::move(choose), std::move(choices)});
}

void Page::Fact(std::string name, std::function<std::string()> get) {
  rows.push_back(
      {std::move(name), RowKind::Fact, std::move(get), [](auto& value) { Refuse(value, "button"); }});
}

Rows::Rows(std::string section, std::function<void(Page& page)> fill) {
  All().Add(section, {});
  All().Find(section)->push_back(std::move(fill));
}

std::vector<std::string> Sections() {
  std::vector<std::string> names;
  for (auto& [name, rows] : All()) names.push_back(name);
  return names;
}

std::vector<Row> RowsOf(const std::string& section) {
  Page page;
  if (auto* parts = All().Find(section))
    for (auto& fill : *parts) fill(page);
  // A plain return wouldn't move a member; the rows would be copied.
  return std::move(page.rows);
}

static Task<> Set(Engine::Script::Words words) {
  std::string known;
  for (auto& section : Sections())
    for (auto& row : RowsOf(section)) {
      if (row.kind == RowKind::Fact) continue;
      if (row.Word() == words[0]) {
        // Without a value the setter gets an empty text, which a button ignores and a number or
        // switch refuses. The first row of that name wins.
        row.set(words.size() > 1 ? words[1] : "");
        co_return;
      }
      known += " " + row.Word();
    }
  throw Engine::Script::Failure("there is no such row. There are:" + known);
}
static const Engine::Script::Command set("debug", "ROW [VALUE]: sets a row of the debug menu", Set);

}  // namespace Vadirivu::Debug
