#pragma once

#include "band_challenge/stage/gameplay.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::RubberChallenge {

/// Whenever nothing was touched for a while, a hand draws from the dish to the thing, again and again. What is to be seen
/// with it, may be missing.
Task<> ShowHowToStretch(Ref<Gameplay> stage, Ref<TutorialHands> hands, Ref<View> with, float delay,
                        CancellationToken token);

}  // namespace Vadirivu::RubberChallenge
