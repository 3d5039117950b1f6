#include "engine/core/fields.h"

#include <algorithm>
#include <charconv>

namespace Engine {

std::string_view TakeName(std::string_view& names) {
  auto name = names.substr(0, names.find(','));
  names.remove_prefix(std::min(names.find_first_not_of(", ", name.size()), names.size()));
  return name;
}

std::vector<EnumValues::Value> EnumValues::All() const {
  std::vector<Value> all;
  int number = 0;
  for (auto left = text; !left.empty(); ++number) {
    auto name = TakeName(left);
    if (auto given = name.find(" = "); given != name.npos) {
      std::from_chars(name.data() + given + 3, name.data() + name.size(), number);
      name = name.substr(0, given);
    }
    all.push_back({name, number});
  }
  return all;
}

std::string EnumValues::Names() const {
  std::string names;
  for (auto& value : All()) names.append(names.empty() ? "" : ", ").append(value.name);
  return names;
}

void FieldVisitor::Fields(std::string_view names, std::initializer_list<AnyField> fields) {
  for (auto& field : fields) Field(TakeName(names), field);
}

}  // namespace Engine
