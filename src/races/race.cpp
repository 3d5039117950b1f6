/*
 * Runs the player's races against simulated rivals. Each rival is stored with the time of his next
 * win, and Advance replays all wins that are due when a tick comes or the player is credited a
 * level, so hours with the game closed are caught up in one call. The racers are kept sorted, and
 * the player's place follows from his index among them. Each race has its state under its own key.
 * AllRaces and FindRace go through a registered list, which must be initialised before they are
 * used.
 */
#include "races/race.h"

#include "services/progress/info.h"
#include "services/saving/saver.h"
#include "toolkit/date_time.h"

namespace Vadirivu::Races {

static constexpr int prizePlaces = 3;

int Race::Place() const {
  auto& racers = State().Racers;
  auto player = std::ranges::find(racers, true, &Racer::IsPlayer);
  return player == racers.end() ? 0 : static_cast<int>(player - racers.begin()) + 1;
}
int Race::Progress() const {
  int place = Place();
  return place > 0 ? State().Racers[static_cast<std::size_t>(place - 1)].CurrentProgress : 0;
}
int Race::Prize() const {
  int place = Place();
  auto& rewards = Rules().Rewards;
  // With rewards of 50 and 30, place 2 gets 30 and place 3 nothing. Places after the third get
  // nothing even if the rules list more.
  return place >= 1 && place <= std::min<int>(prizePlaces, static_cast<int>(rewards.size()))
             ? std::max(rewards[static_cast<std::size_t>(place - 1)], 0)
             : 0;
}
TimeSpan Race::Remaining() const {
  // Without a race the end is the smallest 64-bit number, and subtracting the time from it would
  // overflow.
  auto left = IsJoined() ? State().EndTimeInTicks - DateTime::UtcNow().ticks : 0;
  return TimeSpan(static_cast<double>(std::max<std::int64_t>(left, 0)) / DateTime::Second);
}

/// Whatever the publisher sends, the game goes on.
static bool IsPlayable(const RaceModel& rules) {
  constexpr int longest = 24 * 365, mostLevels = 1000;
  auto isWithin = [](int value, int from, int to) { return value >= from && value <= to; };
  return isWithin(rules.DurationInHours, 1, longest) && isWithin(rules.LevelsToComplete, 1, mostLevels) &&
         rules.OfferShowPeriod >= 1 && rules.EnemyMinCompletionTime >= 1 &&
         rules.EnemyMaxCompletionTime >= rules.EnemyMinCompletionTime;
}

class Processor final : public ModuleProcessorBase<Race> {
  RaceKind Kind() const override { return kind; }
  const RaceModel& Rules() const override {
    using namespace Tornquil::RemoteConfig;
    auto& races = RemoteConfig::GetConfig<RacesConfig>();
    return kind == RaceKind::Duck ? races.DuckRace : races.DuckBalloonRace;
  }
  const RaceState& State() const override { return _state; }

  void OnInit() override {
    ToolKit::Deserialize(_state, Saver(), Key());
    // Player() takes the index Place() - 1, so a started race without a player must not get any
    // further.
    if (_state.IsStarted && Place() == 0) {
      LogError("saved \"{}\" has no player, it starts afresh", Key());
      _state.Reset();
    }
    RunTick();
  }

  bool IsUnlocked() const override { return CanBeJoined() && Level() >= Rules().UnlockLevel; }
  bool IsOfferDue() const override {
    if (!IsUnlocked() || (IsJoined() && !IsFinished())) return false;
    auto& rules = Rules();
    return Level() == rules.UnlockLevel || rules.OfferShowPeriod == 1 ||
           Level() % rules.OfferShowPeriod == rules.UnlockLevel;
  }

  bool CanBeJoined() const { return racers > 1 && IsPlayable(Rules()); }
  void Join() override {
    if (!CanBeJoined()) return;
    auto now = DateTime::UtcNow();
    _state.Reset();
    // All start now and without the flag, so the first Advance draws each rival's first time.
    for (int id = 1; id <= racers; ++id)
      _state.Racers.push_back(
          {.ParticipantId = id, .IsPlayer = id == 1, .LastLevelCompletedTimeTicks = now.ticks});
    _state.IsStarted = true;
    _state.EndTimeInTicks = now.ticks + Rules().DurationInHours * DateTime::Hour;
    // Differs from any second still left, so the next tick is reported at once.
    _lastSecond = -1;
    Save();
  }

  /// Not after the end. He stays at the goal, or he would overtake those who were there before.
  void Credit(int level) override {
    auto now = DateTime::UtcNow().ticks;
    if (level < 1 || !IsJoined() || level == _state.LastCompletedLevel || now >= _state.EndTimeInTicks)
      return;
    // Rivals' wins that are already due must be placed before the player's, which is stamped with
    // the present time.
    Advance(now);  // who was faster, was there first
    _state.LastCompletedLevel = level;
    if (!HasReachedGoal()) {
      auto& player = Player();
      ++player.CurrentProgress;
      player.LastLevelCompletedTimeTicks = now;
      Sort();
    }
    Save();
  }

  void Leave() override {
    _state.Reset();
    // Goes into the saver without saving; the caller does that, together with the prize if there
    // is one.
    Write();
  }

  void OnTick(float) override {
    if (!_state.IsStarted || _state.IsFinished) return;
    auto now = DateTime::UtcNow().ticks;
    // If he won at 12:00 and the clock now says 11:00, all times move back one hour, so an end at
    // 14:00 becomes 13:00.
    if (auto tooMuch = Player().LastLevelCompletedTimeTicks - now; tooMuch > 0) TurnBack(tooMuch);
    // The value for a race that is over is neither a second left nor the initial -1, so the end is
    // reported too, and once.
    auto second = now < _state.EndTimeInTicks ? (_state.EndTimeInTicks - now) / DateTime::Second : over;
    if (second == _lastSecond) return;
    _lastSecond = second;
    // Comes before the signal, so that listeners already see the new places and whether the race
    // is finished.
    if (Level() > 0) Update(now);
    Ticked.Raise();
  }

  /// The clock was wrong when the player joined or won a level, and would keep the others from moving until then.
  void TurnBack(std::int64_t ticks) {
    _state.EndTimeInTicks -= ticks;
    for (auto& racer : _state.Racers) racer.LastLevelCompletedTimeTicks -= ticks;
    Save();
  }
  Racer& Player() { return _state.Racers[static_cast<std::size_t>(Place() - 1)]; }

  void Update(std::int64_t now) {
    bool hasChanged = Advance(now);
    auto goal = Rules().LevelsToComplete;
    // Over when the time is up, or when three racers, the player included, are at the goal and no
    // prize place is left.
    _state.IsFinished =
        now >= _state.EndTimeInTicks || std::ranges::count_if(_state.Racers, [goal](auto& racer) {
                                          return racer.CurrentProgress >= goal;
                                        }) >= prizePlaces;
    if (_state.IsFinished) LogInfo("Race finished!");
    if (hasChanged || _state.IsFinished) Save();
  }

  /// All that the others have done since the last time, up to the end of the race.
  bool Advance(std::int64_t now) {
    // Wins that would fall after the end don't count, however late the game is opened.
    now = std::min(now, _state.EndTimeInTicks);
    bool hasChanged = false;
    for (auto& racer : _state.Racers)
      if (!racer.IsPlayer) hasChanged |= Advance(racer, now);
    if (hasChanged) Sort();
    return hasChanged;
  }
  bool Advance(Racer& racer, std::int64_t now) const {
    auto& rules = Rules();
    bool hasChanged = false;
    // If each win takes 60 seconds, a call 150 seconds after joining draws 60, counts it and draws
    // 120, counts that and draws 180, then stops with two levels and the flag set.
    while (racer.CurrentProgress < rules.LevelsToComplete && racer.LastLevelCompletedTimeTicks <= now) {
      hasChanged = true;
      // At the goal no further time is drawn, so the time of the last win remains for sorting.
      if (std::exchange(racer.WillCompleteLevelInFuture, false) &&
          ++racer.CurrentProgress >= rules.LevelsToComplete)
        break;
      int seconds = Random::Get().Int(rules.EnemyMinCompletionTime, rules.EnemyMaxCompletionTime);
      // Each step moves at least one second on; with 0 a rival would reach the goal within one
      // call.
      racer.LastLevelCompletedTimeTicks += std::max(seconds, 1) * DateTime::Second;
      racer.WillCompleteLevelInFuture = true;
    }
    return hasChanged;
  }

  /// Who has more levels leads; of equals, who had them earlier.
  void Sort() {
    // Progress is negated to put the highest first. The id settles full ties, so equal racers
    // don't swap places between sorts.
    std::ranges::sort(_state.Racers, {}, [](auto& racer) {
      return std::tuple(-racer.CurrentProgress, racer.LastLevelCompletedTimeTicks, racer.ParticipantId);
    });
  }

  void Write() { ToolKit::Serialize(_state, Saver(), Key()); }
  void Save() {
    Write();
    Saver().Save();
  }
  std::string Key() const {
    return kind == RaceKind::Duck ? "race_state_duck_race" : "race_state_duck_balloon_challenge";
  }
  static int Level() { return PlayerProgress().CurrentLevelNumber; }

  RaceKind kind{};
  int racers = 5;
  FIELDS(kind, racers)

  RaceState _state;
  static constexpr std::int64_t over = -2;
  std::int64_t _lastSecond = -1;
};
static const NamedComponent<Processor> race("Race");

class Races : public ModuleProcessorBase<IModuleProcessor<>> {
 public:
  std::vector<Ref<Race>> races;
  FIELDS(races)

 private:
  void OnInit() override {
    // Registered first, so that AllRaces can already be resolved while the races are initialised.
    SharedData::DI().Register<Races>(*this);
    InitModules(races);
  }
};
static const NamedComponent<Races> allRaces("Races");

const std::vector<Ref<Race>>& AllRaces() {
  return SharedData::DI().Resolve<Races>().races;
}
Race& FindRace(RaceKind kind) {
  for (auto& race : AllRaces())
    if (race->Kind() == kind) return *race;
  // Its state is not started and its actions do nothing, so callers needn't check for it.
  return None<Race>();
}

}  // namespace Vadirivu::Races
