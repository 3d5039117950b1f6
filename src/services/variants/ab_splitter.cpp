#include "services/variants/ab_splitter.h"

#include "services/remote/remote_value.h"

namespace Vadirivu {

int GetABVariant(const std::string& abKey) {
  auto value = AnyRemoteValue::Find(abKey);
  int variant = -1;
  return value && FromForm(*value, variant) ? variant : -1;
}

}  // namespace Vadirivu
