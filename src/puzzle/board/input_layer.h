#pragma once

namespace Vadirivu::VodavaVozazu {

/// Each finger belongs to one input on each of these.
enum class InputLayer { None = -1, Pin, CameraZoom, CameraScroll, Rubber, HittableTarget, ZipItem, PinSwipe };

}  // namespace Vadirivu::VodavaVozazu
