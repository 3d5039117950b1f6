/*
 * Rethrows the current exception to learn its type, so it must be called while one is being
 * caught.
 */
#include "engine/core/failure.h"

#include <exception>

namespace Engine {

std::string CaughtFailure() {
  try {
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "something that says nothing of itself";
  }
}

}  // namespace Engine
