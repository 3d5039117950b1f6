#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/vector.h"

namespace Engine {

/// A closed line in a plane, without its first point at the end.
using Outline = std::vector<Vector2>;

/// The `d` of an SVG path, or a whole SVG file with some: all their closed lines, with y up.
std::vector<Outline> ReadOutlines(std::string_view svg);

/// Above 0 when it runs counterclockwise, with y up.
float Area(const Outline& outline);

/// Triangles between the points of all outlines, numbered through. The first one goes round the others, which
/// are holes and run the other way.
std::vector<std::uint16_t> Triangulate(const std::vector<Outline>& outlines);

}  // namespace Engine
