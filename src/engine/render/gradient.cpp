/*
 * Mixes colour and alpha at a time, each from its own list of keys.
 */
#include "engine/render/gradient.h"

#include <algorithm>

namespace Engine {

/// Between the two keys around a time, which are sorted by it.
template <class Keys, class Time, class Value, class Between>
static auto Mixed(const Keys& keys, float at, Time time, Value value, Between mix) {
  // The first key after `at`, so the divisor below is above 0. Keys at 0.2 and 0.6 mix by 0.25 at
  // 0.3. The list must not be empty.
  auto next = std::ranges::upper_bound(keys, at, {}, time);
  if (next == keys.begin()) return (*next).*value;
  auto last = next - 1;
  if (next == keys.end()) return (*last).*value;
  return mix((*last).*value, (*next).*value, (at - (*last).*time) / ((*next).*time - (*last).*time));
}

Gradient::Gradient(const Color& from, const Color& to)
    : colors{{0, from}, {1, to}}, alphas{{0, from.a}, {1, to.a}} {}

Color Gradient::At(float t) const {
  auto mix = [](float a, float b, float t) { return a + (b - a) * t; };
  auto color = colors.empty() ? Color() : Mixed(colors, t, &Key::time, &Key::color, Mix);
  // Alpha keys replace the alpha that came with the colour.
  if (!alphas.empty()) color.a = Mixed(alphas, t, &Vector2::x, &Vector2::y, mix);
  return color;
}

}  // namespace Engine
