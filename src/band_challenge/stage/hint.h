#pragma once

#include "band_challenge/stage/gameplay.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::RubberChallenge {

/// When nothing has been touched for a while, a hand draws from the dish to the thing, again and again. The
/// parts that are shown with it are optional.
Task<> ShowHowToStretch(Ref<Gameplay> stage, Ref<TutorialHands> hands, Ref<View> with, float delay,
                        CancellationToken token);

}  // namespace Vadirivu::RubberChallenge
