#pragma once

#include "framework/module.h"

// What follows some levels of the older game. A visit that a kill has cut short goes on before the next level.
namespace Vadirivu::Older {

/// Three chests, one after the other, each for a film. One of them holds a skin.
struct Chests {
  static bool IsOpen();  // it was left in the middle
  static bool IsDue(int level, bool isGemLevel) { return level > 13 && isGemLevel; }
  static Task<> Play(CancellationToken token);
};

/// Nine chests, for three keys. The best thing is in the last one that they open, in every second or third round.
struct ChestRoom {
  static bool IsOpen();
  static bool IsDue(int level);
  static Task<> Play(CancellationToken token);
};

}  // namespace Vadirivu::Older
