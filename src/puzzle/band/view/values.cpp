/*
 * Applies one float operation to the value handed down the modifier chain and ignores the initial
 * value.
 */
#include "puzzle/band/view/values.h"

#include <cmath>

namespace Vadirivu {

float UniversalFloatModifier::Modify(const float& m, const float&) const {
  float v = Data.Value;
  switch (Data.Operation) {
    case FloatOperation::Addition:
      return v + m;
    case FloatOperation::Subtraction:
      return m - v;
    case FloatOperation::Multiply:
      return v * m;
    case FloatOperation::Division:
      return v == 0 ? m : m / v;
    case FloatOperation::Reminder:
      // fmod keeps the sign of m: -5 with a divisor of 3 gives -2.
      return v > 0 ? std::fmod(m, v) : m;
    case FloatOperation::Negate:
      return -m;
  }
  return m;
}

}  // namespace Vadirivu
