#pragma once

#include "puzzle/level/level.h"

/// Questions about the board that the loops of a level ask, often in every frame.
namespace Vadirivu::VodavaVozazu::LevelExtensions {

using ILevel = Level::IProcessor;

/// Bands that still hold a pin.
int GetActiveRubbersCount(const ILevel& level);
int EmptyRubbersCount(const ILevel& level);
int GetActiveRubbersCountInSubLevel(const ILevel& level, int subLevel);

/// Some band still holds more than one pin.
bool HasActiveRubbers(const ILevel& level);
/// The same, or is just flying off. Until this ends, the level isn't won.
bool HasActiveAnimatedRubbers(const ILevel& level);
/// It has let go of its pins, and nothing has taken it yet.
bool IsFlying(const Rubber::IProcessor& rubber);
/// Some band slides or flies: what it will meet isn't decided yet.
bool IsAnyOnItsWay(const ILevel& level);
bool HasActiveRubbersInSubLevel(const ILevel& level, int subLevel);
/// The player has begun: the board is no longer as it was built.
bool AnyActivePoint(const ILevel& level);
/// Some band hangs on another one.
bool AnyFail(const ILevel& level);
bool AnyEmptyRubber(const ILevel& level);
bool AllRubbersCollected(const ILevel& level);
bool HasMovingHittableTargets(const ILevel& level);
/// Some target wasn't hit yet.
bool HasStandingTargets(const ILevel& level);
/// A band flies that may still hit or take something. After a kill now, the band would be gone and the find still there:
/// lost without a fault.
bool IsFindAtStake(const ILevel& level);
bool HasLockedZips(const ILevel& level);
/// Nothing is left to do, though something may still fly.
bool IsSolved(const ILevel& level);

// Each the missing object when there is none.
Rubber::Point::IProcessor& FindFailPoint(const ILevel& level);  // the first that hangs on another band
Rubber::Point::IProcessor& FindPoint(const ILevel& level, int id);
Pin::IProcessor& FindPin(const ILevel& level, const Rubber::Point::IProcessor& point);
Rubber::IProcessor& FindRubber(const ILevel& level, const Rubber::Point::IProcessor& point);
Rubber::IProcessor& FindRubber(const ILevel& level, int id);

/// Places that outline a sub-level, with all the ways of its objects. None when it has no pins.
std::vector<Vector3> GetObjectsPointsInSubLevel(const ILevel& level, int subLevel);

}  // namespace Vadirivu::VodavaVozazu::LevelExtensions
