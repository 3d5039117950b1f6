#include "puzzle/band/lines.h"

namespace Vadirivu::VodavaVozazu::Rubber::Physics {

static std::vector<Line*> lines;

std::span<Line* const> Lines() {
  return lines;
}
void AddLine(Line& line) {
  lines.push_back(&line);
}
void RemoveLine(Line& line) {
  std::erase(lines, &line);
}

static float Cross(Vector2 a, Vector2 b) {
  return a.x * b.y - a.y * b.x;
}

float Distance(const Line& line, Vector2 place) {
  Vector2 along = line.to - line.from;
  float length2 = glm::dot(along, along);
  float t = length2 > 0 ? std::clamp(glm::dot(place - line.from, along) / length2, 0.f, 1.f) : 0;
  return glm::distance(place, line.from + along * t);
}

/// Where the ray enters the strip along the line, it meets the line's side, or passes it beyond one of its
/// round ends.
std::optional<float> Meets(const Line& line, Vector2 origin, Vector2 direction, float reach) {
  Vector2 from = line.from - origin, to = line.to - origin;
  float ahead = glm::dot(direction, from), behind = glm::dot(direction, to);
  if (std::min(ahead, behind) > reach + Line::radius || std::max(ahead, behind) < -Line::radius) return {};
  float left = Cross(direction, from), right = Cross(direction, to);
  if (std::min(left, right) > Line::radius || std::max(left, right) < -Line::radius) return {};

  float length = glm::distance(from, to);
  Vector2 along = length > 0 ? (to - from) / length : direction;
  float off = Cross(along, -from), approach = -Cross(along, direction) * (off < 0 ? -1.f : 1.f);
  float distance = std::max((std::abs(off) - Line::radius) / approach, 0.f);
  if (approach <= 0) distance = 0;  // within the strip, or along it
  float place = glm::dot(along, direction * distance - from);
  if (place >= 0 && place <= length) {
    if (distance == 0 || distance > reach) return {};
    return distance;
  }
  Vector2 end = place < 0 ? from : to;
  float half = glm::dot(end, direction),
        square = half * half - glm::dot(end, end) + Line::radius * Line::radius;
  if (square < 0) return {};
  distance = half - std::sqrt(square);
  if (distance < 0 || distance > reach) return {};
  return distance;
}

Line* FindLine(Vector2 place, float within, float fromHeight) {
  Line* nearest = nullptr;
  for (auto* line : lines) {
    float distance = Distance(*line, place);
    if (distance > within || line->height < fromHeight) continue;
    nearest = line;
    within = distance;
  }
  return nearest;
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
