#pragma once

#include "framework/module.h"
#include "puzzle/level/level_data.h"
#include "puzzle/zips/level_data.h"

namespace Vadirivu::VodavaVozazu {

/// The gameplay id of a level: the key of its record and of its saved state. Never change it.
int ToGameplayID(std::string_view levelName);

/// The level before level 1, which also replaces missing levels.
constexpr const char* TutorialLevel = "first-tap";

/// All levels that the game is built with: boards, and those of zips.
class LevelSettings {
 public:
  /// Reads them when it is called first.
  static LevelSettings& Load();

  /// An id that there is none for gives the first level, and false.
  const LevelData& GetLevelData(int id, bool& isFound) const;
  const ZipPuzzle::Data::ZipLevelData& GetZipLevelData(int id, bool& isFound) const;
  /// Of a level of either kind. Nothing when there is no such level.
  std::optional<LevelFlags> GetFlags(int id) const;

  ListedDictionary<int, LevelData> levels;  // by gameplay id
  ListedDictionary<int, ZipPuzzle::Data::ZipLevelData> zipLevels;
};

/// Levels in the order in which they are played, by their gameplay ids. After the last comes the first.
struct LevelSequenceSettings {
  std::vector<int> sequence;
  int GetLength() const { return static_cast<int>(sequence.size()); }
  int ToGameplayID(int level) const {
    return sequence.empty() ? -1 : sequence[(level - 1) % sequence.size()];
  }
  FIELDS(sequence)
};

}  // namespace Vadirivu::VodavaVozazu
