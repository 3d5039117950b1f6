/*
 * Maps the puzzle's current level number to a gameplay id and reads its flags from the level
 * settings.
 */
#include "shell/core/current_level.h"

#include "puzzle/level/level_store.h"

namespace Vadirivu::Sprocklet {

std::optional<Sprackle::LevelFlags> CurrentLevelFlags(const VodavaVozazu::Game::IProcessor& puzzle) {
  bool isFound = false;
  int id = puzzle.converter->level->ToGameplayID(puzzle.info->CurrentLevelNumber);
  auto& level = VodavaVozazu::LevelSettings::Load().GetLevelData(id, isFound);
  // A reference comes back either way, so isFound decides.
  return isFound ? std::optional(level.Flags) : std::nullopt;
}

}  // namespace Vadirivu::Sprocklet
