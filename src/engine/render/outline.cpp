/*
 * Turns SVG path text into closed outlines, and outlines into triangles. `ReadOutlines` gives each
 * path to a fresh `PathReader`, whose `Read` hands one command after another to `Follow`; lines,
 * curves and arcs all end in `LineTo`, which stores the points. Pen, start and handle stay in
 * SVG's coordinates with y down, while stored points have y up. `Triangulate` numbers the points
 * of all outlines in sequence, so its indices fit only vertices laid out in that same order.
 */
#include "engine/render/outline.h"

// clang-format off: nobody could take epoxy after the other
#include <epoxy/gl.h>
#include <GL/glu.h>
// clang-format on

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <memory>
#include <numbers>

namespace Engine {

namespace {

/// Follows the commands of a path. Lower case counts from where the pen is.
class PathReader {
 public:
  explicit PathReader(std::string_view text) : _text(text) {}

  // Moves its result out, so a reader serves once. An unknown command, or a number before any
  // command, ends the loop and keeps what was read so far. Outlines of fewer than three points
  // enclose nothing and are dropped.
  std::vector<Outline> Read() {
    char command = 0;
    while (SkipSpace()) {
      if (std::isalpha(static_cast<unsigned char>(_text[0]))) {
        command = _text[0];
        _text.remove_prefix(1);
      } else if (command == 'M' || command == 'm') {
        // Further pairs after a move are lines: `M0 0 10 0 10 10` gives one outline of three
        // points.
        command = command == 'M' ? 'L' : 'l';
      }
      if (!Follow(command)) break;
    }
    std::erase_if(_outlines, [](auto& outline) { return outline.size() < 3; });
    return std::move(_outlines);
  }

 private:
  static constexpr int curveSteps = 8;

  bool SkipSpace() {
    _text.remove_prefix(std::min(_text.find_first_not_of(" ,\t\n\r"), _text.size()));
    return !_text.empty();
  }
  float Number() {
    SkipSpace();
    float value = 0;
    // Stops at the first character that can't continue the number, so `10-5` reads as 10 and then
    // -5.
    auto [end, error] = std::from_chars(_text.data(), _text.data() + _text.size(), value);
    if (error != std::errc()) _text = {};  // whatever that is, the path ends there
    _text.remove_prefix(static_cast<std::size_t>(_text.empty() ? 0 : end - _text.data()));
    return value;
  }
  Vector2 Point(bool isRelative) {
    // Declarators run in order; as two arguments of one call, y could be read before x.
    float x = Number(), y = Number();
    return isRelative ? _pen + Vector2(x, y) : Vector2(x, y);
  }

  void LineTo(const Vector2& to) {
    if (_outlines.empty()) _outlines.emplace_back();
    auto& outline = _outlines.back();
    _pen = to;
    Vector2 point(to.x, -to.y);
    // The pen has moved already, so leaving out a point too near the last one doesn't shift what
    // follows.
    if (outline.empty() || glm::distance(outline.back(), point) > 1e-4f) outline.push_back(point);
  }
  void CurveTo(const Vector2& b, const Vector2& c, const Vector2& d) {
    // A copy, since `LineTo` moves the pen at each step. The last step has t = 1 and lands on `d`.
    auto a = _pen;
    for (int i = 1; i <= curveSteps; ++i) {
      float t = static_cast<float>(i) / curveSteps, s = 1 - t;
      LineTo(a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t));
    }
    _handle = c;
  }
  void ArcTo(Vector2 radius, float degrees, bool isLarge, bool isClockwise, const Vector2& to);
  bool Follow(char command);

  std::string_view _text;
  std::vector<Outline> _outlines;
  Vector2 _pen{0}, _start{0}, _handle{0};
  char _last = 0;
};

/// From the two ends of an elliptic arc to its middle, as the SVG standard has it.
void PathReader::ArcTo(Vector2 radius, float degrees, bool isLarge, bool isClockwise, const Vector2& to) {
  if (radius.x == 0 || radius.y == 0 || to == _pen) return LineTo(to);
  float turn = glm::radians(degrees), cosine = std::cos(turn), sine = std::sin(turn);
  auto half = (_pen - to) / 2.f;
  Vector2 from(cosine * half.x + sine * half.y, cosine * half.y - sine * half.x);
  radius = glm::abs(radius);
  // `from` is half the chord in the ellipse's own axes. Radii too short to span it grow: a half
  // chord of 10 with radius 5 gives stretch 2 and radius 10.
  if (float stretch = glm::length(from / radius); stretch > 1) radius *= stretch;
  auto scaled = from / radius;
  float square = glm::dot(scaled, scaled);
  // From (0, 0) to (1, 1) with radius 1, a small clockwise arc has square 0.5 and offset 1, which
  // puts the centre at (0, 1) and makes the sweep a quarter turn. `max` keeps rounding from asking
  // for the root of a negative number.
  float offset = std::sqrt(std::max(1 / square - 1, 0.f)) * (isLarge == isClockwise ? -1.f : 1.f);
  auto middle = Vector2(scaled.y, -scaled.x) * offset;

  auto angleOf = [](const Vector2& v) { return std::atan2(v.y, v.x); };
  float start = angleOf(scaled - middle), sweep = angleOf(-scaled - middle) - start;
  constexpr float circle = 2 * std::numbers::pi_v<float>;
  // With y down, growing angles run clockwise. A sweep of the wrong sign is exchanged for the rest
  // of the circle.
  if (isClockwise && sweep < 0) sweep += circle;
  if (!isClockwise && sweep > 0) sweep -= circle;
  auto center = (_pen + to) / 2.f + Vector2(cosine * middle.x * radius.x - sine * middle.y * radius.y,
                                            sine * middle.x * radius.x + cosine * middle.y * radius.y);
  // At most a quarter radian a step: a quarter turn, 1.57, takes 7.
  int steps = std::max(static_cast<int>(std::ceil(std::abs(sweep) / 0.25f)), 1);
  for (int i = 1; i < steps; ++i) {
    float angle = start + sweep * static_cast<float>(i) / static_cast<float>(steps);
    auto point = Vector2(std::cos(angle), std::sin(angle)) * radius;
    LineTo(center + Vector2(cosine * point.x - sine * point.y, sine * point.x + cosine * point.y));
  }
  LineTo(to);
}

bool PathReader::Follow(char command) {
  bool isRelative = std::islower(static_cast<unsigned char>(command));
  char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command)));
  auto mirrored = [&](const char* after) {
    // Only a curve of the same sort leaves a handle to mirror: pen (10, 0) and handle (8, 2) give
    // (12, -2). Otherwise the pen itself serves.
    bool goesOn = std::string_view(after).find(_last) != std::string_view::npos;
    return goesOn ? 2.f * _pen - _handle : _pen;
  };
  switch (kind) {
    case 'M':
      _start = Point(isRelative);
      _outlines.emplace_back();
      LineTo(_start);
      break;
    case 'L':
      LineTo(Point(isRelative));
      break;
    case 'H':
      LineTo({Number() + (isRelative ? _pen.x : 0), _pen.y});
      break;
    case 'V':
      LineTo({_pen.x, Number() + (isRelative ? _pen.y : 0)});
      break;
    case 'C':
    case 'S': {
      auto b = kind == 'S' ? mirrored("CS") : Point(isRelative);
      auto c = Point(isRelative), d = Point(isRelative);
      CurveTo(b, c, d);
      break;
    }
    case 'Q':
    case 'T': {
      auto handle = kind == 'T' ? mirrored("QT") : Point(isRelative), to = Point(isRelative);
      // The same curve as a cubic, with handles two thirds of the way from each end to the single
      // one. `CurveTo` leaves its own handle behind, so the next line stores the one that `T`
      // mirrors.
      CurveTo(glm::mix(_pen, handle, 2 / 3.f), glm::mix(to, handle, 2 / 3.f), to);
      _handle = handle;
      break;
    }
    case 'A': {
      Vector2 radius(Number(), 0);
      radius.y = Number();
      float degrees = Number();
      bool isLarge = Number() != 0, isClockwise = Number() != 0;
      ArcTo(radius, degrees, isLarge, isClockwise, Point(isRelative));
      break;
    }
    case 'Z':
      // A line drawn back to the start would repeat the first point, which an outline leaves out.
      if (auto& outline = _outlines.back();
          outline.size() > 1 && glm::distance(outline.front(), outline.back()) < 1e-4f)
        outline.pop_back();
      _pen = _start;
      break;
    default:
      return false;
  }
  _last = kind;
  return true;
}

}  // namespace

std::vector<Outline> ReadOutlines(std::string_view svg) {
  if (svg.find("<svg") == std::string_view::npos) return PathReader(svg).Read();
  std::vector<Outline> all;
  // The leading space keeps `id="` from matching.
  for (auto at = svg.find(" d=\""); at != std::string_view::npos; at = svg.find(" d=\"", at + 1)) {
    auto path = svg.substr(at + 4);
    for (auto& outline : PathReader(path.substr(0, path.find('"'))).Read()) all.push_back(std::move(outline));
  }
  return all;
}

float Area(const Outline& outline) {
  float twice = 0;
  // The last point pairs with the first. A unit square run counterclockwise sums to 2, so its area
  // is 1.
  for (std::size_t i = 0; i < outline.size(); ++i) {
    auto &a = outline[i], &b = outline[(i + 1) % outline.size()];
    twice += a.x * b.y - b.x * a.y;
  }
  return twice / 2;
}

std::vector<std::uint16_t> Triangulate(const std::vector<Outline>& outlines) {
  struct Drawn {
    std::vector<std::array<double, 3>> points;
    std::vector<std::uint16_t> triangles;
  } drawn;
  // All points are stored before GLU gets pointers to them, as growth of the vector would leave
  // those dangling.
  for (auto& outline : outlines)
    for (auto& point : outline) drawn.points.push_back({point.x, point.y, 0});

  std::unique_ptr<GLUtesselator, decltype(&gluDeleteTess)> tess(gluNewTess(), gluDeleteTess);
  auto listen = [&](GLenum what, auto listener) {
    gluTessCallback(tess.get(), what, reinterpret_cast<void (*)()>(listener));
  };
  listen(
      GLU_TESS_VERTEX_DATA, +[](void* point, void* drawn) {
        auto& [points, triangles] = *static_cast<Drawn*>(drawn);
        // The distance from the first point, counted in doubles, is three times the point's
        // number.
        triangles.push_back(static_cast<std::uint16_t>((static_cast<double*>(point) - points[0].data()) / 3));
      });
  // Where lines cross each other, one of their points serves.
  listen(GLU_TESS_COMBINE, +[](const double*, void** near, const float*, void** point) { *point = near[0]; });
  listen(GLU_TESS_EDGE_FLAG, +[](GLboolean) {});  // with it come triangles alone, no strips and fans

  gluTessNormal(tess.get(), 0, 0, 1);
  // No winding rule is set, so GLU's default, odd, holds: what lies inside two outlines is left
  // empty.
  gluTessBeginPolygon(tess.get(), &drawn);
  for (auto* point = drawn.points.data(); auto& outline : outlines) {
    gluTessBeginContour(tess.get());
    for (std::size_t i = 0; i < outline.size(); ++i, ++point)
      gluTessVertex(tess.get(), point->data(), point->data());
    gluTessEndContour(tess.get());
  }
  gluTessEndPolygon(tess.get());
  return std::move(drawn.triangles);
}

}  // namespace Engine
