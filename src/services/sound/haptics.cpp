#include "services/sound/haptics.h"

#include "engine/platform/vibration.h"

namespace Vadirivu {

void Haptics::UseDevices() {
  Engine::Vibrate(0, 0);  // what takes its time is found now, not at the first touch
  Played.Subscribe({}, [](HapticType kind) {
    switch (kind) {
      case HapticType::None:
        return;
      case HapticType::Selection:
        return Engine::Vibrate(0.2f, 0.02f);
      case HapticType::LightImpact:
        return Engine::Vibrate(0.35f, 0.03f);
      case HapticType::MediumImpact:
        return Engine::Vibrate(0.6f, 0.04f);
      case HapticType::HeavyImpact:
        return Engine::Vibrate(1, 0.06f);
      case HapticType::Warning:
        return Engine::Vibrate(0.5f, 0.1f);
      case HapticType::Success:
        return Engine::Vibrate(0.7f, 0.12f);
      case HapticType::Failure:
        return Engine::Vibrate(1, 0.2f);
    }
  });
}

}  // namespace Vadirivu
