/*
 * Cuts the texts made by the field and enumeration macros into names and pairs them with fields or
 * numbers. Names are views into those texts, which therefore have to outlive them.
 */
#include "engine/core/fields.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace Engine {

std::string_view TakeName(std::string_view& names) {
  auto name = names.substr(0, names.find(','));
  // At the last name nothing is found, and the limit then empties the view, which ends the
  // callers' loops.
  names.remove_prefix(std::min(names.find_first_not_of(", ", name.size()), names.size()));
  return name;
}

/// Takes the first value off "None = -1, OnPin, Locked". `next` is its number, if it has none of its own.
static EnumValues::Value TakeValue(std::string_view& values, int& next) {
  // "None = -1, OnPin, Locked" gives -1, 0 and 1: a given number also sets where counting goes on.
  auto name = TakeName(values);
  if (auto given = name.find(" = "); given != name.npos) {
    auto [end, error] = std::from_chars(name.data() + given + 3, name.data() + name.size(), next);
    if (error != std::errc() || end != name.data() + name.size())
      throw std::logic_error("only a plain number can stand in \"" + std::string(name) + '"');
    name = name.substr(0, given);
  }
  return {name, next++};
}

std::vector<EnumValues::Value> EnumValues::All() const {
  std::vector<Value> all;
  int next = 0;
  for (auto left = text; !left.empty();) all.push_back(TakeValue(left, next));
  return all;
}

std::optional<int> EnumValues::Find(std::string_view name) const {
  int next = 0;
  for (auto left = text; !left.empty();)
    if (auto value = TakeValue(left, next); value.name == name) return value.number;
  return {};
}

std::string EnumValues::Names() const {
  std::string names;
  for (auto& value : All()) names.append(names.empty() ? "" : ", ").append(value.name);
  return names;
}

void FieldVisitor::Fields(std::string_view names, std::initializer_list<AnyField> fields) {
  // Names and fields are matched by their order alone, so both lists must run alike.
  for (auto& field : fields) Field(TakeName(names), field);
}

}  // namespace Engine
