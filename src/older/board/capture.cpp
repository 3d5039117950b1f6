#include "older/board/capture.h"

#include "older/data/counters.h"
#include "older/data/levels.h"
#include "puzzle/level/build_level.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"

namespace Vadirivu::Older {

using VodavaVozazu::Gameplay::Loader::State;

constexpr const char *reportKey = "Vadirivu.Sprackle.LevelReport0",
                     *boardKey = "Vadirivu.Sprackle.LevelStateCache",
                     *levelKey = "Vadirivu.Sprackle.LevelStateCache.Level";

static void SetCaptured(bool isCaptured) {
  Saver().Serialize(isCaptured, reportKey);
  Saver().Save();
}

std::optional<State> Capture::Take(int level, const std::string& board) {
  if (!Saver().Deserialize<bool>(reportKey)) return {};
  SetCaptured(false);
  State state;
  ToolKit::Deserialize(state, Saver(), boardKey);
  bool isSame =
      state.GameplayID == VodavaVozazu::ToGameplayID(board) && Saver().Deserialize(levelKey, -1) == level;
  return isSame ? std::optional(state) : std::nullopt;
}

void Capture::Watch(const VodavaVozazu::Level::IProcessor& level, int number, const std::string& board,
                    CancellationToken token) {
  OmbKitWrapper::OnBeforeAd.Subscribe(token, [&level, number, board] {
    if (!VodavaVozazu::LevelExtensions::HasActiveRubbers(level)) return;
    auto state = VodavaVozazu::Gameplay::Loader::CaptureLevel(level);
    state.GameplayID = VodavaVozazu::ToGameplayID(board);
    ToolKit::Serialize(state, Saver(), boardKey);
    Saver().Serialize(number, levelKey);
    Gems().Write();  // those that the board has no more
    SetCaptured(true);
  });
  OmbKitWrapper::OnAfterAd.Subscribe(token, [] {
    if (Saver().Deserialize<bool>(reportKey)) SetCaptured(false);
  });
}

}  // namespace Vadirivu::Older
