/*
 * Writes boards as a sheet of pictures in SVG, several to a row, with name and caption beneath.
 * Each level is laid out at rest by the rules of the game, and its parts are written from back to
 * front, since later shapes cover earlier ones. All shapes are given in units of the board; nested
 * groups move and scale them into their cell. World places pass through one operator or are
 * negated by hand, because both axes run the other way on the page.
 */
#include "picture.h"

#include <algorithm>
#include <sstream>

#include "board.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

namespace {

/// Where a place is on the page, on which x goes to the right and y down.
std::ostream& operator<<(std::ostream& out, const Vector2& place) {
  // Both signs change here, so a place that is written through this operator must not be negated
  // before. The blank between the numbers suits paths as well as `translate`.
  return out << -place.x << ' ' << -place.y;
}

// The colours of one band, drawn as three strokes of decreasing width on the same path.
struct Look {
  const char *tube, *edge, *shine;
};
// Indexed by the colour of a band or the collection of a zone without a check, so both must be
// from 0 to 3.
constexpr Look looks[] = {{"#ff5470", "#b8254a", "#ffb3c0"},
                          {"#ffc531", "#b97a00", "#fff0b8"},
                          {"#3fce7c", "#14804a", "#b9f5cf"},
                          {"#3f9bff", "#1a56b0", "#bcdcff"}};

/// The band's outline: straight from pin to pin, round every pin on its outer side.
std::string Outline(const Board::Rubber& rubber) {
  std::ostringstream path;
  for (std::size_t i = 0; i < rubber.lines.size(); ++i) {
    // The last line is followed by the first, so the outline closes round the first pin too.
    auto &line = rubber.lines[i], &next = rubber.lines[(i + 1) % rubber.lines.size()];
    // After an arc the pen already stands at the start of the next line, so the "L" to that place
    // adds no length. The flags "0 1" choose the short arc, clockwise on the page, which is the
    // outer side only as long as the lines keep their winding order.
    path << (i ? "L" : "M") << line.from << "L" << line.to << "A.3 .3 0 0 1 " << next.from;
  }
  return path.str() + "Z";
}

// `look` is put into the tag as it is, and so has to consist of complete attributes in single
// quotes.
void DrawWay(std::ostream& out, const std::vector<Vector2>& way, bool isClosed, const char* look) {
  out << "<path d='";
  for (std::size_t i = 0; i < way.size(); ++i) out << (i ? 'L' : 'M') << way[i];
  out << (isClosed ? "Z" : "") << "' fill='none' stroke-linecap='round' " << look << "/>";
}

// The rectangle lies round the origin, so that it turns about its own middle before it is moved.
// The rounding is a share of the shorter side: for 2 by 1, 0.5 gives a radius of 0.5 and fully
// round ends.
void DrawZone(std::ostream& out, const LevelText::Zone& zone, const char* fill, float rounding) {
  out << "<rect transform='translate(" << Vector2(zone.z, zone.y) << ") rotate(" << -zone.turn << ")' x='"
      << -zone.size.x / 2 << "' y='" << -zone.size.y / 2 << "' width='" << zone.size.x << "' height='"
      << zone.size.y << "' rx='" << std::min(zone.size.x, zone.size.y) * rounding << "' fill='" << fill
      << "' fill-opacity='.8'/>";
}

// Both shapes are drawn with a radius of 1 and scaled afterwards. The ring reaches it with its
// stroke: 0.72 + 0.56 / 2 = 1. Anything but a ring becomes a star.
void DrawTarget(std::ostream& out, Vector2 place, LevelText::TargetKind kind, float radius) {
  out << "<g transform='translate(" << place << ") scale(" << radius << ")'>";
  if (kind == LevelText::TargetKind::Ring)
    out << "<g fill='none'><circle r='.72' stroke='#fff' stroke-width='.56'/>"
           "<circle r='.72' stroke='#10b9c6' stroke-width='.38' stroke-dasharray='.9 .23'/></g>";
  else
    out << "<path d='M0-1L.29-.4.95-.31.47.15.59.81 0 .5-.59.81-.47.15-.95-.31-.29-.4Z' "
           "fill='#ffb415' stroke='#fff' stroke-width='.2'/>";
  out << "</g>";
}

void DrawGate(std::ostream& out, const LevelText::Gate& gate) {
  out << "<g transform='translate(" << Vector2(gate.z, gate.y) << ") rotate(" << -gate.turn
      << ")'><rect x='-1.15' y='-.5' width='2.3' height='1' rx='.2' fill='"
      << (gate.change < 0 ? "#b52c60" : "#17bfd0")
      << "'/><text y='.27' font-family='DejaVu Sans' font-size='.75' font-weight='bold' fill='#fff' "
         "text-anchor='middle'>"
      << (gate.change < 0 ? "" : "+") << gate.change << "</text></g>";
}

/// The colours of pins that belong together.
constexpr const char* groups[] = {"#fff",    "#ffa53d", "#ff6fc4", "#4fdcf2", "#a678ff",
                                  "#4fd07a", "#b4e344", "#ff7650", "#5a9dff", "#ffd83f"};

constexpr Vector2 screen{3.6f, 5.1f};  // half of it

/// The part of the world that the picture shows: the screen, or more when the level is larger.
Vector2 HalfSizeOf(const LevelText::Level& text) {
  // Starts with the screen, so a small level isn't enlarged. The picture stays centred on the
  // origin: something far out on one side widens both.
  Vector2 half = screen;
  auto hold = [&](Vector2 place, float margin) { half = glm::max(half, glm::abs(place) + margin); };
  for (auto& pin : text.pins)
    for (Vector2 place : WayOf(pin)) hold(place, 0.55f);
  for (auto& target : text.targets) hold({target.z, target.y}, 0.7f);
  for (auto& gate : text.gates) hold({gate.z, gate.y}, 0.9f);
  for (auto* zones : {&text.colorZones, &text.blackHoles})
    for (auto& zone : *zones) hold({zone.z, zone.y}, std::max(zone.size.x, zone.size.y) / 2);
  return half;
}

void DrawBoard(std::ostream& out, const LevelText::Level& text) {
  Level level = Freeze(text);
  Vector2 half = HalfSizeOf(text);
  // The smaller ratio makes both directions fit. It is 1 for a level within the screen, and 0.5
  // for one that is twice as high.
  out << "<g transform='scale(" << std::min(screen.x / half.x, screen.y / half.y) << ")'><rect x='" << -half.x
      << "' y='" << -half.y << "' width='" << 2 * half.x << "' height='" << 2 * half.y
      << "' rx='.5' fill='#e9eef8'/>";
  for (auto& zone : text.colorZones) DrawZone(out, zone, looks[zone.collection].tube, 0.15f);
  for (auto& hole : text.blackHoles) DrawZone(out, hole, "#1b1440", 0.5f);
  for (auto& gate : text.gates) DrawGate(out, gate);
  for (auto& gem : text.AllGems())
    out << "<path transform='translate(" << OnBoard(gem)
        << ")' d='M-.22-.35H.22L.45-.08 0 .4-.45-.08Z' fill='#ff4f9a' stroke='#fff' stroke-width='.08'/>";
  for (auto& target : text.targets) {
    // A target on a track is shown at the track's beginning, with the track as a straight bar
    // behind it.
    if (target.track.size() > 1)
      DrawWay(out, {OnBoard(target.track.front()), OnBoard(target.track.back())}, false,
              "stroke='#b9c8e6' stroke-width='.8'");
    DrawTarget(out, target.track.empty() ? Vector2(target.z, target.y) : OnBoard(target.track.front()),
               target.kind, 0.65f);
  }
  for (auto& pin : text.pins) {
    if (!pin.path.empty())
      DrawWay(out, WayOf(pin), pin.isClosed,
              "stroke='#9fb0cf' stroke-width='.12' stroke-dasharray='.02 .25'");
    if (!pin.track.empty()) DrawWay(out, WayOf(pin), false, "stroke='#c9d3e6' stroke-width='.7'");
  }
  // Wide discs beneath the bands. The heads of the pins follow after the bands, so that a pin
  // stays visible through whatever lies on it.
  for (auto& pin : level.pins)
    out << "<circle cx='" << -pin.place.x << "' cy='" << -pin.place.y << "' r='.26' fill='#c3cde0'/>";
  // Nothing is tapped, so the bands appear as they lie at the start.
  Board board(level);
  std::vector<std::pair<int, int>> order;  // lowest layer first
  for (std::size_t i = 0; i < level.bands.size(); ++i) order.emplace_back(level.bands[i].layer, i);
  // Bands of the same layer are sorted by their index, which keeps the picture the same on every
  // run.
  std::ranges::sort(order);
  for (auto [layer, i] : order) {
    const Look& look = looks[level.bands[i].color];
    // Left open at the end, so that the four strokes can add their own attributes: shadow, edge,
    // tube and shine. The widest comes first; of the edge (0.34 - 0.25) / 2 = 0.045 shows on
    // either side of the tube.
    std::string d = "<path d='" + Outline(board.rubbers[i]) + "' fill='none' ";
    out << d << "transform='translate(.05 .1)' stroke='#223' stroke-opacity='.22' stroke-width='.36'/>" << d
        << "stroke='" << look.edge << "' stroke-width='.34'/>" << d << "stroke='" << look.tube
        << "' stroke-width='.25'/>" << d << "transform='translate(-.02 -.04)' stroke='" << look.shine
        << "' stroke-width='.06'/>";
  }
  for (std::size_t i = 0; i < level.pins.size(); ++i) {
    Vector2 place = level.pins[i].place;
    // Group and lock are read from the text and the place from the frozen level, so both must list
    // their pins in the same order.
    int group = text.pins[i].group;
    out << "<circle cx='" << -place.x << "' cy='" << -place.y << "' r='" << (group ? .26 : .15) << "' fill='"
        << groups[std::clamp(group, 0, 9)] << "' stroke='#7d8aa5' stroke-width='.05'/>";
    if (text.pins[i].lock != LevelText::TargetKind::None) DrawTarget(out, place, text.pins[i].lock, 0.42f);
  }
  out << "</g>";
}

}  // namespace

// Needs at least one column, as the number of columns is a divisor.
std::string DrawSheet(const std::vector<Picture>& pictures, int columns) {
  // A cell leaves 0.25 at either side of a screen 7.2 wide, 0.1 above and below its height of
  // 10.2, and a strip of 1.2 for the two lines of text.
  constexpr double unit = 40, cellWidth = 7.7, boardHeight = 10.4, cellHeight = boardHeight + 1.2;
  // Rounds up, so that a last row that isn't full still gets its space: 7 pictures in 3 columns
  // need (7 + 2) / 3 = 3 rows.
  int count = static_cast<int>(pictures.size()), rows = (count + columns - 1) / columns;
  double width = columns * cellWidth, height = rows * cellHeight;
  std::ostringstream out;
  out << "<svg xmlns='http://www.w3.org/2000/svg' width='" << width * unit << "' height='" << height * unit
      << "' viewBox='0 0 " << width << ' ' << height
      << "' stroke-linejoin='round'><rect width='100%' height='100%' fill='#fff'/>";
  for (int i = 0; i < count; ++i) {
    // The middle of the board. `i / columns` has to stay a division of integers, as it is the row:
    // picture 4 of 3 columns stands at x = 1.5 * 7.7 = 11.55 and y = 11.6 + 5.2 = 16.8.
    double x = (i % columns + 0.5) * cellWidth, y = i / columns * cellHeight + boardHeight / 2;
    out << "<g transform='translate(" << x << ' ' << y << ")'>";
    DrawBoard(out, pictures[i].level);
    // Lies outside the group that `DrawBoard` scales, so the text has the same size under large
    // levels. Its heights count from the middle of the board, whose space ends at 5.2.
    out << "<text y='5.65' font-family='DejaVu Sans' font-size='.42' font-weight='bold' text-anchor='middle'>"
        << pictures[i].level.name << "</text><text y='6.12' font-family='DejaVu Sans' font-size='.34' "
        << "fill='#566' text-anchor='middle'>" << pictures[i].caption << "</text></g>";
  }
  out << "</svg>\n";
  return out.str();
}

}  // namespace Vadirivu::VodavaVozazu::LevelTool
