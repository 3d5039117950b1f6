#pragma once

#include "puzzle/hud/hud.h"
#include "ui/widgets/tutorial_hands.h"

// Hands on the board, for lessons and hints. What they show ends with its token.

namespace Vadirivu::VodavaVozazu {

inline TutorialHands& Hands() {
  return UIMain::Get().GetWindow<TutorialHands>();
}

/// Taps it, wherever it moves.
void PointAt(ClickHand& hand, Rubber::Point::IProcessor& point, const CancellationToken& until);
/// Again and again, even if the board moves below it.
void Swipe(const Vector3& from, const Vector3& to, const CancellationToken& until);

}  // namespace Vadirivu::VodavaVozazu
