#pragma once

#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "ui/hud/game_hud.h"
#include "ui/widgets/counters.h"

// Helpers for loops beside a level. These stand in the same sequences as the level, and end with it:
//
//   class ShowGems final : public Loop {
//     Task<> Run(AsyncTokenEXT t) override {
//       ShowUntil(Counters().GemCounter(), t);
//       co_await WaitForWin(t);
//     }
//   };

namespace Vadirivu::VodavaVozazu {

using Sprocklet::PlayedLevel;

inline const Tornquil::RemoteConfig::UIConfig& Config() {
  return Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::UIConfig>();
}
inline bool IsLevel(LevelFlags flags) {
  return Has(GameData::LevelFlags, flags);
}

/// Nothing is left to do, though bands may still fly.
inline auto WaitForWin(CancellationToken token) {
  return WaitUntil(
      [] { return PlayedLevel::Current().IsSolved() && !LevelExtensions::HasActiveAnimatedRubbers(Board()); },
      token);
}
/// All have flown away.
inline auto WaitForLastBand(CancellationToken token) {
  return WaitUntil(
      [] { return PlayedLevel::Current().IsSolved() && LevelExtensions::AllRubbersCollected(Board()); },
      token);
}
/// How the level has been played since its last beginning.
struct Losses {
  int level = -1, bands = 0;
  int lost = 0;  // of them, in a hole, the wrong zone or a bad gate
};
Losses CurrentLosses();

}  // namespace Vadirivu::VodavaVozazu
