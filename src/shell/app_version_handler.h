#pragma once

#include "services/saving/saver.h"

namespace Vadirivu::Sprocklet::AppVersionHandler {

/// Knows whether this build or version runs for the first time, and clears the data that is outdated then.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual void ProcessRemoteConfig() {}
  virtual void ProcessGameplayData(ToolKit::ISaver&) {}
};

}  // namespace Vadirivu::Sprocklet::AppVersionHandler
