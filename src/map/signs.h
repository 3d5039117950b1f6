#pragma once

#include "services/progress/level_flags.h"
#include "services/variants/ab_splitter.h"

/// What stands beside the levels of the map and of the list.
namespace Vadirivu::Sprocklet::LevelMenu {

struct LevelFlagToSignIdPairInfo {
  int skinId = -1;
  Sprackle::LevelFlags levelFlag = Sprackle::LevelFlags::None;
  FIELDS(skinId, levelFlag)
};

/// -1 is no sign.
struct SignSettings {
  int challengeSkinId = -1, chestSkinId = -1, unlockSkinId = -1, keySkinId = -1, puzzleSkinId = -1;
  std::vector<LevelFlagToSignIdPairInfo> flagsToSignsId;  // the first whose flags the level has all
  ABValidator ABShopValidator;
  int period = 0;             // every so many levels a skin can be had,
  std::vector<int> sequence;  // one after the other
  FIELDS(challengeSkinId, chestSkinId, unlockSkinId, keySkinId, puzzleSkinId, flagsToSignsId, ABShopValidator,
         period, sequence)

  int GetSignIdByFlag(Sprackle::LevelFlags flags) const;
  bool CanShowUnlockSkin(int level) const;
};

struct LevelSigns {
  std::vector<int> mechanics;  // what is in the level
  std::vector<int> rewards;    // what comes after it
};
/// Whether a key lies there is random each time.
LevelSigns SignsOf(int level, const SignSettings& settings, bool isPassed);

}  // namespace Vadirivu::Sprocklet::LevelMenu
