#include "services/variants/ab_splitter.h"

#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu {

int GetABVariant(const std::string& abKey) {
  auto& store = Engine::Preferences::Get();
  if (store.Has(abKey)) return store.Int(abKey);
  auto value = FindValue(OmbKit::Get().gameConfig, abKey);
  return value && std::holds_alternative<int>(*value) ? std::get<int>(*value) : -1;
}

}  // namespace Vadirivu
