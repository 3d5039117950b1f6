#pragma once

#include "framework/camera.h"
#include "framework/input.h"

namespace Vadirivu::Shared::InputManager {

/// Turns the touches of each frame into calls of the inputs that a mode has registered. Touches on the UI
/// don't count.
struct InData {
  Ref<IInputDistributor> Distributor;
  Ref<IMainCamera> Camera;
};

class IProcessor : public IInputManagerProcessor<InData> {};

}  // namespace Vadirivu::Shared::InputManager

namespace Vadirivu {

/// As long as one exists, boards take no touches, for example below a screen. When the last one is destroyed,
/// they do again.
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
