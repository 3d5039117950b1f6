#pragma once

namespace Vadirivu::VodavaVozazu {

/// On each of these layers a finger belongs to one input.
enum class InputLayer { None = -1, Pin, CameraZoom, CameraScroll, Rubber, HittableTarget, ZipItem, PinSwipe };

}  // namespace Vadirivu::VodavaVozazu
