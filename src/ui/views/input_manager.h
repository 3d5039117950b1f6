#pragma once

#include "framework/camera.h"
#include "framework/input.h"

namespace Vadirivu::Shared::InputManager {

/// Turns the touches of each frame into calls of the inputs that a mode has registered. Touches on the UI are
/// none.
struct InData {
  Ref<IInputDistributor> Distributor;
  Ref<IMainCamera> Camera;
};

class IProcessor : public IInputManagerProcessor<InData> {};

}  // namespace Vadirivu::Shared::InputManager

namespace Vadirivu {

/// While one lives, no board takes touches: a screen has come over it. The last one that goes gives them back.
///
///   InputBlock block;
///   co_await shop->AsyncRun();
class InputBlock {
 public:
  InputBlock() { ++_count; }
  InputBlock(const InputBlock&) = delete;
  ~InputBlock() { --_count; }
  static bool IsAny() { return _count > 0; }

 private:
  static inline int _count = 0;
};

}  // namespace Vadirivu
