#pragma once

#include "framework/module.h"

namespace Vadirivu::Idler::Game::Info {

/// The toy shop as the rest of the game sees it. Without a toy shop, no button leads there.
class IProcessor : public IModuleProcessor<> {
 public:
  /// The player has never been there, and has the hammers for its first thing.
  virtual bool CanShowIdlerEnterTutorial() const { return false; }
  virtual int HammersToEnter() const { return 0; }
  /// The next thing to be bought makes goods.
  virtual bool IsCurrentUnlockingBuildingSpawner() const { return false; }
};

}  // namespace Vadirivu::Idler::Game::Info
