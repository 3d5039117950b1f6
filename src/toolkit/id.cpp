/*
 * Turns names into numbers by hashing and keeps each pair in one table, so that a number can be
 * shown as its name again.
 */
#include "toolkit/id.h"

#include <cassert>
#include <unordered_map>

namespace Vadirivu {

static std::unordered_map<int, std::string>& Names() {
  static std::unordered_map<int, std::string> names;
  return names;
}

ID::ID(std::string_view name) {
  if (name.empty()) return;
  std::uint32_t hash = 2166136261;
  for (unsigned char letter : name) hash = (hash ^ letter) * 16777619;
  // Without the top bit the number is never negative, so no name can give -1, which stands for
  // none.
  value = static_cast<int>(hash & 0x7fffffff);
  [[maybe_unused]] auto& known = Names().emplace(value, name).first->second;
  assert(known == name && "two names have the same number: rename one");
}

std::string ID::NameOf(int value) {
  if (value == -1) return "";
  auto name = Names().find(value);
  return name == Names().end() ? std::to_string(value) : name->second;
}

void Visit(Engine::FieldVisitor& visitor, ID& id) {
  auto name = id.Name(), given = name;
  visitor.NamedNumber(id.value, given);
  if (given != name) id = ID(given);
}

}  // namespace Vadirivu
