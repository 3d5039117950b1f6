#pragma once

#include "engine/core/fields.h"

namespace Vadirivu {

/// An id that people write as a name, in data as in code: `"PlayLevel"` and `ID("PlayLevel")` are the same
/// number. -1, or no name, is none.
struct ID {
  int value = -1;

  ID() = default;
  explicit ID(std::string_view name);
  operator int() const { return value; }
  std::string Name() const { return NameOf(value); }

  /// For messages. A number that no name has given is written as it is.
  static std::string NameOf(int value);
};

/// Data has the name, saved records the number.
void Visit(Engine::FieldVisitor& visitor, ID& id);

}  // namespace Vadirivu
