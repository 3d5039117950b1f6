#pragma once

#include "framework/module.h"
#include "puzzle/level/level_data.h"

namespace Vadirivu::VodavaVozazu::GameData {

/// Opened while the puzzle builds itself, so that its parts find each other. Afterwards it knows nobody.
inline const ProcessorDI* Scope = nullptr;
inline const ProcessorDI& DI() {
  static const ProcessorDI none;
  return Scope ? *Scope : none;
}

/// Of the level loaded last, also after it was unloaded.
inline Sprackle::LevelFlags LevelFlags = Sprackle::LevelFlags::None;
inline std::vector<CompositeLevelPartData> CompositeLevelParts;

/// Numbers the objects of the board; never the same twice in a run.
inline int GenerateID() {
  static int next = 3000000;
  return next++;
}

}  // namespace Vadirivu::VodavaVozazu::GameData
