#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

/// A picture in memory: red, green, blue, alpha, in rows from the top down. Colours are multiplied by their
/// alpha. Otherwise filtering would draw the black of empty pixels into soft edges.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;
};

/// Gradients need percentages or user units and six-digit colours. Empty when the text is wrong. It keeps its proportions; a
/// last row or column beyond that size, which it would fill only in part, is cut off.
Pixels DrawSvg(const std::string& svg, int width, int height);
Pixels ReadPng(const std::string& bytes);
/// Throws when it can't write there.
void WritePng(const Pixels& pixels, const std::string& file);

/// The directions in which a relief faces whose height is the alpha of the picture. It goes on beyond its
/// edges.
Pixels ToNormals(const Pixels& heights, float strength);

/// Half as large.
Pixels Halved(const Pixels& pixels);

}  // namespace Engine
