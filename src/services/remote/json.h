#pragma once

#include <string>

#include "engine/core/fields.h"

// JSON that comes from outside, for anything with `FIELDS`. What the game itself is made of is read by
// `engine/assets/data.h`, which is strict and reports every mistake.

namespace Engine {
struct Data;
}

namespace Vadirivu {

/// Names match in any letter case, unknown names are skipped, and fields that the JSON leaves out keep their
/// values. False when the text is damaged or of another shape; then the value may be half read.
bool FromJson(const std::string& text, Engine::AnyField value);

/// Indented by two blanks.
std::string ToJson(Engine::AnyField value);
/// In one line.
std::string ToJson(const Engine::Data& data);

}  // namespace Vadirivu
