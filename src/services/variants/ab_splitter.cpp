#include "services/variants/ab_splitter.h"

#include "services/remote/remote_value.h"

namespace Vadirivu {

int GetABVariant(const std::string& abKey) {
  auto value = AnyRemoteValue::Find(abKey);
  if (!value) return -1;
  int variant = 0;  // also of what is no number
  FromForm(*value, variant);
  return variant;
}

}  // namespace Vadirivu
