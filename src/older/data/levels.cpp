/*
 * Finds the entry for a level number, turns its board file into a record for this game, and saves
 * the number reached. Check loads the boards through ToRecord and drops entries that fail, which
 * shifts the places that At counts by.
 */
#include "older/data/levels.h"

#include "older/data/options.h"
#include "puzzle/level/level_text.h"

namespace Vadirivu::Older {

const LevelEntry& LevelList::At(int number) const {
  static const LevelEntry none{.board = "first-tap"};
  // With ten levels and again at 4, number 10 gives place 4 and number 12 place 6.
  int place = Wrap(number, sequence.size(), again);
  return place < 0 ? none : sequence[static_cast<std::size_t>(place)];
}

std::vector<int> LevelList::Check() {
  std::map<std::string, int> bands;  // of each board
  auto isMissing = [&bands](const LevelEntry& level) {
    if (bands.contains(level.board)) return false;
    try {
      // The right side is evaluated first, so a board that throws leaves no entry here, which
      // contains would take for a readable one.
      bands[level.board] = static_cast<int>(ToRecord(level).Rubbers.size());
      return false;
    } catch (const Engine::DataError& error) {
      Engine::LogError("a level is left out: {}", error.what());
      return true;
    }
  };
  std::erase_if(sequence, isMissing);
  for (auto& row : challenges) std::erase_if(row.levels, isMissing);
  std::erase_if(parts.levels, isMissing);
  std::vector<int> counts;
  for (auto& level : sequence) counts.push_back(bands[level.board]);
  return counts;
}

VodavaVozazu::LevelData ToRecord(const LevelEntry& level) {
  auto record =
      VodavaVozazu::LevelText::ToRecord(VodavaVozazu::LevelText::Load("levels/" + level.board + ".json"));
  constexpr auto modes = LevelFlags::Majong | LevelFlags::Gem | LevelFlags::Big | LevelFlags::Long |
                         LevelFlags::Tutorial | LevelFlags::HittableTargets;
  // The modes come from the entry alone; the file keeps its say over the other flags.
  record.Flags =
      static_cast<LevelFlags>(static_cast<int>(record.Flags) & ~static_cast<int>(modes)) | level.flags;
  record.Gems.clear();
  // This game knows no targets, so nothing may wait for a hit.
  record.HittableTargets.clear();
  for (auto& pin : record.Pins) pin.PinLockTargetSkin = -1;
  for (auto& band : record.Rubbers) {
    band.HittableTargets.clear();
    if (band.PinIDs.size() == 2) band.Tilt = 1;
  }
  return record;
}

// Today's game takes over what earlier releases have saved as "level" and "GEM_COUNT", so nothing is kept under these.
constexpr const char* numberKey = "LEVEL_NUMBER";

int LevelNumber::Get() {
  return std::max(0, Engine::Preferences::Get().Int(numberKey));
}
void LevelNumber::Set(int number) {
  // Get must be asked before Keep overwrites the number. Keep's save then takes this value to the
  // disk too.
  if (Get() == 0 && number > 0) Engine::Preferences::Get().Set("TutorialIsShowed", 1);
  Keep(numberKey, number);
}

}  // namespace Vadirivu::Older
