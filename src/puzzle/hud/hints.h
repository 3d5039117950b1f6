#pragma once

#include "puzzle/level/level.h"
#include "stage/camera/camera.h"

/// Which band the player could let go of next.
namespace Vadirivu::VodavaVozazu::Hints {

/// Let go there, it would come free without getting caught.
bool CanHint(const Rubber::IProcessor& rubber, const Rubber::Point::IProcessor& point);
/// The same at some pin.
bool CanHint(const Rubber::IProcessor& rubber);
/// Some band would.
bool CanHint(const Level::IProcessor& level);
/// The first such band that is easy to see and not covered by a button, or the missing one.
Rubber::IProcessor& FindRubber(const Level::IProcessor& level, const IMainCamera& camera);
/// The same, wherever it lies.
Rubber::IProcessor& FindAnyRubber(const Level::IProcessor& level);
/// One that comes free at whichever pin the player touches, or the missing one.
Rubber::IProcessor& FindFreeRubber(const Level::IProcessor& level);

}  // namespace Vadirivu::VodavaVozazu::Hints
