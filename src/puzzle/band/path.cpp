/*
 * Keeps a band's points in winding order and turns the active ones into the closed outline that
 * views and physics use. Each inserted point is watched: a move sorts the list again, and every
 * change is passed on at once through `ChangedImmediately` and gathered into one later `Changed`.
 * The queries work on the current order and build their results anew at each call.
 */
#include "puzzle/band/path.h"

#include <algorithm>

#include "engine/core/at_end.h"
#include "engine/core/log.h"
#include "puzzle/rules/slide.h"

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
  // The modulo closes the loop: for active points A, B and C, `i` runs from 1 to 3 and gives AB,
  // BC and CA.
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
    // With 1 and 3 active and 2 released between them, the left of 3 is 1. Nothing active comes
    // before 1, so the search wraps round to 3.
    if (point == center) return left ? *left : GetLastActivePoint();
    if (point->IsActive()) left = &*point;
  }
  return None<Point::IProcessor>();
}

int IProcessor::GetLineIndex(const Point::IProcessor& left) const {
  auto lines = ToLines();
  // Each active point starts one line, so the index is its place among the active points. A
  // released point, or the only active one, starts none.
  auto line = std::ranges::find(lines, &left, &RubberLine::left);
  return line == lines.end() ? -1 : static_cast<int>(line - lines.begin());
}

std::pair<Ref<Point::IProcessor>, Ref<Point::IProcessor>> GetTwoPointsOrderedByPositionY(
    std::span<const Ref<Point::IProcessor>> points) {
  if (points.size() < 2) {
    Engine::LogError("points count is lesser than 2");
    return {};
  }
  if (points[1]->Position().y < points[0]->Position().y) return {points[1], points[0]};
  return {points[0], points[1]};
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::Path

namespace Vadirivu::VodavaVozazu::Rubber::Path::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  std::span<const Ref<Point::IProcessor>> Points() const override { return _points; }

  void Insert(Point::IProcessor& point, int beforeId) override {
    if (std::ranges::find(_points, Ref(point)) != _points.end()) return;
    auto before = std::ranges::find(_points, beforeId, [](auto& other) { return other->GetID(); });
    _points.insert(before, point);
    // These subscriptions last as long as the point's entry in the map, which `Remove` erases.
    auto until = _subscriptions.try_emplace(&point, Token()).first->second.Token();
    auto changed = [this] { OnPointChanged(); };
    point.Activated.Subscribe(until, changed);
    point.Deactivated.Subscribe(until, changed);
    point.Changed.Subscribe(until, changed);
    // A point raises `PositionChanged` before `Changed`, so the order is right again before the
    // move is passed on.
    point.PositionChanged.Subscribe(until, [this](auto&) { Sort(); });
    Sort();
    OnPointChanged();
    PointAdded.Raise(point);
  }

  void Remove(Point::IProcessor& point) override {
    if (std::erase(_points, Ref(point)) == 0) return;
    _subscriptions.erase(&point);
    PointRemoved.Raise(point);
  }

 private:
  void OnReset() override {
    while (!_points.empty()) {
      // A copy, because `Remove` takes the element out of the vector. An empty reference has no
      // point to hand over and is just popped, so the loop ends either way.
      Ref<Point::IProcessor> last = _points.back();
      last ? Remove(*last) : _points.pop_back();
    }
  }

  void Sort() {
    Rules::Wind(
        _points, [](auto& point) { return point->IsActive(); },
        [](auto& point) { return point->Position(); });
  }

  void OnPointChanged() {
    // The lock is tested first: if the flag were set under a lock, no task would start to clear
    // it, and `Changed` would never come again. Moving three points in one frame raises
    // `ChangedImmediately` three times but starts one task.
    if (!ChangesLock::IsSet() && !std::exchange(_isDirty, true)) RaiseChanged().Forget();
    ChangedImmediately.Raise();
  }
  Task<> RaiseChanged() {
    co_await NextFrame(Token(), Phase::PreLateUpdate);
    // The flag stays set while the handlers run, so changes that they make themselves start no
    // further round.
    Engine::AtEnd told([this] { _isDirty = false; });  // also when a handler fails
    Changed.Raise();
  }

  std::vector<Ref<Point::IProcessor>> _points;
  std::map<Point::IProcessor*, CancellationSource> _subscriptions;
  bool _isDirty = false;
};

static const NamedComponent<Processor> path("Rubber.Path");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Path::Default
