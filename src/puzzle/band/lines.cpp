/*
 * Holds plain pointers to the lines on the board and searches them all for the nearest, so a line
 * must be removed before it is destroyed.
 */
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

Line* FindLine(Vector2 place, float within, float fromHeight) {
  Line* nearest = nullptr;
  for (auto* line : lines) {
    float distance = Distance(*line, place);
    if (distance > within || line->height < fromHeight) continue;
    nearest = line;
    // The limit shrinks with each find; at equal distance the later line wins.
    within = distance;
  }
  return nearest;
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
