#pragma once

#include <cstdint>
#include <random>
#include <utility>
#include <vector>

#include "engine/core/vector.h"

namespace Engine {

/// One source for the whole game, so that a seeded run always plays the same.
class Random {
 public:
  static Random& Get();

  void Seed(std::uint32_t seed) { _engine.seed(seed); }

  /// Both ends included.
  float Float(float from = 0, float to = 1);
  /// The upper end excluded; equal ends give that value.
  int Int(int from, int to);
  Vector2 InsideUnitCircle();
  Vector3 InsideUnitSphere();
  Vector3 OnUnitSphere();

  template <class T>
  void Shuffle(std::vector<T>& items) {
    for (std::size_t i = items.size(); i > 1; --i)
      std::swap(items[i - 1], items[static_cast<std::size_t>(Int(0, static_cast<int>(i)))]);
  }
  /// Never from an empty list.
  template <class List>
  auto& Pick(List& items) {
    return items[static_cast<std::size_t>(Int(0, static_cast<int>(items.size())))];
  }

 private:
  std::mt19937 _engine{std::random_device{}()};
};

}  // namespace Engine
