#include "puzzle/rules/sweep.h"

#include <algorithm>

namespace Vadirivu::VodavaVozazu::Rules {

/// Two offsets and the threshold of the slide belong together. A point that hangs must still see its line,
/// and so must the far end of its band.
constexpr float rayStep = 0.05f;
constexpr float hitOffset = 0.05f;        // how far behind the edge of a line a point hangs
constexpr float deviationOffset = 0.05f;  // less by this much at the ends of the sweep
static_assert(rayOffset + hitOffset < 0 && hitOffset - rayOffset < 2 * Line::radius);

float Distance(const Line& line, Vector2 place) {
  Vector2 along = line.to - line.from;
  float length2 = glm::dot(along, along);
  float t = length2 > 0 ? std::clamp(glm::dot(place - line.from, along) / length2, 0.f, 1.f) : 0;
  return glm::distance(place, line.from + along * t);
}

/// Where the ray enters the strip along the line, it meets the line's side, or passes it beyond one of its
/// round ends.
std::optional<float> Meets(const Line& line, Vector2 origin, Vector2 direction, float reach, float radius) {
  Vector2 from = line.from - origin, to = line.to - origin;
  float ahead = glm::dot(direction, from), behind = glm::dot(direction, to);
  if (std::min(ahead, behind) > reach + radius || std::max(ahead, behind) < -radius) return {};
  float left = Cross(direction, from), right = Cross(direction, to);
  if (std::min(left, right) > radius || std::max(left, right) < -radius) return {};

  float length = glm::distance(from, to);
  Vector2 along = length > 0 ? (to - from) / length : direction;
  float off = Cross(along, -from), approach = -Cross(along, direction) * (off < 0 ? -1.f : 1.f);
  float distance = std::max((std::abs(off) - radius) / approach, 0.f);
  if (approach <= 0) distance = 0;  // within the strip, or along it
  float place = glm::dot(along, direction * distance - from);
  if (place >= 0 && place <= length) {
    if (distance == 0 || distance > reach) return {};
    return distance;
  }
  Vector2 end = place < 0 ? from : to;
  float half = glm::dot(end, direction), square = half * half - glm::dot(end, end) + radius * radius;
  if (square < 0) return {};
  distance = half - std::sqrt(square);
  if (distance < 0 || distance > reach) return {};
  return distance;
}

/// Those of higher bands that lie about where the band would pass.
static std::vector<Line*> FindLinesAhead(std::span<Line* const> lines, const Segment& start,
                                         const Segment& end) {
  constexpr float sameHeight = 0.05f;  // a good part of a layer
  Vector2 low(1e9f), high(-1e9f);
  float top = -1e9f;
  for (const Vector3& corner : {start.from, start.to, end.from, end.to}) {
    low = glm::min(low, OnBoard(corner));
    high = glm::max(high, OnBoard(corner));
    top = std::max(top, Height(corner));
  }
  float margin = Line::radius + std::abs(rayOffset);
  std::vector<Line*> found;
  for (auto* line : lines) {
    if (line->height <= top + sameHeight) continue;
    Vector2 lineLow = glm::min(line->from, line->to), lineHigh = glm::max(line->from, line->to);
    if (glm::all(glm::lessThanEqual(lineLow, high + margin)) &&
        glm::all(glm::greaterThanEqual(lineHigh, low - margin)))
      found.push_back(line);
  }
  return found;
}

/// Of several lines the nearest counts; of several places on one line, the one nearest to the middle of the
/// sweep.
Hit Sweep(std::span<Line* const> all, const Segment& start, const Segment& end, float offset) {
  Hit best;
  auto lines = FindLinesAhead(all, start, end);
  if (lines.empty()) return best;
  float width = std::max(glm::distance(start.from, start.to), glm::distance(end.from, end.to));
  int count = static_cast<int>(width / rayStep);
  float bestDistance = 1e9f, bestDeviation = 1e9f;
  for (int i = 1; i < count; ++i) {
    float t = static_cast<float>(i) / static_cast<float>(count);
    Vector3 from = start.At(t), way = end.At(t) - from;
    way.x = 0;
    Vector3 direction = Engine::Normalized(way);
    Vector2 flat = OnBoard(direction), origin = OnBoard(from) + flat * offset;
    Line* line = nullptr;
    float distance = glm::length(way);
    for (auto* candidate : lines)
      if (auto hit = Meets(*candidate, origin, flat, distance)) distance = *hit, line = candidate;
    if (!line) continue;
    float deviation = std::abs(static_cast<float>(i) - static_cast<float>(count) * 0.5f);
    if (line == best.line ? deviation >= bestDeviation : distance >= bestDistance) continue;
    float beyond = hitOffset - deviation * deviationOffset / static_cast<float>(count);
    best = {from + direction * (offset + distance + beyond), line};
    bestDistance = distance;
    bestDeviation = deviation;
  }
  return best;
}

}  // namespace Vadirivu::VodavaVozazu::Rules
