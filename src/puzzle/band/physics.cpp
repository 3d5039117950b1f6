/*
 * Puts the band's drawn lines on the shared list where other bands find them, and searches that
 * list for what this band would run into. `Refresh` copies the lines from the view's spline, so
 * the view must have drawn first. A search takes the bend and the chord from `TryFindSegments`,
 * and `Sweep` then tests the way between them against the lines of other bands. What others do to
 * a line goes through `OwnLine` to the provider.
 */
#include <deque>

#include "puzzle/band/lines.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber::Physics::Default {

using Rules::Segment;

struct Settings {
  float sharedPinRadius = 0;  // a line that ends this near to another pin of the band doesn't count
  float fanWidth = 0;         // searches only so wide a way, to the middle of all other pins
  FIELDS(sharedPinRadius, fanWidth)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return Rubber().GetID(); }

  bool TryIntersect(int pointId, IntersectData& data) const override {
    Segment wrap, chord;
    // The stretch at the pin sweeps to the straight line between the neighbours, as the band would
    // snap. Without a drawn, active point the search fails and leaves `data` untouched.
    return TryFindSegments(pointId, wrap, chord) && Sweep(pointId, wrap, chord, Rules::rayOffset, data);
  }
  bool TryIntersect(int pointId, const Vector3& position, IntersectData& data) const override {
    Segment wrap, chord;
    // Here the sweep ends in a single place, the dragged position, so both ends of the segment are
    // the same.
    return TryFindSegments(pointId, wrap, chord) &&
           Sweep(pointId, wrap, {position, position}, -Rules::rayOffset, data);
  }

  void Refresh() override {
    std::span<const View::Spline::SplineLine> drawn;
    // When switched off, `drawn` stays empty and every line is taken off the board.
    if (IsActive() && IsLive()) drawn = Rubber().view->spline->Lines();
    while (_lines.size() < drawn.size()) _lines.emplace_back(*this, static_cast<int>(_lines.size()));
    // Surplus lines are taken off but kept for later: after a change from three drawn lines to
    // two, the third waits here unlisted.
    for (std::size_t i = 0; i < _lines.size(); ++i)
      i < drawn.size() ? _lines[i].Lay(drawn[i]) : _lines[i].TakeOff();
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)

  class OwnLine final : public Line {
   public:
    OwnLine(Processor& owner, int index) : _owner(owner), _index(index) {}
    // The shared list holds a plain pointer to this line, which must not outlive it.
    ~OwnLine() { TakeOff(); }

    void Lay(const View::Spline::SplineLine& drawn) {
      from = OnBoard(drawn.left.position);
      to = OnBoard(drawn.right.position);
      height = (Height(drawn.left.position) + Height(drawn.right.position)) / 2;
      // A line that is laid already only gets its new ends and height; adding it again would list
      // it twice.
      if (!std::exchange(_isLaid, true)) AddLine(*this);
    }
    void TakeOff() {
      if (std::exchange(_isLaid, false)) RemoveLine(*this);
    }

    int GetID() const override { return _owner.GetID(); }
    int LineIndex() const override { return _index; }
    bool IsBusy() const override { return _owner.IsSliding(); }
    void LockBy(Point::IProcessor& point) override {
      // The lock comes first, so handlers of `Locked` already find the point among the provider's
      // lock ids.
      _owner.Rubber().provider->Lock(point);
      _owner.Locked.Raise(_index);
    }
    void UnlockBy(Point::IProcessor& point) override { _owner.Rubber().provider->Unlock(point); }
    void Collide() override { _owner.Rubber().provider->Collide(_index); }

   private:
    Processor& _owner;
    int _index;
    bool _isLaid = false;
  };

  Rubber::IProcessor& Rubber() const { return Data().rubber; }
  bool GetBaseActiveState() const override { return true; }

  void OnInit() override {
    Rubber().path->Changed.Subscribe(Token(), [this] { Refresh(); });
  }
  void OnActivate() override { Refresh(); }
  void OnDeactivate() override { Refresh(); }
  // Destroying the lines also takes them off the shared list.
  void OnReset() override { _lines.clear(); }
  // Nothing is caught on a band whose object is switched off.
  void OnEnable() override { Refresh(); }
  void OnDisable() override { Refresh(); }

  bool IsSliding() const {
    return std::ranges::any_of(Rubber().path->Points(), [](auto& point) {
      return point->IsActive() && point->Has(Point::Flags::Animated);
    });
  }

  /// Where the band bends round the point, and the straight way between its neighbours.
  bool TryFindSegments(int pointId, Segment& wrap, Segment& chord) const {
    using View::Spline::SplineLine;
    auto drawn = Rubber().view->spline->Lines();
    // For neighbours A and B of point P, `in` runs from A to P and `out` from P to B. The wrap
    // joins their ends at P, the chord their far ends at A and B. With only two points both far
    // ends lie at the same pin.
    auto in = std::ranges::find(drawn, pointId, &SplineLine::rightID);
    auto out = std::ranges::find(drawn, pointId, &SplineLine::leftID);
    if (in == drawn.end() || out == drawn.end() || !Rubber().path->Find(pointId).IsActive()) return false;
    wrap = {in->right.position, out->left.position};
    chord = {in->left.position, out->right.position};
    if (settings->fanWidth > 0) Narrow(pointId, wrap, chord);
    return true;
  }

  void Narrow(int pointId, Segment& wrap, Segment& chord) const {
    Vector3 place = Rubber().path->Find(pointId).Position(), middle{0};
    auto points = Rubber().path->ToActivePoints();
    // A lone point has no others to average, and the division below would be by zero.
    if (points.size() < 2) return;
    for (auto* point : points)
      if (point->GetID() != pointId) middle += point->Position() / static_cast<float>(points.size() - 1);
    // Square to the way toward the middle and half the width long: a width of 0.4 reaches 0.2 to
    // either side.
    auto side = glm::cross(Engine::Normalized(middle - place), Vector3(1, 0, 0)) * settings->fanWidth * 0.5f;
    wrap = {place - side, place + side};
    chord = {middle - side, middle + side};
  }

  bool Sweep(int pointId, const Segment& start, const Segment& end, float offset, IntersectData& data) const {
    std::vector<Rules::Line*> others;
    // The band's own lines are left out, or it would run into itself.
    for (auto* line : Lines())
      if (line->GetID() != GetID() && !(settings->sharedPinRadius > 0 && SharesPin(*line, pointId)))
        others.push_back(line);
    auto hit = Rules::Sweep(others, start, end, offset);
    // The cast holds because `others` was filled from `Lines()` alone. After a miss `data` is
    // overwritten too, with a null tag.
    data = {hit.place, static_cast<Line*>(hit.line)};
    return hit.line;
  }

  bool SharesPin(const Line& line, int movedId) const {
    // The moved point itself is left out, so a line that ends at its pin still counts unless
    // another active pin is near.
    return std::ranges::any_of(Rubber().path->Points(), [&](auto& point) {
      Vector2 place = OnBoard(point->Position());
      return point->IsActive() && point->GetID() != movedId &&
             std::min(glm::distance(place, line.from), glm::distance(place, line.to)) <
                 settings->sharedPinRadius;
    });
  }

  std::deque<OwnLine> _lines;  // in place, as the others hold them
};

static const NamedComponent<Processor> physics("Rubber.Physics");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics::Default
