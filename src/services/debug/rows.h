#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/fields.h"

// What developers and testers see and change while the game runs. A feature adds rows beside its own code,
// and they stand in the debug menu, on the page of their section:
//
//   static const Debug::Rows rows("Skins", [](Debug::Page& page) {
//     page.Button("Open all", [] { OpenAll(); });
//     page.Number("Price", [] { return Shop().price; }, [](int price) { Shop().price = price; });
//     page.Switch("Glow", glows);  // a static bool
//   });
//
// The page is made anew whenever it is opened, so it may list what is there at that moment. Scripts set rows
// by their names in one word: `debug OpenAll`, `debug Price 50`, `debug Glow on`.

namespace Vadirivu::Debug {

NAMED_ENUM(RowKind, Button, Switch, Number, Text, Choice, Fact)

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

struct Page {
  std::vector<Row> rows;

  void Button(std::string name, std::function<void()> press);
  void Switch(std::string name, std::function<bool()> get, std::function<void(bool)> set);
  void Switch(std::string name, bool& value);
  void Number(std::string name, std::function<double()> get, std::function<void(double)> set);
  void Text(std::string name, std::function<std::string()> get, std::function<void(const std::string&)> set);
  /// Counted from 0; -1 is none of them.
  void Choice(std::string name, std::vector<std::string> choices, std::function<int()> get,
              std::function<void(int)> set);
  /// Only to be read.
  void Fact(std::string name, std::function<std::string()> get);
};

/// Adds rows to a section, which begins with the first of them.
struct Rows {
  Rows(std::string section, std::function<void(Page& page)> fill);
};

/// In the order in which they came.
std::vector<std::string> Sections();
std::vector<Row> RowsOf(const std::string& section);

}  // namespace Vadirivu::Debug
