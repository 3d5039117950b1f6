#pragma once

#include "framework/animator.h"

namespace Vadirivu::Shared {

namespace Animator {
/// A small effect in a scene. It never counts as playing.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play() {}
  virtual void Stop() {}
};
}  // namespace Animator

}  // namespace Vadirivu::Shared
