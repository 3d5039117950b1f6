/*
 * Checks that haptics reach a game pad, using a virtual one from SDL whose Rumble callback writes
 * each strength into felt.
 */
#include "services/sound/haptics.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace Vadirivu {

TEST(Haptics, AreFeltOnAGamePadWhileSwitchedOn) {
  // SDL otherwise ignores joysticks while no window of the program has the focus, and a test has
  // no window.
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
  ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_JOYSTICK), 0) << SDL_GetError();
  std::vector<int> felt;
  SDL_VirtualJoystickDesc pad{};
  pad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
  pad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
  pad.userdata = &felt;
  pad.Rumble = [](void* felt, Uint16 low, Uint16) {
    // A strength of 0 ends a rumble and does not count as one.
    if (low > 0) static_cast<std::vector<int>*>(felt)->push_back(low);
    return 0;
  };
  int place = SDL_JoystickAttachVirtualEx(&pad);
  ASSERT_GE(place, 0) << SDL_GetError();

  Haptics::UseDevices();
  Haptics::Play(HapticType::LightImpact);
  Haptics::Play(HapticType::LightImpact);  // in the same moment: it would only buzz
  Haptics::Play(HapticType::HeavyImpact);
  Haptics::isOn = false;
  Haptics::Play(HapticType::HeavyImpact);
  Haptics::isOn = true;
  // Two of the four calls remain: the repeated light one and the one made while switched off are
  // missing.
  ASSERT_EQ(felt.size(), 2);
  EXPECT_LT(felt[0], felt[1]);
  SDL_JoystickDetachVirtual(place);
  Haptics::Play(HapticType::Success);  // nobody is there any more
  EXPECT_EQ(felt.size(), 2);
}

}  // namespace Vadirivu
