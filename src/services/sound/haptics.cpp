/*
 * Decides which knocks get through and hands them to whoever listens. `Play` filters by switch,
 * strength and time and then raises `Played`; the devices vibrate only after `UseDevices` has
 * subscribed to it.
 */
#include "services/sound/haptics.h"

#include <algorithm>

#include "engine/core/frame_loop.h"
#include "engine/platform/vibration.h"

namespace Vadirivu {

namespace {
struct Knock {
  float strength = 0, seconds = 0;
};
Knock KnockOf(HapticType kind) {
  switch (kind) {
    case HapticType::None:
      break;
    case HapticType::Selection:
      return {0.2f, 0.02f};
    case HapticType::LightImpact:
      return {0.35f, 0.03f};
    case HapticType::MediumImpact:
      return {0.6f, 0.04f};
    case HapticType::HeavyImpact:
      return {1, 0.06f};
    case HapticType::Warning:
      return {0.5f, 0.1f};
    case HapticType::Success:
      return {0.7f, 0.12f};
    case HapticType::Failure:
      return {1, 0.2f};
  }
  return {};
}
}  // namespace

void Haptics::Play(HapticType kind) {
  static float strongest = 0;
  static double end = 0;
  if (!isOn || kind == HapticType::None) return;
  auto knock = KnockOf(kind);
  double now = Engine::FrameLoop::Get().UnscaledNow();
  // After a light impact (0.35) the window lasts 0.08 s, since its own 0.03 s is shorter. Within
  // it a selection (0.2) or another light impact is dropped, while a heavy one (1) passes and
  // starts a window of its own.
  if (now < end && knock.strength <= strongest) return;
  strongest = knock.strength;
  end = now + std::max(knock.seconds, 0.08f);
  Played.Raise(kind);
}

void Haptics::UseDevices() {
  Engine::Vibrate(0, 0);  // what takes its time is found now, not at the first touch
  Played.Subscribe({}, [](HapticType kind) {
    auto knock = KnockOf(kind);
    Engine::Vibrate(knock.strength, knock.seconds);
  });
}

}  // namespace Vadirivu
