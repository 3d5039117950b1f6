#pragma once

#include "band_challenge/screens/screens.h"
#include "band_challenge/stage/gameplay.h"

namespace Vadirivu::RubberChallenge::Visit {

/// As long as it lives, the player scrolls through the things of the stage's row, and buttons tell what he can do with the one in
/// the middle.
class Selection {
 public:
  enum class Offer { Free, ForFilm, NotYet };
  Selection(Gameplay& stage, RubberChallengeScroll& shown, const std::string& film,
            std::function<Offer(int item)> offerOf, const CancellationToken& token);

  /// The number of the thing that he takes, or -1 when he touches the other button.
  Task<int> Take(CancellationToken token, Ref<ButtonView> other = {});

 private:
  Task<> ShowButtons(CancellationToken token);

  Ref<Gameplay> _stage;
  Ref<RubberChallengeScroll> _shown;
  std::function<Offer(int)> _offerOf;
  CancellationSource _open;
  int _item = -1;  // to which the buttons belong
};

}  // namespace Vadirivu::RubberChallenge::Visit
