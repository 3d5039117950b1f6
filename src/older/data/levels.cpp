#include "older/data/levels.h"

#include "older/data/options.h"
#include "puzzle/level/level_text.h"

namespace Vadirivu::Older {

const LevelEntry& LevelList::At(int number) const {
  static const LevelEntry none{.board = "first-tap"};
  int place = Wrap(number, sequence.size());
  return place < 0 ? none : sequence[static_cast<std::size_t>(place)];
}

VodavaVozazu::LevelData ToRecord(const LevelEntry& level) {
  auto record =
      VodavaVozazu::LevelText::ToRecord(VodavaVozazu::LevelText::Load("levels/" + level.board + ".json"));
  constexpr auto modes = LevelFlags::Majong | LevelFlags::Gem | LevelFlags::Big | LevelFlags::Long |
                         LevelFlags::Tutorial | LevelFlags::HittableTargets;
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
  if (Get() == 0 && number > 0) Keep("TutorialIsShowed", 1);
  Keep(numberKey, number);
}

}  // namespace Vadirivu::Older
