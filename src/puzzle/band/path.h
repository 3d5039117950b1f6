#pragma once

#include <span>

#include "puzzle/band/point.h"

namespace Vadirivu::VodavaVozazu::Rubber::Path {

using Points = std::vector<Point::IProcessor*>;  // for the moment; whoever keeps a point takes a `Ref`

/// A straight stretch from one point to the next.
struct RubberLine {
  Point::IProcessor* left;
  Point::IProcessor* right;
};

/// The points of a band in winding order round their middle, the released ones last. The active ones, closed
/// to a loop, are its outline.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual std::span<const Ref<Point::IProcessor>> Points() const { return {}; }
  /// Before the first point with that id, or at the end. A point that is there already stays where it is.
  virtual void Insert(Point::IProcessor&, int /*beforeId*/) {}
  void Add(Point::IProcessor& point) { Insert(point, -1); }
  virtual void Remove(Point::IProcessor&) {}

  Signal<> ChangedImmediately;  // at every change
  Signal<> Changed;             // once for all changes of a frame, late in it
  Signal<Point::IProcessor&> PointAdded, PointRemoved;

  Path::Points ToActivePoints() const;
  Path::Points ToInactivePoints() const;
  int GetActivePointsCount() const;
  /// Closed: two points give two lines, there and back; one gives none.
  std::vector<RubberLine> ToLines() const;

  // Each the missing point when there is none.
  Point::IProcessor& Find(int pointId) const;
  Point::IProcessor& GetFirstActivePoint() const;
  Point::IProcessor& GetLastActivePoint() const;
  /// The active one before it in the loop. It may itself be switched off.
  Point::IProcessor& GetLeftActivePoint(const Point::IProcessor& center) const;

  /// Of the line that starts there, or -1.
  int GetLineIndex(const Point::IProcessor& left) const;
};

/// While one exists, changes of points don't redraw their bands.
class ChangesLock {
 public:
  ChangesLock() { ++_count; }
  ChangesLock(const ChangesLock&) = delete;
  ~ChangesLock() { --_count; }
  static bool IsSet() { return _count > 0; }

 private:
  static inline int _count = 0;
};

/// The first two, the lower one first.
std::pair<Ref<Point::IProcessor>, Ref<Point::IProcessor>> GetTwoPointsOrderedByPositionY(
    std::span<const Ref<Point::IProcessor>> points);

}  // namespace Vadirivu::VodavaVozazu::Rubber::Path
