/*
 * Keeps a list of the registered lines and measures them on the flat board, each as a segment with
 * a round tube of Line::radius about it. FindLine searches the list, while Distance and Meets look
 * only at the line they are given.
 */
#include "puzzle/rubber/lines.h"

namespace Vadirivu::VodavaVozazu::Rubber::Physics {

// Not owned: a line must be removed before it dies, or FindLine would read a dangling pointer.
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
  // The clamp keeps the nearest place between the ends; a line without length counts as its start
  // point.
  float t = length2 > 0 ? std::clamp(glm::dot(place - line.from, along) / length2, 0.f, 1.f) : 0;
  return glm::distance(place, line.from + along * t);
}

std::optional<float> Meets(const Line& line, Vector2 origin, Vector2 direction, float reach) {
  if (Distance(line, origin) <= Line::radius) return {};
  std::optional<float> nearest;
  auto consider = [&](float distance) {
    if (distance >= 0 && distance <= reach && (!nearest || distance < *nearest)) nearest = distance;
  };
  for (Vector2 end : {line.from, line.to}) {
    Vector2 back = origin - end;
    float half = glm::dot(back, direction);
    float root = half * half - glm::dot(back, back) + Line::radius * Line::radius;
    // Needs a direction of length 1. With an end 5 straight ahead, half is -5 and root is the
    // radius squared, so the distance is 5 minus the radius.
    if (root >= 0) consider(-half - std::sqrt(root));
  }
  Vector2 along = line.to - line.from;
  float turn = Cross(direction, along);
  // Parallel to the sides only the round ends can be met. A line without length leaves here too,
  // before the division by its length.
  if (std::abs(turn) < 1e-9f) return nearest;
  Vector2 side = Vector2(-along.y, along.x) * (Line::radius / glm::length(along));
  for (Vector2 edge : {line.from + side, line.from - side}) {
    float t = Cross(edge - origin, direction) / turn;
    if (t >= 0 && t <= 1) consider(Cross(edge - origin, along) / turn);
  }
  return nearest;
}

Line* FindLine(Vector2 place, float within, float fromHeight) {
  Line* nearest = nullptr;
  for (auto* line : lines) {
    float distance = Distance(*line, place);
    if (distance > within || line->height < fromHeight) continue;
    nearest = line;
    // From now on only lines at most as near can win; of two equally near ones the later in the
    // list does.
    within = distance;
  }
  return nearest;
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
