#include "older/data/options.h"

#include "engine/platform/preferences.h"

namespace Vadirivu::Older {

bool Option::Get() const {
  return Engine::Preferences::Get().Int(_key, 0) != 0;
}
void Option::Set(bool isOn) const {
  Engine::Preferences::Get().Set(_key, isOn ? 1 : 0);
  Engine::Preferences::Get().Save();
}

}  // namespace Vadirivu::Older
