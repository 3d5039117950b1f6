#pragma once

#include <map>
#include <set>
#include <vector>

#include "plan.h"

/// Whose lines a released band can catch on.
enum class CatchRule {
  Higher,  // those that lie higher
  Every,   // all, as if the board were flat
  Same     // those at its own height only
};

struct Tuning {
  // The slide of a released point, in units and seconds.
  double startSpeed = 5, maxSpeed = 16, acceleration = 40, threshold = 0.08;
  // The sweep that looks for lines ahead of it.
  double rayStep = 0.05, rayOffset = -0.1, hitOffset = 0.05, deviationOffset = 0.05;
  double lineRadius = 0.12;
  CatchRule catchRule = CatchRule::Higher;
  // A caught point goes home by itself.
  double returnDelay = 1, returnTime = 0.1;
  // How far the middle of the tube keeps from the middle of its pin.
  double bend = 0.3;
};

/// The board in motion: a tap releases a point, the point slides toward its neighbours, catches or arrives.
/// Time passes only in Step, so that the same taps always give the same game.
class Board {
 public:
  struct Point {
    int pin = 0;
    Vec place;
    bool active = true, sliding = false, stuck = false;
  };
  struct Line {
    Vec from, to;
    int fromPin = 0, toPin = 0;
  };
  struct Rubber {
    int layer = 0;
    std::vector<Point> points;             // in winding order, released ones last
    std::vector<Line> lines;               // as last drawn
    std::set<std::pair<int, int>> heldBy;  // band and pin of the points that are caught on this band

    int ActivePoints() const;
    bool IsSliding() const;
  };
  enum class TapResult { Nothing, Refused, Released };

  Board(const Level& level, const Tuning& tuning);

  /// Taps the topmost band on a pin.
  TapResult Tap(int pin, double frame = 1.0 / 60);
  /// The player touched a caught point and let go before it was home: it slides again from where it is.
  void LetGo(int band, int pin);
  void Step(double frame = 1.0 / 60);

  bool IsWon() const;
  bool IsAtRest() const;
  bool IsCovered(int band) const;
  /// The band that a tap on the pin would reach, or -1.
  int TopBand(int pin) const;

  struct Throw {
    int band, from, over;  // it flies away from the pin that it has left, over its last one
  };

  std::vector<Rubber> rubbers;
  std::vector<Throw> throws;
  int catches = 0;

 private:
  enum class Hold { None, OnPin, Locked, Stuck, Covered };
  struct Slide {
    int band, pin;
    double speed;
    bool ended = false;
  };
  struct Return {
    int band, pin;
    double timer;
    Vec from;
    bool moving = false;
  };
  struct Hit {
    int band = -1;
    Vec place;
  };

  Point* Find(int band, int pin);
  std::vector<std::pair<int, Hold>> Holds(int pin) const;
  void Advance(Slide& slide, double frame);
  void Arrive(int band, Point& point);
  void AdvanceReturns(double frame);
  void Place(int band, Point& point, Vec place);
  Hit Sweep(int band, int pin) const;
  bool Catches(const Rubber& line, const Rubber& swept) const;
  void Redraw(Rubber& rubber);

  const Level& _level;
  Tuning _tuning;
  std::map<int, std::vector<int>> _bandsOnPin;  // topmost first
  std::vector<Slide> _slides;
  std::vector<Return> _returns;
};
