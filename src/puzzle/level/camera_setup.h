#pragma once

#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

/// Frames the board of the loaded level: a big one can be zoomed and scrolled, a long one fills the width.
void SetupCamera(Sprocklet::Camera::IProcessor& camera, const Engine::Bounds& bounds);

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
