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
