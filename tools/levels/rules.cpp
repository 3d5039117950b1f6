/*
 * Measures a level as it stands at the start and puts what breaks the limits into words.
 * Complaints makes a Check, whose constructor does all the work: it freezes the text, builds a
 * Board from that, and then looks at numbers, pins, single bands, pairs of bands and zones. Each
 * step adds to one list, so a fault doesn't stop the later steps. Outlines come from the Board,
 * whose rubbers are read with the same index as the bands of the level. CountCrossings shares the
 * geometry but only counts.
 */
#include "rules.h"

#include <map>
#include <set>

#include "board.h"
#include "puzzle/rules/slide.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

namespace {

// How far pins lie from the middle; the tubes reach 0.45 farther. A big board is zoomed and scrolled, a long
// one climbs.
constexpr Vector2 screen{3.05f, 4.55f}, bigBoard{5.5f, 8}, longBoard{3.05f, 14}, severalBoards{7, 8.5f};
constexpr float pinDistance = 1.1f;       // two fingertips side by side
constexpr float passingDistance = 0.55f;  // a tube clear of a pin that isn't its own
// Holds only between bands on the same layer.
constexpr float tubesTouch = 0.35f;
constexpr int bandsOnPin = 4, highestLayer = 5;
constexpr float flatCorner = 0.17f, flatCrossing = 0.35f;  // radians

/// The angle at which two lines cross.
std::optional<float> CrossingAngle(const Line& a, const Line& b) {
  Vector2 along = a.to - a.from, across = b.to - b.from;
  float turn = Cross(along, across);
  // Parallel lines give no angle, even when they lie on each other; SharedLength finds those.
  if (std::abs(turn) < 1e-6f) return {};
  // How far along a and b the meeting point lies; outside 0 to 1 it is beyond the end of a line.
  float t = Cross(b.from - a.from, across) / turn, u = Cross(b.from - a.from, along) / turn;
  if (t < 0 || t > 1 || u < 0 || u > 1) return {};
  // The sine comes from the cross product, so the angle is at most a right one, whichever way the
  // lines run: (2, 0) and (1, 1) give 2 / 2 / 1.41 = 0.71, or 45 degrees. Rounding could lift the
  // sine above 1, where asin has no value.
  return std::asin(std::min(1.f, std::abs(turn) / glm::length(along) / glm::length(across)));
}

// Lines that don't cross are nearest to each other at an end of one of them, so four distances
// from ends are enough.
float Distance(const Line& a, const Line& b) {
  if (CrossingAngle(a, b)) return 0;
  return std::min({Distance(b, a.from), Distance(b, a.to), Distance(a, b.from), Distance(a, b.to)});
}

/// How long the two lines run on top of each other.
float SharedLength(const Line& a, const Line& b) {
  constexpr int steps = 40;
  int close = 0;
  for (int i = 0; i <= steps; ++i)
    close += Distance(b, glm::mix(a.from, a.to, static_cast<float>(i) / steps)) < 0.2f;
  return glm::length(a.to - a.from) * static_cast<float>(close) / steps;
}

/// Whether the band lies wholly within the other one.
bool IsInside(const Board::Rubber& rubber, const Board::Rubber& outer) {
  // Two points enclose nothing. The test below needs an outline that bulges outwards everywhere
  // and runs one way round, with its inside on the positive side of each line; a point right on a
  // line counts as inside.
  if (outer.points.size() < 3) return false;
  for (auto& point : rubber.points)
    for (auto& line : outer.lines)
      if (Cross(line.to - line.from, Rules::OnBoard(point.place) - line.from) < 0) return false;
  return true;
}

bool IsOn(const Band& band, int pin) {
  return std::ranges::count(band.pins, pin);
}

// Tries a throw from each pin of the band over each other one, in both directions: two pins make 2
// throws, four make 12. PinOf throws if the band names an unknown pin.
bool CanReach(const Level& level, const Band& band, const Rules::Field& field) {
  for (int from : band.pins)
    for (int over : band.pins)
      if (from != over && Enters(Rules::Throw(level.PinOf(from).place, level.PinOf(over).place), field))
        return true;
  return false;
}

class Check {
 public:
  explicit Check(const LevelText::Level& text) : _text(text), _level(Freeze(text)), _board(_level) {
    CheckNumbers();
    CheckPins();
    // With j below i each pair of bands is compared once.
    for (std::size_t i = 0; i < _level.bands.size(); ++i) {
      CheckBand(i);
      for (std::size_t j = 0; j < i; ++j) CheckBands(i, j);
    }
    CheckZones();
  }

  std::vector<std::string> complaints;

 private:
  // A negative b means that only one id is concerned.
  void Say(const std::string& what, const char* kind, int a, int b = -1) {
    complaints.push_back(what + ": " + kind + " " + std::to_string(a) +
                         (b < 0 ? "" : " and " + std::to_string(b)));
  }

  /// The limits of the saved form.
  void CheckNumbers() {
    std::set<int> pins, bands;
    for (auto& pin : _text.pins) {
      // The range comes first, so an id outside it is never put into the set. An insert that fails
      // means the id was there before.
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
      if (band.layer < 0 || band.layer > highestLayer) Say("too high a pile", "band", band.id);
      if (band.pins.size() < 2) Say("holds less than two pins", "band", band.id);
    }
  }

  // The first match wins: a level with parts gets the widest limits, whatever its flags say.
  Vector2 HalfSize() const {
    return !_text.parts.empty()                 ? severalBoards
           : Has(_text.flags, LevelFlags::Big)  ? bigBoard
           : Has(_text.flags, LevelFlags::Long) ? longBoard
                                                : screen;
  }

  void CheckPins() {
    std::map<int, std::set<int>> layers;
    std::map<int, int> bands;
    for (auto& band : _level.bands)
      for (int pin : band.pins) {
        // A band that names the same pin twice ends up here too, as its layer is already taken.
        if (!layers[pin].insert(band.layer).second) Say("two bands on one layer", "pin", pin);
        // Equality makes this speak once, at the fifth band, and stay silent at the sixth.
        if (++bands[pin] == bandsOnPin + 1) Say("too many bands", "pin", pin);
      }
    Vector2 most = HalfSize();
    for (std::size_t i = 0; i < _text.pins.size(); ++i) {
      const auto& pin = _text.pins[i];
      auto way = WayOf(pin);
      if (!bands[pin.id]) Say("without a band", "pin", pin.id);
      for (Vector2 place : way)
        if (std::abs(place.x) > most.x + 1e-4f || std::abs(place.y) > most.y + 1e-4f) {
          Say("off the board", "pin", pin.id);
          break;
        }
      for (std::size_t j = 0; j < i; ++j)
        if (LeastDistance(way, WayOf(_text.pins[j])) < pinDistance - 1e-4f)
          Say("too close to touch", "pins", _text.pins[j].id, pin.id);
    }
  }

  /// Pins that travel alike are compared at the same moment, all others wherever they come by.
  static float LeastDistance(const std::vector<Vector2>& a, const std::vector<Vector2>& b) {
    float least = 1e9f;
    // Tracks have only two places and are dragged independently of each other, so they take the
    // second way below, as do paths with different numbers of places.
    if (a.size() > 2 && a.size() == b.size()) {
      for (std::size_t i = 0; i < a.size(); ++i) least = std::min(least, glm::length(a[i] - b[i]));
      return least;
    }
    for (std::size_t i = 0; i < a.size(); ++i)
      for (std::size_t j = 0; j < b.size(); ++j)
        least = std::min(least, Distance({a[i], a[std::min(i + 1, a.size() - 1)]},
                                         {b[j], b[std::min(j + 1, b.size() - 1)]}));
    return least;
  }

  // Only a path counts as moving here. A pin on a track is treated as standing where its track
  // begins.
  bool Moves(int pin) const {
    for (auto& text : _text.pins)
      if (text.id == pin) return !text.path.empty();
    return false;
  }
  bool Moves(const Band& band) const {
    return std::ranges::any_of(band.pins, [&](int pin) { return Moves(pin); });
  }

  void CheckBand(int i) {
    const Band& band = _level.bands[i];
    const auto& points = _board.rubbers[i].points;
    // With two points there are no corners to judge. Adding n before the subtraction keeps the
    // unsigned index from going below zero: for k = 0 and n = 3 it gives 2.
    for (std::size_t k = 0, n = points.size(); n > 2 && k < n; ++k) {
      auto before = points[k].place - points[(k + n - 1) % n].place,
           after = points[(k + 1) % n].place - points[k].place;
      // The angle is the change of direction at the pin, so it is near 0 where the band runs
      // almost straight past. The limit is about 10 degrees.
      if (glm::radians(Rules::WindingAngle(before, after)) < flatCorner)
        Say("no corner there", "band and pin", band.id, points[k].pin);
    }
    for (auto& line : _board.rubbers[i].lines)
      for (auto& pin : _level.pins)
        if (!IsOn(band, pin.id) && !Moves(band) && !Moves(pin.id) &&
            Distance(line, pin.place) < passingDistance - 1e-4f)
          Say("passes too close", "band and pin", band.id, pin.id);
  }

  void CheckBands(int i, int j) {
    const Band &band = _level.bands[i], &other = _level.bands[j];
    for (auto& a : _board.rubbers[i].lines)
      for (auto& b : _board.rubbers[j].lines) {
        // Stands before the test for movement, so moving bands are compared as well, at their
        // places at the start.
        if (band.layer == other.layer && Distance(a, b) < tubesTouch)
          Say("touch on one layer", "bands", other.id, band.id);
        auto angle = CrossingAngle(a, b);
        if (Moves(band) || Moves(other)) continue;
        // A flat crossing is accepted if the lines stay close for no more than 0.5, as near their
        // ends. Lines that don't cross may run together a little longer, up to 0.8.
        if (angle && *angle < flatCrossing && SharedLength(a, b) > 0.5f)
          Say("cross too flat", "bands", other.id, band.id);
        else if (!angle && SharedLength(a, b) > 0.8f)
          Say("hide each other", "bands", other.id, band.id);
      }
    const Band *inner = nullptr, *outer = nullptr;
    if (IsInside(_board.rubbers[i], _board.rubbers[j])) inner = &band, outer = &other;
    if (IsInside(_board.rubbers[j], _board.rubbers[i])) inner = &other, outer = &band;
    // An inner band on layer 1 needs its outer one on layer 0; on equal layers it is reported.
    if (inner && inner->layer <= outer->layer) Say("inside but not higher", "bands", inner->id, outer->id);
  }

  void CheckZones() {
    auto isClear = [&](const Rules::Field& field) {
      for (auto& pin : _level.pins)
        if (DistanceToField(field, pin.place) < passingDistance) return false;
      return true;
    };
    // A negative colour stands for any band, which is how black holes ask.
    auto canReach = [&](const Rules::Field& field, int color) {
      for (auto& band : _level.bands)
        if ((color < 0 || band.color == color) && CanReach(_level, band, field)) return true;
      return false;
    };
    for (auto& zone : _text.colorZones) {
      auto field = FieldOf(zone, false);
      if (!isClear(field)) Say("lies under a pin", "colour zone", zone.id);
      if (!canReach(field, zone.collection))
        Say("no band of its colour can be thrown there", "colour zone", zone.id);
    }
    for (auto& hole : _text.blackHoles) {
      auto field = FieldOf(hole, true);
      if (!isClear(field)) Say("lies under a pin", "black hole", hole.id);
      if (!canReach(field, -1)) Say("no band can be thrown there", "black hole", hole.id);
      if (hole.size.x != hole.size.y) Say("isn't round, but swallows as if it were", "black hole", hole.id);
    }
  }

  // Only a reference, so the text must outlive the Check. The members are built in the order they
  // are declared in, and _board needs a finished _level.
  const LevelText::Level& _text;
  const Level _level;
  const Board _board;
};

}  // namespace

std::vector<std::string> Complaints(const LevelText::Level& text) {
  return Check(text).complaints;
}

// Counts pairs of lines, not pairs of bands: two long outlines laid as a plus cross 4 times.
// Parallel lines on top of each other add nothing.
int CountCrossings(const Level& level) {
  Board board(level);
  int count = 0;
  for (std::size_t i = 0; i < level.bands.size(); ++i)
    for (std::size_t j = 0; j < i; ++j)
      for (auto& a : board.rubbers[i].lines)
        for (auto& b : board.rubbers[j].lines) count += CrossingAngle(a, b).has_value();
  return count;
}

}  // namespace Vadirivu::VodavaVozazu::LevelTool
