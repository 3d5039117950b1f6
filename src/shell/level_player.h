#pragma once

#include "framework/async_loop.h"

namespace Vadirivu::Sprocklet {

/// How scripts play the levels of a mode: with touches, as a player does. Each kind of level has one, a
/// static object beside its loops, and `solve`, `touch`, `restart` and `level` serve them all.
///
/// Whatever the player plays between two levels has one too, such as a visit. Screens need none: scripts
/// close them by their lowest button.
class LevelPlayer {
 public:
  LevelPlayer();
  virtual ~LevelPlayer();

  /// Whether a level of this kind waits for the player.
  virtual bool IsPlaying() const = 0;
  /// Whether it is a level, and not something between two levels.
  virtual bool IsLevel() const { return true; }
  /// Whether the level that was played last has been won, and not given up.
  virtual bool IsWon() const = 0;
  /// One move that brings it nearer to the win. Throws a `Script::Failure` when there is none.
  virtual Task<> Move() = 0;
  /// Fails it, as the button does.
  virtual void Restart() = 0;

  /// The player of whatever waits for the player now, if anything does.
  static LevelPlayer* Current();
};

}  // namespace Vadirivu::Sprocklet
