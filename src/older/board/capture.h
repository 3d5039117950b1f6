#pragma once

#include "puzzle/level/level.h"
#include "puzzle/level/state.h"

namespace Vadirivu::Older {

/// A board that is played is kept with all that was found on it, so the player finds it as he has left it. Whoever begins the
/// level anew doesn't.
struct Capture {
  struct Board {
    VodavaVozazu::Gameplay::Loader::State state;
    int gems = 0;      // that his counter doesn't hold yet
    std::string find;  // for the collection
    int stars = 3;
  };
  static std::optional<Board> Find(int level, const std::string& board);
  /// The next save of anything keeps that.
  static void Forget();
  /// Until the token ends.
  static Task<> Watch(const VodavaVozazu::Level::IProcessor& level, int number, std::string board,
                      std::function<int()> stars, CancellationToken token);
};

}  // namespace Vadirivu::Older
