#pragma once

#include <functional>
#include <string>
#include <vector>

// What developers and testers see and change while the game runs. A feature adds rows beside its own code,
// and they stand in the debug menu, on the page of their section:
//
//   static const Debug::Rows rows("Skins", {
//     Debug::Button("Open all", [] { OpenAll(); }),
//     Debug::Number("Price", [] { return Shop().price; }, [](int price) { Shop().price = price; }),
//     Debug::Switch("Glow", glows),  // a static bool
//   });
//
// Rows are there before the game and outlive it, so they look up what they change whenever they are asked.
// Scripts set them by their names in one word: `debug OpenAll`, `debug Price 50`, `debug Glow on`.

namespace Vadirivu::Debug {

enum class RowKind { Button, Switch, Number, Text, Choice, Fact };

/// All values are texts here; what can't be read as the row's kind is refused by `std::invalid_argument`.
struct Row {
  std::string name;
  RowKind kind{};
  std::function<std::string()> get;  // "on" or "off", "40", one of the choices
  std::function<void(const std::string& value)> set;
  std::vector<std::string> choices = {};

  /// "OpenAll" for "Open all": what scripts call it.
  std::string Word() const;
};

Row Button(std::string name, std::function<void()> press);
Row Switch(std::string name, std::function<bool()> get, std::function<void(bool)> set);
Row Switch(std::string name, bool& value);
Row Number(std::string name, std::function<double()> get, std::function<void(double)> set);
Row Text(std::string name, std::function<std::string()> get, std::function<void(const std::string&)> set);
/// Counted from 0; -1 is none of them.
Row Choice(std::string name, std::vector<std::string> choices, std::function<int()> get,
           std::function<void(int)> set);
/// Only to be read.
Row Fact(std::string name, std::function<std::string()> get);

/// Adds rows to a section, which begins with the first of them.
struct Rows {
  Rows(std::string section, std::vector<Row> rows);
  /// Those that are known only while the game runs. They are made anew whenever their page is opened.
  Rows(std::string section, std::function<std::vector<Row>()> make);
};

/// In the order in which they came.
std::vector<std::string> Sections();
std::vector<Row> RowsOf(const std::string& section);

}  // namespace Vadirivu::Debug
