#pragma once

#include "engine/core/fields.h"

namespace Engine {

/// Saved records: the fields in their order, little-endian, without names or padding. Lists have their length
/// as 32 bits before them, enumerations have 32 bits.
std::string ToBytes(AnyField record);

/// Fields beyond the end of the bytes read as zero. False when they are damaged: a list would be longer than
/// all that is left of them.
bool FromBytes(std::string_view bytes, AnyField record);

}  // namespace Engine
