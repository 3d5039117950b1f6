/*
 * Works out what can still be won on a board of pins, bands, targets and zones. The constructor
 * first gathers which throws reach which targets, and the search then draws on these shots. A
 * state is made of bit masks, the pins that each band still holds and the targets hit; the search
 * goes from state to state, pin by pin where pins form groups, else band by band. The outlines of
 * bands decide which one lies under another, and bands on the same level cut flights short.
 * Answers are remembered, so they hold only for an unchanged board.
 */
#include "puzzle/level/foresight.h"

#include <algorithm>
#include <bit>
#include <set>

namespace Vadirivu::VodavaVozazu {

using Rules::Cross, Rules::Line;

namespace {

constexpr float tubeDistance = 0.3f;  // from the middle of a pin to the middle of a band round it

/// The corners of the smallest convex outline, counterclockwise.
std::vector<Vector2> Hull(std::vector<Vector2> places) {
  // Goes through the sorted places from left to right for one side, then back for the other. Each
  // side drops its last corner, with which the other begins; so a lone place gives an empty hull,
  // and two places give both. Needs at least one place, since pop_back runs in any case.
  std::ranges::sort(places, [](auto& a, auto& b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
  std::vector<Vector2> hull;
  for (int side = 0; side < 2; ++side) {
    auto start = hull.size();
    for (auto& place : places) {
      // A turn to the right, or none at all, drops the corner: of (0, 0), (1, 0) and (2, 0) the
      // middle one goes.
      while (hull.size() >= start + 2 && Cross(hull.back() - hull.end()[-2], place - hull.back()) <= 0)
        hull.pop_back();
      hull.push_back(place);
    }
    hull.pop_back();
    std::ranges::reverse(places);
  }
  return hull;
}

/// What of a line lies within a convex outline.
float LengthWithin(const std::vector<Vector2>& outline, const Line& line) {
  // Cuts the line, taken as 0 to 1, by one edge after another. Inside is to the left of each, so
  // the outline has to run counterclockwise. In a square from (0, 0) to (2, 2), a line from (-1,
  // 1) to (3, 1) keeps 0.25 to 0.75, which gives 0.5 * 4 = 2.
  float from = 0, to = 1;
  Vector2 along = line.to - line.from;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    Vector2 edge = outline[(i + 1) % outline.size()] - outline[i];
    float start = Cross(edge, line.from - outline[i]), change = Cross(edge, along);
    // Parallel to the edge, so it lies wholly on one side, and there is no crossing to divide for.
    if (std::abs(change) < 1e-6f) {
      if (start < 0) return 0;
    } else if (change > 0) {
      from = std::max(from, -start / change);
    } else {
      to = std::min(to, -start / change);
    }
  }
  return std::max(to - from, 0.f) * glm::length(along);
}

bool Holds(std::uint32_t held, std::size_t hold) {
  return held >> hold & 1;
}

}  // namespace

// The flight ends where the ring first touches the target, not at its middle. A target behind
// `last`, out of reach or too far beside the way gives none. Were `touch` 0.5 and the target 3
// ahead and 0.3 beside, the length would be 3 - 0.4 = 2.6. An accuracy of at most 1 keeps the root
// real.
std::optional<Rules::Flight> WayTo(Vector2 target, Vector2 before, Vector2 last, float accuracy) {
  auto flight = Rules::Throw(before, last);
  constexpr float touch = Rules::ringRadius + Rules::targetRadius;
  float along = glm::dot(target - last, flight.direction),
        beside = std::abs(Cross(flight.direction, target - last));
  if (along <= 0 || along >= flight.length || beside >= accuracy * touch) return {};
  flight.length = std::max(along - std::sqrt(touch * touch - beside * beside), 0.f);
  return flight;
}

Foresight::Foresight(Board board) : _board(std::move(board)) {
  for (auto& pin : _board.pins) _hasGroups |= pin.group >= 0;
  // One bit for each pin: three give (1 << 3) - 1 = 0b111. A mask has 32 bits, so a band must have
  // fewer than 32 pins, and a board no more than 32 targets.
  for (auto& band : _board.bands) _start.held.push_back((1u << band.holds.size()) - 1);
  // Throws that might just miss only count for a target that has no others.
  for (float accuracy : {surely, 1.f}) {
    // Taken before this pass adds its own shots, so a target that is new to it gets shots from all
    // bands and not just from the first.
    std::uint32_t seen = 0;
    for (auto& shots : _shots)
      for (auto& shot : shots) seen |= 1u << shot.target;
    _shots.resize(_board.bands.size());
    for (std::size_t i = 0; i < _board.bands.size(); ++i)
      for (auto& shot : FindShots(_board.bands[i], accuracy))
        if (!Holds(seen, shot.target)) _shots[i].push_back(shot);
  }
}

// Tries each ordered pair of pins, as a ring flies from one over the other, with all places on
// their tracks and all places of the target. A shot without a flight is dropped.
std::vector<Foresight::Shot> Foresight::FindShots(const Band& band, float accuracy) const {
  std::vector<Shot> shots;
  auto places = [&](int hold) {
    auto& pin = _board.pins[band.holds[hold].pin];
    // The present place has to come first, as `isNow` below relies on it.
    std::vector all{pin.place};
    all.insert(all.end(), pin.track.begin(), pin.track.end());
    return all;
  };
  int count = static_cast<int>(band.holds.size());
  for (int from = 0; from < count; ++from)
    for (int over = 0; over < count; ++over)
      for (int target = 0; from != over && target < std::ssize(_board.targets); ++target) {
        Shot shot{from, over, target};
        bool isNow = true;  // the first of all places is where everything stands
        for (auto& end : places(from))
          for (auto& start : places(over))
            for (auto& place : _board.targets[target].places) {
              if (auto flight = WayTo(place, end, start, accuracy)) shot.flights.push_back({*flight, isNow});
              // Cleared even if the first combination gave no flight, or a later one would pass
              // for the present.
              isNow = false;
            }
        if (!shot.flights.empty()) shots.push_back(std::move(shot));
      }
  return shots;
}

/// Round its pins, or all places to which they travel.
std::vector<Vector2> Foresight::OutlineOf(int band, std::uint32_t held) const {
  std::vector<Vector2> places;
  auto& holds = _board.bands[band].holds;
  for (std::size_t i = 0; i < holds.size(); ++i) {
    if (!Holds(held, i)) continue;
    auto& pin = _board.pins[holds[i].pin];
    places.push_back(pin.place);
    places.insert(places.end(), pin.way.begin(), pin.way.end());
  }
  auto hull = Hull(std::move(places));
  std::vector<Vector2> outline;
  // Each edge of the hull moves outward, which makes two corners of it and cuts off the angles
  // between. Pins at (0, 0) and (2, 0) give a rectangle with y from -0.3 to 0.3. A single place
  // has no edge, and the outline stays empty.
  for (std::size_t i = 0; hull.size() > 1 && i < hull.size(); ++i) {
    Vector2 from = hull[i], to = hull[(i + 1) % hull.size()], way = Engine::Normalized(to - from);
    Vector2 outside = Vector2(way.y, -way.x) * tubeDistance;
    outline.push_back(from + outside);
    outline.push_back(to + outside);
  }
  return outline;
}

std::vector<Line> Foresight::LinesOf(int band, std::uint32_t held) const {
  auto outline = OutlineOf(band, held);
  std::vector<Line> lines;
  // By twos: the edges left out are the cut corners between the straight runs.
  for (std::size_t i = 0; i < outline.size(); i += 2) lines.push_back({outline[i], outline[i + 1]});
  return lines;
}

/// The band sweeps over all that it encloses, in whichever order it lets go of its pins.
bool Foresight::Catches(int band, std::uint32_t held, int higher, std::uint32_t heldHigher) const {
  // The answer hangs on these four values and the board, not on what has been hit, so one entry
  // serves many states.
  auto [known, isNew] = _catches.try_emplace(
      {static_cast<std::uint32_t>(band), held, static_cast<std::uint32_t>(higher), heldHigher});
  if (!isNew) return known->second;
  auto &own = _board.bands[band].holds, &others = _board.bands[higher].holds;
  bool travels = false;
  for (std::size_t j = 0; j < others.size(); ++j) {
    if (!Holds(heldHigher, j)) continue;
    travels |= !_board.pins[others[j].pin].way.empty();
    // One shared pin is enough: there the higher band lies over the lower one.
    for (std::size_t i = 0; i < own.size(); ++i)
      if (Holds(held, i) && own[i].pin == others[j].pin) return known->second = true;
  }
  // A line that merely grazes the outline doesn't hold the band down.
  constexpr float tolerance = 0.1f;
  auto outline = OutlineOf(band, held);
  auto lines = LinesOf(higher, heldHigher);
  // Lines alone would miss a band that lies wholly within the higher one, as none of them need
  // cross it. That case counts only if the higher one travels.
  bool isMet =
      std::ranges::any_of(lines, [&](auto& line) { return LengthWithin(outline, line) > tolerance; });
  // One that travels sweeps over all that it encloses, too.
  if (travels && !outline.empty())
    isMet |= std::ranges::all_of(
        lines, [&](auto& line) { return Cross(line.to - line.from, outline[0] - line.from) > 0; });
  return known->second = isMet;
}

bool Foresight::IsLocked(const State& state, const Hold& hold) const {
  // A lock below 0 is either shut for good or no lock at all. From 0 on it names a kind of target,
  // and it stays shut until one of that kind is hit.
  if (hold.lock < 0) return hold.lock == Hold::never;
  for (std::size_t i = 0; i < _board.targets.size(); ++i)  // one hit opens all locks of its kind
    if (_board.targets[i].kind == hold.lock && Holds(state.hit, i)) return false;
  return true;
}

bool Foresight::IsUnderNone(const State& state, int band) const {
  // Bands up to 0.05 apart in height don't hold each other down. The margin leaves out the band
  // itself, too.
  for (int other = 0; other < std::ssize(_board.bands); ++other)
    if (state.held[other] && _board.bands[other].height > _board.bands[band].height + 0.05f &&
        Catches(band, state.held[band], other, state.held[other]))
      return false;
  return true;
}

/// It may be locked on one pin: that is the one over which it flies off.
bool Foresight::CanLeave(const State& state, int band) const {
  auto& holds = _board.bands[band].holds;
  int locked = 0;
  for (std::size_t i = 0; i < holds.size(); ++i)
    locked += Holds(state.held[band], i) && IsLocked(state, holds[i]);
  return locked < 2 && IsUnderNone(state, band);
}

bool Foresight::ComesOff(int band) const {
  return CanLeave(_start, band);
}

/// Until it bounces.
float Foresight::LengthOf(const State& state, int band, const Rules::Flight& flight) const {
  // Bands that are gone have a mask of 0 and can't turn the ring back, nor can its own. Of the
  // others on its level the nearest counts.
  float length = flight.length;
  for (int other = 0; other < std::ssize(_board.bands); ++other)
    if (other != band && state.held[other] &&
        Rules::IsLevel(_board.bands[other].height, _board.bands[band].height))
      for (auto& line : LinesOf(other, state.held[other]))
        length = std::min(length, Rules::Bounces(flight, line).value_or(length));
  return length;
}
// The flights of shots end at the target, so what lies behind it doesn't matter. Comparing floats
// with == works here, because LengthOf hands back the same value unless it has found a shorter
// one.
bool Foresight::IsClear(const State& state, int band, const Rules::Flight& flight) const {
  return std::ranges::none_of(_board.zones,
                              [&](auto& zone) { return Rules::Enters(flight, zone.field).has_value(); }) &&
         LengthOf(state, band, flight) == flight.length;
}

// One bit for each target that the throw reaches and that isn't hit yet. With `aims`, pins and
// targets may be at any of their places; without it only the present ones count.
std::uint32_t Foresight::HitsOf(const State& state, int band, int from, int over, bool aims) const {
  std::uint32_t hits = 0;
  for (auto& shot : _shots[band])
    if (shot.from == from && shot.over == over && !Holds(state.hit, shot.target) &&
        std::ranges::any_of(shot.flights, [&](auto& flight) {
          return (aims || flight.isNow) && IsClear(state, band, flight);
        }))
      hits |= 1u << shot.target;
  return hits;
}

// Whether a throw could reach the target, whatever stands between. Shots know the `track` of a pin
// but not its `way`, so a single travelling pin makes the answer yes for all targets.
bool Foresight::IsInLine(int target) const {
  bool travels = std::ranges::any_of(_board.pins, [](auto& pin) { return !pin.way.empty(); });  // it may come
  return travels || std::ranges::any_of(_shots, [=](auto& shots) {
           return std::ranges::count(shots, target, &Shot::target);
         });
}

bool Foresight::PointsAt(int band, int target) const {
  // At the start all pins are held, so two bits mean just the holds 0 and 1. Both directions are
  // tried.
  if (std::popcount(_start.held[band]) != 2) return false;
  return (HitsOf(_start, band, 0, 1, false) | HitsOf(_start, band, 1, 0, false)) >> target & 1;
}

/// So do the highest bands on all other pins of its group. What is left on one pin flies.
Foresight::State Foresight::After(const State& state, int band, int hold) const {
  // Who lets go is judged by the state before the touch, so a band that is uncovered only now
  // doesn't come along.
  std::vector<std::pair<int, int>> released{{band, hold}};
  int pin = _board.bands[band].holds[hold].pin, group = _board.pins[pin].group;
  for (int other = 0; group >= 0 && other < std::ssize(_board.bands); ++other) {
    auto& holds = _board.bands[other].holds;
    for (int i = 0; i < std::ssize(holds); ++i)
      if (Holds(state.held[other], i) && holds[i].pin != pin && _board.pins[holds[i].pin].group == group &&
          !IsLocked(state, holds[i]) && IsUnderNone(state, other))
        released.emplace_back(other, i);
  }
  State next = state;
  for (auto [from, i] : released) next.held[from] &= ~(1u << i);
  // All rings that fly leave the board before hits are looked for, or they would stop one another.
  auto flying = next;
  for (auto [from, i] : released)
    if (std::popcount(next.held[from]) == 1) flying.held[from] = 0;
  // The pin left over has to be read from `next`, as `flying` has it cleared. When 0b11 loses hold
  // 0, 0b10 remains and countr_zero gives 1: a ring from 0 over 1. A band that lost all its pins
  // at once has no bit left and hits nothing.
  for (auto [from, i] : released)
    if (std::popcount(next.held[from]) == 1)
      flying.hit |= HitsOf(flying, from, i, std::countr_zero(next.held[from]), false);
  return flying;
}

bool Foresight::CanWin(const State& state) {
  constexpr std::size_t patience = 3000;
  // Counts each target for which some band still holds both pins of a shot, blocked or not. If
  // even this hopeful count falls short, no search is needed.
  std::uint32_t aimed = state.hit;
  for (std::size_t band = 0; band < _shots.size(); ++band)
    for (auto& shot : _shots[band])
      if (Holds(state.held[band], shot.from) && Holds(state.held[band], shot.over))
        aimed |= 1u << shot.target;
  if (std::popcount(aimed) < std::ssize(_board.targets)) return false;
  if (std::popcount(state.hit) == std::ssize(_board.targets)) return true;
  // Entered as lost before the search. Once more than 3000 states are remembered, new ones stay so
  // unsearched, which bounds the work; false can thus mean that the search gave up.
  auto [known, isNew] = _known.try_emplace(state, false);
  if (!isNew || _known.size() > patience) return known->second;
  return known->second = _hasGroups ? SearchPins(state) : SearchBands(state);
}

/// One touch after the other.
bool Foresight::SearchPins(const State& state) {
  // Each touch clears at least one bit, so the search ends. Locks are asked for pin by pin, since
  // a band can let go of one pin while it is locked on others.
  for (int band = 0; band < std::ssize(_board.bands); ++band) {
    auto& holds = _board.bands[band].holds;
    if (!state.held[band] || !IsUnderNone(state, band)) continue;
    for (int i = 0; i < std::ssize(holds); ++i)
      if (Holds(state.held[band], i) && !IsLocked(state, holds[i]) && CanWin(After(state, band, i)))
        return true;
  }
  return false;
}

/// Band after band, as nothing is gained by leaving one half. First all go that hit nothing any more: they could only be in the way.
bool Foresight::SearchBands(State state) {
  auto canServe = [&](int band) {
    return std::ranges::any_of(_shots[band], [&](auto& shot) {
      return Holds(state.held[band], shot.from) && Holds(state.held[band], shot.over) &&
             !Holds(state.hit, shot.target);
    });
  };
  int count = static_cast<int>(_board.bands.size());
  // Repeats until nothing changes, as a band that goes may uncover one that this round has already
  // passed.
  for (bool hasChanged = true; std::exchange(hasChanged, false);)
    for (int band = 0; band < count; ++band)
      if (state.held[band] && !canServe(band) && CanLeave(state, band))
        state.held[band] = 0, hasChanged = true;

  std::vector<int> wasted;
  for (int band = 0; band < count; ++band) {
    if (!state.held[band] || !CanLeave(state, band)) continue;
    // Remembered for the last attempt below, where it goes without a hit.
    wasted.push_back(band);
    auto& holds = _board.bands[band].holds;
    auto isLocked = [&](std::size_t except) {  // on some pin that it would have to leave
      for (std::size_t i = 0; i < holds.size(); ++i)
        if (i != except && Holds(state.held[band], i) && IsLocked(state, holds[i])) return true;
      return false;
    };
    auto next = state;
    next.held[band] = 0;
    std::set<std::uint32_t> tried;
    for (auto& shot : _shots[band]) {
      if (!Holds(state.held[band], shot.from) || !Holds(state.held[band], shot.over) || isLocked(shot.over))
        continue;
      auto hits = HitsOf(next, band, shot.from, shot.over, true);
      if (!hits || !tried.insert(hits).second) continue;
      next.hit = state.hit | hits;
      if (CanWin(next)) return true;
    }
  }
  // Tried last, when no hit has led to a win: a band thrown away may still free those beneath it.
  for (int band : wasted) {
    auto next = state;
    next.held[band] = 0;
    if (CanWin(next)) return true;
  }
  return false;
}

/// Of a ring that flies from there over there. What misses everything is saved.
int Foresight::WorthOf(const State& state, int band, int from, int over) const {
  auto& holds = _board.bands[band].holds;
  auto flight = Rules::Throw(_board.pins[holds[from].pin].place, _board.pins[holds[over].pin].place);
  flight.length = LengthOf(state, band, flight);
  int worth = 1;
  // Each zone that is entered shortens the flight to that point, so a later one counts only if the
  // ring meets it sooner.
  for (auto& zone : _board.zones)
    if (auto along = Rules::Enters(flight, zone.field)) {
      flight.length = *along;
      // A home zone gives 1 to a band of its colour and 0 to others. Elsewhere the change is added
      // to the ring itself: 2 makes 3, while -1 and -5 both make 0.
      worth = zone.home >= 0 ? zone.home == _board.bands[band].color : std::max(1 + zone.change, 0);
    }
  return worth;
}

// Takes the best of all pairs of pins still held, without regard to locks or to bands above. With
// fewer than two held it is 0.
int Foresight::BestWorth(const State& state, int band) const {
  int best = 0, count = static_cast<int>(_board.bands[band].holds.size());
  auto held = state.held[band];
  for (int from = 0; from < count; ++from)
    for (int over = 0; over < count; ++over)
      if (from != over && Holds(held, from) && Holds(held, over))
        best = std::max(best, WorthOf(state, band, from, over));
  return best;
}

int Foresight::BandsAfter(int band, int hold) const {
  // Throws change the number of bands through zones alone, so without any there is nothing to work
  // out.
  if (_board.zones.empty()) return 0;
  auto state = _start;
  state.held[band] &= ~(1u << hold);
  int bands = 0;
  if (std::popcount(state.held[band]) == 1) {
    // Clears the mask as it reads it: this band is in the air, and the sum below must not count it
    // again. When 0b11 loses hold 1, 0b01 remains, and the ring flies from 1 over 0.
    int over = std::countr_zero(std::exchange(state.held[band], 0));
    bands = WorthOf(state, band, hold, over);
  }
  // A hopeful sum: each band gets its best throw from the same state, as though the others stayed
  // where they are.
  for (int other = 0; other < std::ssize(_board.bands); ++other)
    if (state.held[other]) bands += BestWorth(state, other);
  return bands;
}

}  // namespace Vadirivu::VodavaVozazu
