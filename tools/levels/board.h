#pragma once

#include <map>

#include "plan.h"
#include "puzzle/rules/holds.h"
#include "puzzle/rules/slide.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

/// The board in motion, by the rules of the game: a tap releases a point, the point slides toward its
/// neighbours, is caught or arrives. Time passes only in `Step`, so that the same taps always give the same
/// game.
class Board {
 public:
  struct Point {
    int pin = 0;
    Vector3 place{0};
    bool isActive = true, isSliding = false, isStuck = false;
  };
  struct Line : Rules::Line {
    int band = 0, fromPin = 0, toPin = 0;
  };
  struct Rubber {
    float height = 0;
    std::vector<Point> points;  // in winding order, released ones last
    std::vector<Line> lines;    // as last drawn
    bool isLocked = false;      // by a point that is caught on it
    bool hasMoved = false;      // since it was drawn

    std::vector<Point*> ActivePoints();
    bool IsSliding() const;
  };

  explicit Board(const Level& level);

  /// Lets the topmost band on a pin go, unless something holds it.
  void Tap(int pin);
  void Step();
  bool IsAtRest() const { return _slides.empty(); }

  struct Throw {
    int band, from, over;  // it flies away from the pin that it has left, over its last one
  };

  std::vector<Rubber> rubbers;
  std::vector<Throw> throws;
  int catches = 0;

 private:
  struct Slide {
    int band, pin;
    float speed = Rules::SlideSpeed().startSpeed;
    bool hasEnded = false;
  };

  Point& Find(int band, int pin);
  std::vector<std::pair<int, Rules::ConnectionState>> StatesOn(int pin);
  bool IsCovered(int band);
  void Advance(Slide& slide);
  void Arrive(int band, int pin);
  Rules::Hit Sweep(int band, int pin);
  void Redraw(int band);

  std::map<int, std::vector<int>> _bandsOnPin;  // topmost first
  std::vector<Slide> _slides;
};

}  // namespace Vadirivu::VodavaVozazu::LevelTool
