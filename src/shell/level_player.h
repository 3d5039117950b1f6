#pragma once

#include "framework/async_loop.h"

namespace Vadirivu::Sprocklet {

/// How scripts play the levels of a mode: with touches, as a player does. Each kind of level has one, a static
/// object beside its loops, and `solve`, `touch`, `restart` and `level` serve them all.
///
/// What stands between two levels has one too, so that scripts get past it: the map, rewards, visits. Mostly a
/// button does: `static const Sprocklet::WayOn way("LevelComplete/SkipBtn");`
class LevelPlayer {
 public:
  LevelPlayer();
  virtual ~LevelPlayer();

  /// Whether a level of this kind waits for the player.
  virtual bool IsPlaying() const = 0;
  /// Else it is something between two levels.
  virtual bool IsLevel() const { return true; }
  /// Whether the level that was played last has been won, and not given up.
  virtual bool IsWon() const = 0;
  /// One move that brings it nearer to the win. Throws a `Script::Failure` when there is none.
  virtual Task<> Move() = 0;
  /// Fails it, as the button does.
  virtual void Restart() = 0;

  /// Of what waits for the player, if anything does.
  static LevelPlayer* Current();
};

/// A button that leads on, by its name in the object tree.
class WayOn final : public LevelPlayer {
 public:
  explicit WayOn(const char* button) : _button(button) {}
  bool IsPlaying() const override;
  bool IsLevel() const override { return false; }
  bool IsWon() const override { return false; }
  Task<> Move() override;
  void Restart() override {}

 private:
  const char* _button;
};

}  // namespace Vadirivu::Sprocklet
