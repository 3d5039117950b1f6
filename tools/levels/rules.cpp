#include "rules.h"

#include <map>
#include <numbers>
#include <set>

#include "board.h"

using ZoneText = Vadirivu::VodavaVozazu::LevelText::Zone;
using Vadirivu::VodavaVozazu::LevelFlags;

namespace {

// How far pins lie from the middle; the tubes reach 0.45 farther. A big board is zoomed and scrolled, a long
// one climbs.
constexpr Vec kScreen = {3.05, 4.55}, kBigBoard = {5.5, 8}, kLongBoard = {3.05, 14};
constexpr double kPinDistance = 1.1;       // two fingertips side by side
constexpr double kPassingDistance = 0.55;  // a tube clear of a pin that isn't its own
constexpr double kTubesTouch = 0.35;
constexpr int kBandsOnPin = 4, kHighestLayer = 5;
constexpr double kFlatCorner = 0.17, kFlatCrossing = 0.35;  // radians

/// The angle at which two lines cross.
std::optional<double> CrossingAngle(const Board::Line& a, const Board::Line& b) {
  const Vec along = a.to - a.from, across = b.to - b.from;
  const double turn = Cross(along, across);
  if (std::abs(turn) < 1e-9) return {};
  const double t = Cross(b.from - a.from, across) / turn, u = Cross(b.from - a.from, along) / turn;
  if (t < 0 || t > 1 || u < 0 || u > 1) return {};
  return std::asin(std::min(1.0, std::abs(turn) / Length(along) / Length(across)));
}

double Distance(const Board::Line& a, const Board::Line& b) {
  if (CrossingAngle(a, b)) return 0;
  return std::min({DistanceToSegment(a.from, b.from, b.to), DistanceToSegment(a.to, b.from, b.to),
                   DistanceToSegment(b.from, a.from, a.to), DistanceToSegment(b.to, a.from, a.to)});
}

/// How long the two lines run on top of each other.
double SharedLength(const Board::Line& a, const Board::Line& b) {
  const int steps = 40;
  int close = 0;
  for (int i = 0; i <= steps; ++i)
    close += DistanceToSegment(Mix(a.from, a.to, double(i) / steps), b.from, b.to) < 0.2;
  return Length(a.to - a.from) * close / steps;
}

/// Whether the band lies wholly within the other one.
bool IsInside(const Board::Rubber& rubber, const Board::Rubber& outer) {
  if (outer.points.size() < 3) return false;
  for (const auto& point : rubber.points)
    for (const auto& line : outer.lines)
      if (Cross(line.to - line.from, point.place - line.from) > 0) return false;
  return true;
}

bool IsOn(const Band& band, int pin) {
  return std::count(band.pins.begin(), band.pins.end(), pin);
}

/// How far the middle of a zone is from a place, less its own size.
double DistanceToZone(Vec place, const ZoneText& zone) {
  const Vec way = Turn(place - Vec{-zone.z, zone.y}, -zone.turn * std::numbers::pi / 180);
  return Length(
      {std::max(0.0, std::abs(way.x) - zone.size.x / 2), std::max(0.0, std::abs(way.y) - zone.size.y / 2)});
}

/// Whether a band can be thrown there: it flies from its last pin but one over its last.
bool CanReach(const Level& level, const Band& band, const ZoneText& zone) {
  for (int from : band.pins)
    for (int over : band.pins) {
      const Vec start = level.PinOf(over).place, way = Unit(start - level.PinOf(from).place);
      for (double d = 0; from != over && d < 12; d += 0.1)
        if (DistanceToZone(start + way * d, zone) < 0.1) return true;
    }
  return false;
}

class Check {
 public:
  explicit Check(const LevelText& text) : _text(text), _level(Freeze(text)), _board(_level, {}) {
    CheckNumbers();
    CheckPins();
    for (size_t i = 0; i < _level.bands.size(); ++i) {
      CheckBand(i);
      for (size_t j = 0; j < i; ++j) CheckBands(i, j);
    }
    CheckZones();
  }

  std::vector<std::string> complaints;

 private:
  void Say(const std::string& what, const char* kind, int a, int b = -1) {
    complaints.push_back(what + ": " + kind + " " + std::to_string(a) +
                         (b < 0 ? "" : " and " + std::to_string(b)));
  }

  /// What the saved form can hold.
  void CheckNumbers() {
    std::set<int> pins, bands;
    for (auto& pin : _text.pins) {
      if (pin.id < 0 || pin.id > 254 || !pins.insert(pin.id).second)
        Say("id out of range or given twice", "pin", pin.id);
      if (!pin.path.empty() && !pin.track.empty()) Say("moves by itself and can be dragged", "pin", pin.id);
      if (pin.path.size() == 1 || pin.track.size() == 1 || pin.track.size() > 2)
        Say("goes nowhere", "pin", pin.id);
    }
    for (auto& band : _text.bands) {
      if (band.id < 0 || band.id > 254 || !bands.insert(band.id).second)
        Say("id out of range or given twice", "band", band.id);
      if (band.collection < 0 || band.collection > 3) Say("unknown colour", "band", band.id);
      if (band.layer < 0 || band.layer > kHighestLayer) Say("too high a pile", "band", band.id);
      if (band.pins.size() < 2) Say("holds less than two pins", "band", band.id);
    }
  }

  Vec HalfSize() const {
    return Has(_text.flags, LevelFlags::Big)                            ? kBigBoard
           : Has(_text.flags, LevelFlags::Long) || !_text.parts.empty() ? kLongBoard
                                                                        : kScreen;
  }

  void CheckPins() {
    std::map<int, std::set<int>> layers;
    std::map<int, int> bands;
    for (const Band& band : _level.bands)
      for (int pin : band.pins) {
        if (!layers[pin].insert(band.layer).second) Say("two bands on one layer", "pin", pin);
        if (++bands[pin] == kBandsOnPin + 1) Say("too many bands", "pin", pin);
      }
    const Vec most = HalfSize();
    for (size_t i = 0; i < _text.pins.size(); ++i) {
      const auto& pin = _text.pins[i];
      const auto way = WayOf(pin);
      if (!bands[pin.id]) Say("without a band", "pin", pin.id);
      for (Vec place : way)
        if (std::abs(place.x) > most.x + 1e-6 || std::abs(place.y) > most.y + 1e-6) {
          Say("off the board", "pin", pin.id);
          break;
        }
      for (size_t j = 0; j < i; ++j)
        if (Distance(way, WayOf(_text.pins[j])) < kPinDistance - 1e-6)
          Say("too close to touch", "pins", _text.pins[j].id, pin.id);
    }
  }

  /// Pins that travel alike are compared at the same moment, all others wherever they come by.
  static double Distance(const std::vector<Vec>& a, const std::vector<Vec>& b) {
    double least = 1e9;
    if (a.size() > 2 && a.size() == b.size()) {
      for (size_t i = 0; i < a.size(); ++i) least = std::min(least, Length(a[i] - b[i]));
      return least;
    }
    for (size_t i = 0; i < a.size(); ++i)
      for (size_t j = 0; j < b.size(); ++j)
        least = std::min(least, ::Distance({a[i], a[std::min(i + 1, a.size() - 1)], 0, 0},
                                           {b[j], b[std::min(j + 1, b.size() - 1)], 0, 0}));
    return least;
  }

  bool Moves(int pin) const {
    for (auto& text : _text.pins)
      if (text.id == pin) return !text.path.empty();
    return false;
  }
  bool Moves(const Band& band) const {
    return std::any_of(band.pins.begin(), band.pins.end(), [&](int pin) { return Moves(pin); });
  }

  void CheckBand(int i) {
    const Band& band = _level.bands[i];
    const auto& points = _board.rubbers[i].points;
    for (size_t k = 0, n = points.size(); n > 2 && k < n; ++k) {
      const Vec before = points[k].place - points[(k + n - 1) % n].place,
                after = points[(k + 1) % n].place - points[k].place;
      if (std::atan2(-Cross(before, after), Dot(before, after)) < kFlatCorner)
        Say("no corner there", "band and pin", band.id, points[k].pin);
    }
    for (const auto& line : _board.rubbers[i].lines)
      for (const Pin& pin : _level.pins)
        if (!IsOn(band, pin.id) && !Moves(band) && !Moves(pin.id) &&
            DistanceToSegment(pin.place, line.from, line.to) < kPassingDistance)
          Say("passes too close", "band and pin", band.id, pin.id);
  }

  void CheckBands(int i, int j) {
    const Band &band = _level.bands[i], &other = _level.bands[j];
    for (const auto& a : _board.rubbers[i].lines)
      for (const auto& b : _board.rubbers[j].lines) {
        if (band.layer == other.layer && ::Distance(a, b) < kTubesTouch)
          Say("touch on one layer", "bands", other.id, band.id);
        const auto angle = CrossingAngle(a, b);
        if (Moves(band) || Moves(other)) continue;
        if (angle && *angle < kFlatCrossing && SharedLength(a, b) > 0.5)
          Say("cross too flat", "bands", other.id, band.id);
        else if (!angle && SharedLength(a, b) > 0.8)
          Say("hide each other", "bands", other.id, band.id);
      }
    const Band *inner = nullptr, *outer = nullptr;
    if (IsInside(_board.rubbers[i], _board.rubbers[j])) inner = &band, outer = &other;
    if (IsInside(_board.rubbers[j], _board.rubbers[i])) inner = &other, outer = &band;
    if (inner && inner->layer <= outer->layer) Say("inside but not higher", "bands", inner->id, outer->id);
  }

  void CheckZones() {
    auto isClear = [&](const ZoneText& zone) {
      for (const Pin& pin : _level.pins)
        if (DistanceToZone(pin.place, zone) < kPassingDistance) return false;
      return true;
    };
    auto canReach = [&](const ZoneText& zone, int color) {
      for (const Band& band : _level.bands)
        if ((color < 0 || band.color == color) && CanReach(_level, band, zone)) return true;
      return false;
    };
    for (auto& zone : _text.colorZones) {
      if (!isClear(zone)) Say("lies under a pin", "colour zone", zone.id);
      if (!canReach(zone, zone.collection))
        Say("no band of its colour can be thrown there", "colour zone", zone.id);
    }
    for (auto& hole : _text.blackHoles) {
      if (!isClear(hole)) Say("lies under a pin", "black hole", hole.id);
      if (!canReach(hole, -1)) Say("no band can be thrown there", "black hole", hole.id);
    }
  }

  const LevelText& _text;
  const Level _level;
  const Board _board;
};

}  // namespace

std::vector<std::string> Complaints(const LevelText& text) {
  return Check(text).complaints;
}

int CountCrossings(const Level& level) {
  const Board board(level, {});
  int count = 0;
  for (size_t i = 0; i < level.bands.size(); ++i)
    for (size_t j = 0; j < i; ++j)
      for (const auto& a : board.rubbers[i].lines)
        for (const auto& b : board.rubbers[j].lines) count += CrossingAngle(a, b).has_value();
  return count;
}
