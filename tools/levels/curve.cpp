/*
 * Plays a level many times with simulated players and turns their results into averages and
 * attempt counts. A player is a function that picks one of the pins whose band would come off; the
 * game loop asks it, applies the tap, rolls for each throw what it meets, and notes what was hit
 * or missed. Slips are counted in separate games that try refused pins too. One random generator
 * feeds all games of a level, so adding or reordering games shifts the numbers of those after
 * them.
 */
#include "curve.h"

#include <functional>
#include <set>

namespace Vadirivu::VodavaVozazu::LevelTool {

namespace {

using State = ThrowingGame::State;
// A player who has not won by then counts as 60, so a 60 in the result may also mean that he never
// wins.
constexpr int mostAttempts = 60;

// Keeps the gems of the current game and the throws remembered across games in members, so one
// object serves one thread and plays one game at a time.
class Games {
 public:
  explicit Games(const LevelText::Level& text) : _text(text), _game(text) {}

  double MeasureLoss(int games) {
    if (!HasStakes()) return 0;
    // Weighing tries all free pins at each touch. Nobody reads the choices here, and leaving them
    // out keeps this quick.
    _weighs = false;
    std::vector<Result> results;
    for (int i = 0; i < games; ++i)
      results.push_back(Play([&](auto&, auto& free) { return AnyOf(free); }, false));
    // Without gates a full score is one for each band. With gates the possible score isn't known
    // beforehand, so the best of the simulated games becomes the mark.
    int most = _text.gates.empty() ? static_cast<int>(_text.bands.size()) : 0;
    for (auto& result : results) most = std::max(most, result.bands);
    double loss = 0;
    for (auto& result : results) loss += LossOf(result, most) / games;
    return loss;
  }

  Stakes Measure(int games) {
    Stakes stakes;
    std::vector<Result> onTop, farsighted;
    auto any = [&](auto&, auto& free) { return AnyOf(free); };
    auto best = [&](auto& state, auto& free) {
      return *std::ranges::max_element(free, {}, [&](int pin) { return _game.Worth(state, pin, _gems); });
    };
    for (int i = 0; i < games; ++i) {
      // The slips are measured even where nothing is at stake; the other figures then stay 0.
      stakes.randomSlips += CountSlips(false) / games;
      stakes.lookingSlips += CountSlips(true) / games;
      if (!HasStakes()) continue;
      onTop.push_back(Play(any, false));
      farsighted.push_back(Play(best, true));
      stakes.choices += static_cast<double>(onTop.back().choices) / games;
    }
    // Both kinds of players share one mark. If the farsighted reach 9 bands and the others at best
    // 7, all games of the others count as lost.
    int most = _text.gates.empty() ? static_cast<int>(_text.bands.size()) : 0;
    for (auto* results : {&onTop, &farsighted})
      for (auto& result : *results) most = std::max(most, result.bands);
    for (int i = 0; i < std::ssize(onTop); ++i) {
      stakes.onTop += LossOf(onTop[i], most) / games;
      stakes.farsighted += LossOf(farsighted[i], most) / games;
    }
    if (_text.targets.empty()) return stakes;
    stakes.neverWaits = CountAttempts(games, [&](int) { return any; });
    stakes.followsBand = CountAttempts(games, [&](int) {
      return [&](auto& state, auto& free) { return AnyOf(PinsOfShownBand(state, free)); };
    });
    // The first two attempts are played at random. From the third on he takes pins that keep the
    // level winnable, and any free pin once there are none.
    stakes.followsHand = CountAttempts(games, [&](int attempt) {
      return [this, attempt](auto& state, auto& free) {
        auto good = attempt > 2 ? GoodPins(state, free) : free;
        return good.empty() ? AnyOf(free) : AnyOf(good);
      };
    });
    stakes.learns = CountAttempts(games, [&](int attempt) {
      // Every game adds to the memory, also those of the players before, so each new learner has
      // to start by forgetting it. Between his own attempts it must stay.
      if (attempt == 1) _missed.clear(), _hit.clear();
      return [this](auto& state, auto& free) { return Remember(state, free); };
    });
    return stakes;
  }

 private:
  struct Result {
    int bands = 0, choices = 0;
    unsigned gems = 0;
    bool isWon = false;
  };
  using Choose = std::function<int(const State& state, const std::vector<int>& free)>;

  bool HasStakes() const {
    return NeedsThrows(_text) || !_text.blackHoles.empty() || !_text.colorZones.empty();
  }

  // The list must not be empty, as the remainder would divide by zero. The callers see to that.
  int AnyOf(const std::vector<int>& pins) { return pins[_random() % pins.size()]; }

  /// Those whose band comes off.
  std::vector<int> FreePins(const State& state) {
    auto pins = _game.LivePins(state);
    std::erase_if(pins, [&](int pin) { return IsInVain(state, pin); });
    return pins;
  }
  // A tap was in vain if all bands together hold as many pins after it as before.
  bool IsInVain(const State& state, int pin) {
    auto count = [](const Solver::State& held) {
      std::size_t all = 0;
      for (auto& pins : held) all += pins.size();
      return all;
    };
    return count(_game.Tap(state, pin).held) == count(state.held);
  }

  /// He leaves a band alone that has just refused, as long as there are others.
  double CountSlips(bool looks) {
    double slips = 0;
    Solver solver(_level);
    auto state = _game.Start();
    while (!_game.IsWon(state) && !_game.IsLost(state)) {
      auto pins = _game.LivePins(state);
      // The shuffled order is the order in which he tries the pins until one gives way.
      std::shuffle(pins.begin(), pins.end(), _random);
      std::vector<int> refused;
      // The band on top of this pin lies beneath another band at one of its other pins.
      auto isBelow = [&](int pin) {
        int top = solver.TopBand(state.held, pin);
        return std::ranges::any_of(state.held[top],
                                   [&](int other) { return solver.TopBand(state.held, other) != top; });
      };
      if (looks) std::erase_if(pins, isBelow);
      auto hasRefused = [&](int pin) { return std::ranges::count(refused, solver.TopBand(state.held, pin)); };
      while (!pins.empty()) {
        auto pin = std::ranges::find_if_not(pins, hasRefused);
        // Once all remaining pins belong to bands that have refused, he tries them again
        // nevertheless.
        if (pin == pins.end()) pin = pins.begin();
        if (!IsInVain(state, *pin)) {
          state = _game.After(state, _game.Tap(state, *pin), false);
          break;
        }
        ++slips;
        // The band has to be noted before the pin is erased, which invalidates the iterator.
        refused.push_back(solver.TopBand(state.held, *pin));
        pins.erase(pin);
      }
      // A pin that gave way stays in the list, so an empty list means that nothing came off or
      // that the looking player saw nothing to touch. The loop would otherwise never end.
      if (pins.empty()) break;
    }
    return slips;
  }

  /// Who aims also waits for whatever travels.
  Result Play(const Choose& choose, bool aims) {
    Result result;
    _gems = 0;
    auto state = _game.Start();
    while (!_game.IsWon(state) && !_game.IsLost(state)) {
      auto free = FreePins(state);
      // The game is stuck. It counts as not won, and so as a full loss.
      if (free.empty()) return result;
      if (!aims && _weighs) result.choices += GivesAway(state, free);
      int pin = choose(state, free);
      auto answer = _game.Tap(state, pin);
      for (auto& flight : answer.throws) {
        // Draws from 0 to 999: a chance of 0.25 is met by 0 to 249, a chance of 1 by all, a chance
        // of 0 by none.
        auto happens = [&](double chance) { return static_cast<double>(_random() % 1000) < 1000 * chance; };
        bool isTaken = aims ? flight.isTaken >= 1 : happens(flight.isTaken),
             isInTime = aims || happens(flight.gateChance);
        // A band that is taken scores nothing, one that misses its gate's moment scores 1, and one
        // in time scores what the flight makes of it.
        result.bands += isTaken ? 0 : isInTime ? _game.ValueOf(flight) : 1;
        _gems |= flight.gems;
        // Needs the state before the tap, in which the targets of this throw aren't marked as hit
        // yet.
        Learn(state, flight);
      }
      state = _game.After(state, answer, true);
    }
    result.isWon = _game.IsWon(state);
    result.gems = _gems;
    return result;
  }

  double LossOf(const Result& result, int most) const {
    // A won game that falls short of the mark is lost as well. Otherwise missing gems cost up to
    // one half: with 3 of 4 gems the loss is 0.5 * 1 / 4 = 0.125.
    if (!result.isWon || result.bands < most) return 1;
    auto gems = static_cast<int>(_text.AllGems().size());
    return gems ? 0.5 * (gems - std::popcount(result.gems)) / gems : 0;
  }

  std::vector<int> GoodPins(const State& state, std::vector<int> pins) {
    std::erase_if(pins,
                  [&](int pin) { return !_game.CanWin(_game.After(state, _game.Tap(state, pin), true)); });
    return pins;
  }

  /// Whether some pin loses what another one keeps.
  bool GivesAway(const State& state, const std::vector<int>& free) {
    if (!_text.targets.empty()) {
      // With 2 good pins of 5 there is something to decide. With none or all 5 good the choice
      // doesn't matter.
      auto good = GoodPins(state, free).size();
      return good > 0 && good < free.size();
    }
    return std::ranges::any_of(free,
                               [&](int pin) { return _game.Loss(state, _game.Tap(state, pin), _gems) > 0; });
  }

  /// The hint shows a band with a pin that gives nothing away.
  std::vector<int> PinsOfShownBand(const State& state, const std::vector<int>& free) {
    auto good = GoodPins(state, free);
    if (good.empty()) return free;
    Solver solver(_level);
    auto pins = free;
    // The first good pin chooses the band, and its other free pins stay in even if they are bad.
    // That first pin remains, so the result isn't empty.
    std::erase_if(pins, [&](int pin) {
      return solver.TopBand(state.held, pin) != solver.TopBand(state.held, good[0]);
    });
    return pins;
  }

  void Learn(const State& state, const Throw& flight) {
    // Only targets that were still open count, so a throw at one already hit isn't remembered as a
    // success.
    if (flight.aimed & ~state.hit)
      _hit.insert({flight.band, flight.from, flight.over});
    else if (_game.PointsAtTarget(flight.band, _level.bands[flight.band].pins, state.hit))
      _missed.insert({flight.band, flight.from, flight.over, flight.stoppedBy});
  }
  bool HasMissed(const Throw& flight) const {
    return _missed.contains({flight.band, flight.from, flight.over, flight.stoppedBy});
  }
  /// Away from what has missed, and towards what has hit.
  int Remember(const State& state, const std::vector<int>& free) {
    std::vector<int> best;
    int most = -1000;
    for (int pin : free) {
      int worth = 0;
      auto answer = _game.Tap(state, pin);
      // Repeating a known miss weighs twice as much as spoiling a later throw.
      for (auto& flight : answer.throws) worth -= 10 * HasMissed(flight);
      for (int band = 0; band < std::ssize(state.held); ++band) {
        const auto &before = state.held[band], &after = answer.held[band];
        if (after == before) continue;
        // A band on two pins can still leave in two directions. It is spoilt only if both are
        // known to miss.
        if (after.size() == 2)
          worth -= 5 * (HasMissed(_game.Fly(state.held, {band, after[0], after[1]})) &&
                        HasMissed(_game.Fly(state.held, {band, after[1], after[0]})));
        // Costs 5 if the band could still repeat its successful throw before this tap, and now
        // lacks one of the two pins for it.
        for (auto [hitter, from, over] : _hit)
          if (hitter == band && after.size() > 1 && std::ranges::count(before, from) &&
              std::ranges::count(before, over) &&
              !(std::ranges::count(after, from) && std::ranges::count(after, over)))
            worth -= 5;
      }
      // A better pin empties the list before it is added itself; equally good ones gather there
      // for a random pick.
      if (worth > most) best.clear(), most = worth;
      if (worth == most) best.push_back(pin);
    }
    return AnyOf(best);
  }

  Stakes::Attempts CountAttempts(int games, const std::function<Choose(int attempt)>& player) {
    std::vector<int> counts;
    for (int i = 0; i < games; ++i) {
      int attempt = 1;
      while (!Play(player(attempt), false).isWon && attempt < mostAttempts) ++attempt;
      counts.push_back(attempt);
    }
    std::ranges::sort(counts);
    // Of 60 sorted counts these are numbers 30 and 57, counted from 0, so at least one game is
    // required.
    return {counts[counts.size() / 2], counts[counts.size() * 95 / 100]};
  }

  const LevelText::Level& _text;
  // Built from the reference above it, as members are initialised in the order of their
  // declaration.
  const Level _level = Freeze(_text);
  ThrowingGame _game;
  // The fixed seed gives a level the same figures on every run, whichever thread measures it.
  std::mt19937 _random{1};
  bool _weighs = true;  // counts choices
  unsigned _gems = 0;   // of the game that is played
  std::set<std::array<int, 3>> _hit;
  std::set<std::array<int, 4>> _missed;
};

}  // namespace

double MeasureLoss(const LevelText::Level& text) {
  return Games(text).MeasureLoss(60);
}
Stakes MeasureStakes(const LevelText::Level& text) {
  return Games(text).Measure(60);
}

}  // namespace Vadirivu::VodavaVozazu::LevelTool
