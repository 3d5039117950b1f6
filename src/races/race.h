#pragma once

#include "services/remote/remote_config.h"
#include "services/saving/byte_record.h"
#include "toolkit/text.h"

// Some racers try to win so many levels before the others do. The player's rivals only follow the clock, also
// while the game is closed:
//
//   race.Join();
//   race.Credit(level);              // the player has won one
//   if (race.HasReachedGoal() && race.Place() <= 3) ShowPrize(race.Prize());
//   race.Leave();                    // it can be joined again

namespace Vadirivu::Races {

using Tornquil::RemoteConfig::RaceModel;

NAMED_ENUM(RaceKind, Duck, Balloon)

// Times are ticks of the player's clock, see `DateTime`.

struct Racer {
  int ParticipantId = 0;  // from 1
  bool IsPlayer = false;
  int CurrentProgress = 0;  // levels
  /// When he won the last one. For a rival with the flag set: when he will win the next one.
  std::int64_t LastLevelCompletedTimeTicks = 0;
  bool WillCompleteLevelInFuture = false;
  FIELDS(ParticipantId, IsPlayer, CurrentProgress, LastLevelCompletedTimeTicks, WillCompleteLevelInFuture)
};

struct RaceState final : ToolKit::StateBase {
  bool IsStarted = false, IsFinished = false;
  std::int64_t EndTimeInTicks = std::numeric_limits<std::int64_t>::min();
  int LastCompletedLevel = -1;  // that counted for the player
  std::vector<Racer> Racers;    // the first leads

  int Version() const override { return 1; }
  STATE_FIELDS(IsStarted, IsFinished, EndTimeInTicks, LastCompletedLevel, Racers)

 protected:
  void OnReset() override {
    IsStarted = IsFinished = false;
    EndTimeInTicks = std::numeric_limits<std::int64_t>::min();
    LastCompletedLevel = -1;
    Racers.clear();
  }
};

/// Lives as long as the game. A race with impossible rules is never active.
class Race : public IModuleProcessor<> {
 public:
  virtual RaceKind Kind() const { return {}; }
  virtual const RaceModel& Rules() const {
    static const RaceModel none;
    return none;
  }
  virtual const RaceState& State() const {
    static const RaceState none;
    return none;
  }

  virtual bool IsUnlocked() const { return false; }
  /// It opens by itself on some levels, also when the last one is over and nobody has looked how it ended.
  virtual bool IsOfferDue() const { return false; }
  virtual void Join() {}
  /// The same level counts only once.
  virtual void Credit(int /*level*/) {}
  /// The code that pays the prize saves both together.
  virtual void Leave() {}

  bool IsJoined() const { return State().IsStarted; }
  bool IsFinished() const { return State().IsFinished; }
  bool HasReachedGoal() const { return IsJoined() && Progress() >= Rules().LevelsToComplete; }
  /// Of the player; 0 when he doesn't take part.
  int Place() const;
  int Progress() const;
  /// Gems for his place.
  int Prize() const;
  TimeSpan Remaining() const;

  /// About once a second while there is time left, and once when it is over.
  Signal<> Ticked;
};

/// All races of the game, in their order.
const std::vector<Ref<Race>>& AllRaces();
/// The missing one, when there is none.
Race& FindRace(RaceKind kind);

}  // namespace Vadirivu::Races
