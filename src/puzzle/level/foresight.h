#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "puzzle/rules/flight.h"

namespace Vadirivu::VodavaVozazu {

using Engine::Vector2;

constexpr float surely = 0.6f;
/// The way of a ring until it hits a target: it flies over the pin that it leaves last, away from the one before. Nothing when it
/// passes by. With an accuracy of 1 it may just touch.
std::optional<Rules::Flight> WayTo(Vector2 target, Vector2 before, Vector2 last, float accuracy = surely);

/// What comes of a touch on a board at rest, as somebody sees it who thinks before he lets go: which bands come off whole, and
/// which throw gives away a target that nothing else can hit. It knows neither the scene nor time.
///
///   Foresight foresight(board);
///   if (foresight.ComesOff(band) && foresight.IsWise(band, hold)) ...
class Foresight {
 public:
  struct Pin {
    Vector2 place{0};
    std::vector<Vector2> way;    // travels there by itself
    std::vector<Vector2> track;  // the player can drag it there
    int group = -1;              // of pins that let go together
  };
  /// A band on one of its pins. What locks it there is a kind of targets, or never opens.
  struct Hold {
    static constexpr int free = -1, never = -2;
    int pin = 0, lock = free;
  };
  struct Band {
    float height = 0;
    int color = -1;
    std::vector<Hold> holds;
  };
  struct Target {
    int kind = 0;
    std::vector<Vector2> places;  // more than one if the player can drag it
  };
  /// Takes rings, gives some, or is where those of one colour belong.
  struct Zone {
    Rules::Field field;
    int change = -1;  // to how many bands a ring is worth
    int home = -1;    // of this colour
  };
  /// Only what is still there.
  struct Board {
    std::vector<Pin> pins;
    std::vector<Band> bands;
    std::vector<Target> targets;
    std::vector<Zone> zones;
  };

  explicit Foresight(Board board);

  /// Pin after pin, without getting caught, wherever its pins and those above it have travelled.
  bool ComesOff(int band) const;
  /// All targets can still be hit, now or after the player has let go there.
  bool CanWin() { return CanWin(_start); }
  bool IsWise(int band, int hold) { return CanWin(After(_start, band, hold)); }
  /// How many bands the player can bring home after that. Where neither holes nor gates change it, nobody counts.
  int BandsAfter(int band, int hold) const;
  /// Some band has two pins left in line with it, whatever lies between.
  bool IsInLine(int target) const;
  /// One of its two throws would hit: only of a band on two pins.
  bool PointsAt(int band, int target) const;

 private:
  /// What each band still holds, by the places in its list, and which targets were hit.
  struct State {
    std::vector<std::uint32_t> held;
    std::uint32_t hit = 0;
    auto operator<=>(const State&) const = default;
  };
  struct Flight : Rules::Flight {
    bool isNow = false;  // without dragging anything
  };
  /// Over its last pin, away from the last but one.
  struct Shot {
    int from = 0, over = 0, target = 0;
    std::vector<Flight> flights;
  };

  std::vector<Shot> FindShots(const Band& band, float accuracy) const;
  std::vector<Vector2> OutlineOf(int band, std::uint32_t held) const;
  std::vector<Rules::Line> LinesOf(int band, std::uint32_t held) const;
  bool Catches(int band, std::uint32_t held, int higher, std::uint32_t heldHigher) const;
  bool IsLocked(const State& state, const Hold& hold) const;
  bool IsUnderNone(const State& state, int band) const;
  bool CanLeave(const State& state, int band) const;
  float LengthOf(const State& state, int band, const Rules::Flight& flight) const;
  bool IsClear(const State& state, int band, const Rules::Flight& flight) const;
  std::uint32_t HitsOf(const State& state, int band, int from, int over, bool aims) const;
  State After(const State& state, int band, int hold) const;
  bool CanWin(const State& state);
  bool SearchPins(const State& state);
  bool SearchBands(State state);
  int WorthOf(const State& state, int band, int from, int over) const;
  int BestWorth(const State& state, int band) const;

  Board _board;
  bool _hasGroups = false;
  State _start;
  std::vector<std::vector<Shot>> _shots;  // of each band, as if nothing was in the way
  std::map<State, bool> _known;
  mutable std::map<std::array<std::uint32_t, 4>, bool> _catches;
};

}  // namespace Vadirivu::VodavaVozazu
