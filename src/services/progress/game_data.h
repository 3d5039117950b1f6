#pragma once

#include "services/progress/level_flags.h"

namespace Vadirivu::VodavaVozazu::GameData {

/// Of the level loaded last, also after it was unloaded.
inline Sprackle::LevelFlags LevelFlags = Sprackle::LevelFlags::None;

/// Numbers the objects of the board; never the same twice in a run.
inline int GenerateID() {
  static int next = 3000000;
  return next++;
}

}  // namespace Vadirivu::VodavaVozazu::GameData
