// Patterns that are easier to describe than to draw.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/texture.h"

namespace Engine {

/// 0 to 1 across an edge; `away` is above 0 outside.
static float Cover(float away, float softness) {
  // `softness` is the full width of the edge: the result is 1 at half of it inside, 0.5 on the
  // line and 0 at half of it outside. The lower limit avoids dividing by 0.
  float half = std::max(softness, 1e-4f) / 2, t = std::clamp(0.5f - away / (2 * half), 0.f, 1.f);
  return t * t * (3 - 2 * t);
}

/// How much of the first colour shows there. x and y run from 0 to 1.
static float PatternAt(const Texture::Source& source, float x, float y) {
  auto count = static_cast<float>(source.count);
  // 0 in the middle, 1 where the circle touches the sides, about 1.41 in the corners.
  float soft = source.softness, fromMiddle = 2 * std::hypot(x - 0.5f, y - 0.5f);
  auto triangle = [](float t) { return std::abs(t - std::floor(t) - 0.5f); };  // 0.5 at whole numbers
  switch (source.pattern) {
    case TexturePattern::Glow:
      return std::pow(std::clamp(1 - fromMiddle, 0.f, 1.f), 1 + 2 * (1 - soft));
    case TexturePattern::Disc:
      // The edge softens inwards: its outer end stays at 0.965 whatever `soft` is.
      return Cover(fromMiddle - 0.95f + soft / 2, soft + 0.03f);
    case TexturePattern::Ring:
      return Cover(std::abs(fromMiddle - 0.78f) - 0.15f, soft + 0.03f);
    case TexturePattern::Star: {  // drawn in between its points
      float angle = std::atan2(x - 0.5f, 0.5f - y);
      // The sine is 0 at the points, where the rim is 0.95. Halfway between them, with 5 points,
      // it is 0.95 / 3.8 = 0.25.
      float rim = 0.95f / (1 + 14 / count * std::abs(std::sin(angle * count / 2)));
      return Cover(fromMiddle - rim, soft + 0.08f);
    }
    case TexturePattern::Stripes:
      // Distances here are in stripes, so the least softness grows with their count to stay
      // equally wide in the picture.
      return Cover(triangle((x - y) * count) - 0.25f, soft + 0.02f * count);
    case TexturePattern::Checker: {
      float a = triangle(x * count / 2) - 0.25f, b = triangle(y * count / 2) - 0.25f;
      // The product is above 0 where both have the same sign, which gives alternate squares; 16
      // brings it to the range from -1 to 1.
      return Cover(-a * b * 16, soft + 0.1f);
    }
    case TexturePattern::Dots: {
      // Odd rows shift by half a cell.
      float row = std::floor(y * count), shift = std::fmod(row, 2.f) / 2;
      float u = x * count + shift, v = y * count;
      return Cover(std::hypot(u - std::floor(u) - 0.5f, v - row - 0.5f) - 0.28f, soft + 0.02f * count);
    }
    case TexturePattern::Gradient:
      return 1 - y;
    case TexturePattern::None:
      break;
  }
  return 1;
}

Pixels DrawPattern(const Texture::Source& source) {
  int size = source.size > 0 ? source.size : 64;
  Pixels pixels{size, size, {}};
  pixels.rgba.reserve(static_cast<std::size_t>(4 * size * size));
  auto color = source.colors.empty() ? Color() : source.colors[0];
  // Without a second colour the first one fades out, keeping its hue along the edges.
  auto ground = source.colors.size() > 1 ? source.colors[1] : color.WithAlpha(0);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      auto middle = [size](int i) { return (static_cast<float>(i) + 0.5f) / static_cast<float>(size); };
      auto mixed = Mix(ground, color, PatternAt(source, middle(x), middle(y)));
      // Multiplied by alpha only after mixing: white at alpha 0.5 is stored as 128 four times.
      for (float part : {mixed.r * mixed.a, mixed.g * mixed.a, mixed.b * mixed.a, mixed.a})
        pixels.rgba.push_back(static_cast<std::uint8_t>(std::clamp(part, 0.f, 1.f) * 255 + 0.5f));
    }
  return pixels;
}

}  // namespace Engine
