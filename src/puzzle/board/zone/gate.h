#pragma once

#include "puzzle/board/zone/zone.h"

NAMED_ENUM(MathOperation, Plus, Minus)

namespace Vadirivu::VodavaVozazu::Gate {

namespace View {
class IProcessor : public Zone::View::IProcessor {
 public:
  virtual void SetNumber(int) {}
};
}  // namespace View

/// Turns each band that flies through it into several, or takes some away.
class IProcessor : public Zone::IPlace<View::IProcessor> {
 public:
  virtual ::MathOperation MathOperation() const { return ::MathOperation::Plus; }
  virtual void SetMathOperation(::MathOperation) {}
  virtual int ChangerNumber() const { return 0; }
  virtual void SetChangerNumber(int) {}
};

/// How many bands come out when this many fly in. Below 1 they are lost, and the stack loses as many.
int GetRubbersTranslateValue(const IProcessor& gate, int count);

}  // namespace Vadirivu::VodavaVozazu::Gate
