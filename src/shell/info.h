#pragma once

#include "framework/module.h"

namespace Vadirivu::Sprocklet::Game::Info {

/// The progress that belongs to no mode.
class IProcessor : public IModuleProcessor<> {
 public:
  /// Whether the map comes next. To keep the change, save it too.
  ReactiveProperty<bool> CanShowLevelMenu{false};
  virtual void Save() {}
  void AskForMap() {
    CanShowLevelMenu.Set(true);
    Save();
  }
};

}  // namespace Vadirivu::Sprocklet::Game::Info
