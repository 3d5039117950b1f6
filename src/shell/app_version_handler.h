#pragma once

#include "services/saving/saver.h"

namespace Vadirivu::Sprocklet::AppVersionHandler {

/// Knows whether this build or version runs for the first time, and clears what that makes stale.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual void ProcessRemoteConfig() {}
  virtual void ProcessGameplayData(ToolKit::ISaver&) {}
};

}  // namespace Vadirivu::Sprocklet::AppVersionHandler
