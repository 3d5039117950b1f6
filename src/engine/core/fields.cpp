#include "engine/core/fields.h"

#include <algorithm>

namespace Engine {

std::string_view TakeName(std::string_view& names) {
  auto name = names.substr(0, names.find(','));
  names.remove_prefix(std::min(names.find_first_not_of(", ", name.size()), names.size()));
  return name;
}

void FieldVisitor::Fields(std::string_view names, std::initializer_list<AnyField> fields) {
  for (auto& field : fields) Field(TakeName(names), field);
}

}  // namespace Engine
