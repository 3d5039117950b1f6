/*
 * Rumbles the connected pads, and turns to the first haptic device when no pad took the order.
 */
#include "engine/platform/vibration.h"

#include <SDL.h>

#include <algorithm>

namespace Engine {

static bool VibratePads(float strength, Uint32 milliseconds) {
  bool isFelt = false;
  auto force = static_cast<Uint16>(strength * 65535);
  for (int i = 0; i < SDL_NumJoysticks(); ++i) {
    // A pad that is already open is found by its instance ID, as opening it again would raise its
    // reference count.
    auto* pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(i));
    if (!pad) pad = SDL_JoystickOpen(i);  // stays open until the program ends
    isFelt |= pad && SDL_JoystickRumble(pad, force, force, milliseconds) == 0;
  }
  return isFelt;
}

static void VibratePhone(float strength, Uint32 milliseconds) {
  // Looked up once, at the first call; a failure is kept too.
  static auto* phone = [] {
    auto* found = SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
    return found && SDL_HapticRumbleInit(found) == 0 ? found : nullptr;
  }();
  if (phone) SDL_HapticRumblePlay(phone, strength, milliseconds);
}

void Vibrate(float strength, float seconds) {
  static bool isReady = SDL_InitSubSystem(SDL_INIT_JOYSTICK | SDL_INIT_HAPTIC) == 0;
  if (!isReady) return;
  // Above 1, the product with 65535 wouldn't fit into `Uint16`.
  strength = std::clamp(strength, 0.f, 1.f);
  auto milliseconds = static_cast<Uint32>(seconds * 1000);
  if (!VibratePads(strength, milliseconds)) VibratePhone(strength, milliseconds);
}

}  // namespace Engine
