#pragma once

#include <vector>

namespace Engine {

/// The live components of a kind, in the order in which they became so. Each adds and removes itself.
template <class T>
std::vector<T*>& LiveOnes() {
  static auto& all = *new std::vector<T*>;  // the last scene may end after `main`
  return all;
}

}  // namespace Engine
