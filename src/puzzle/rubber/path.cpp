/*
 * Answers questions about the points of a band, working each answer out anew from Points(). The
 * active points, in the order of that list, form a closed ring: ToLines joins them, and the
 * neighbour and index lookups follow the same order. Where no point fits, None stands in for it.
 */
#include "puzzle/rubber/path.h"

#include <algorithm>

#include "engine/core/log.h"

namespace Vadirivu::VodavaVozazu::Rubber::Path {

Points IProcessor::ToActivePoints() const {
  Path::Points points;
  for (auto& point : Points())
    if (point->IsActive()) points.push_back(&*point);
  return points;
}

Points IProcessor::ToInactivePoints() const {
  Path::Points points;
  for (auto& point : Points())
    if (!point->IsActive()) points.push_back(&*point);
  return points;
}

int IProcessor::GetActivePointsCount() const {
  return static_cast<int>(std::ranges::count_if(Points(), [](auto& point) { return point->IsActive(); }));
}

std::vector<RubberLine> IProcessor::ToLines() const {
  auto points = ToActivePoints();
  std::vector<RubberLine> lines;
  // The remainder closes the ring: points A, B, C give AB, BC, CA, and two points give AB and BA.
  // A single point gives no line.
  for (std::size_t i = 1; points.size() > 1 && i <= points.size(); ++i)
    lines.push_back({points[i - 1], points[i % points.size()]});
  return lines;
}

Point::IProcessor& IProcessor::Find(int pointId) const {
  for (auto& point : Points())
    if (point->GetID() == pointId) return *point;
  return None<Point::IProcessor>();
}

Point::IProcessor& IProcessor::GetFirstActivePoint() const {
  auto points = ToActivePoints();
  return points.empty() ? None<Point::IProcessor>() : *points.front();
}

Point::IProcessor& IProcessor::GetLastActivePoint() const {
  auto points = ToActivePoints();
  return points.empty() ? None<Point::IProcessor>() : *points.back();
}

Point::IProcessor& IProcessor::GetLeftActivePoint(const Point::IProcessor& center) const {
  Point::IProcessor* left = nullptr;
  for (auto& point : Points()) {
    // Nothing active before the center means wrapping round to the last active point. With A and C
    // active and B not, the left of C is A and the left of A is C. The center itself need not be
    // active.
    if (point == center) return left ? *left : GetLastActivePoint();
    if (point->IsActive()) left = &*point;
  }
  return None<Point::IProcessor>();
}

int IProcessor::GetLineIndex(const Point::IProcessor& left) const {
  auto lines = ToLines();
  // Compared by address, not by ID. A point that is inactive, or the only active one, starts no
  // line and gives -1.
  auto line = std::ranges::find(lines, &left, &RubberLine::left);
  return line == lines.end() ? -1 : static_cast<int>(line - lines.begin());
}

std::pair<Ref<Point::IProcessor>, Ref<Point::IProcessor>> GetTwoPointsOrderedByPositionY(
    std::span<const Ref<Point::IProcessor>> points) {
  if (points.size() < 2) {
    Engine::LogError("points count is lesser than 2");
    return {};
  }
  // Only the first two points count, the lower y comes first, and equal heights keep their order.
  if (points[1]->Position().y < points[0]->Position().y) return {points[1], points[0]};
  return {points[0], points[1]};
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Path
