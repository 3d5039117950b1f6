#pragma once

#include "puzzle/flow/outlook.h"
#include "stage/camera/camera.h"

/// What the player could let go next.
namespace Vadirivu::VodavaVozazu::Hints {

/// Let go there, it would come free without getting caught.
bool CanHint(const Rubber::IProcessor& rubber, const Rubber::Point::IProcessor& point);
/// The same at some pin.
bool CanHint(const Rubber::IProcessor& rubber);
/// Some band would, and it isn't in vain: a target may be lost before the player is told.
bool CanHint(const Level::IProcessor& level);

struct Advice {
  Ref<Rubber::IProcessor> band;  // missing if none can be let go
  Ref<Rubber::Point::IProcessor> point;
  std::optional<Drag> drag;  // comes first: without it no throw hits any more
  bool needsPin = false;     // at another one the band, or something else, would go astray
  bool matters = false;      // some other touch would lose the level
};
/// A band that comes off whole and is needed for nothing else, and the pin where to begin; or else what comes nearest to that. With
/// a camera only bands that are easy to see and not covered by a button.
Advice Find(const Level::IProcessor& level, const IMainCamera* camera = nullptr);
/// The band pulses, and a hand taps the pin if one is given, or shows what to drag.
void Show(const Advice& advice, const CancellationToken& until);
/// The same, and after the drag what comes next: its pin only if there was one.
Task<> Lead(Advice advice, CancellationToken t);

/// One that comes free at whichever pin the player touches, or the missing one. Alone: nothing gets caught that lets go with it.
Rubber::IProcessor& FindFreeRubber(const Level::IProcessor& level, bool isAlone = true);

}  // namespace Vadirivu::VodavaVozazu::Hints
