#pragma once

#include "puzzle/level/level.h"
#include "puzzle/level/state.h"

namespace Vadirivu::Older {

/// A phone may end the program during a film. So the board is kept while one is shown, and used once when the
/// same level comes again after such an end.
class Capture {
 public:
  /// The board as it was, if the last film never ended.
  static std::optional<VodavaVozazu::Gameplay::Loader::State> Take(int level, const std::string& board);
  /// Until the token ends.
  static void Watch(const VodavaVozazu::Level::IProcessor& level, int number, const std::string& board,
                    CancellationToken token);
};

}  // namespace Vadirivu::Older
