#pragma once

#include "framework/module.h"

// What lies behind a visit. The ground of the level stays there, unless a picture takes its place.

namespace Vadirivu::RubberChallenge::Backdrop {

class IProcessor : public IModuleProcessor<> {
 public:
  virtual void Show(bool /*isChoosing*/) {}
  virtual void Hide() {}
};

}  // namespace Vadirivu::RubberChallenge::Backdrop
