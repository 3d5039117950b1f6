#include <deque>

#include "puzzle/band/lines.h"
#include "puzzle/band/rubber.h"

// Which band would this one run into if it let go of a pin? Rays search the ground that it would leave, from
// its bend round the pin to the straight line between its neighbours.
//
// A band catches only on bands that lie higher: so whatever lies on top can always go, and no two bands can
// hold, or wait for, each other.
namespace Vadirivu::VodavaVozazu::Rubber::Physics::Default {

/// Two offsets and the threshold of the slide belong together. A point that hangs must still see its line,
/// and so must the far end of its band.
constexpr float rayStep = 0.05f;
constexpr float rayOffset = -0.1f;        // where a ray begins, along it
constexpr float hitOffset = 0.05f;        // how far behind the edge of a line a point hangs
constexpr float deviationOffset = 0.05f;  // less by this much at the ends of the sweep
static_assert(rayOffset + hitOffset < 0 && hitOffset - rayOffset < 2 * Line::radius);

struct Settings {
  float sharedPinRadius = 0;  // a line that ends as near to another pin of the band doesn't count
  float fanWidth = 0;         // searches only so wide a way, to the middle of all other pins
  FIELDS(sharedPinRadius, fanWidth)
};

struct Segment {
  Vector3 from, to;
  Vector3 At(float t) const { return glm::mix(from, to, t); }
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return Rubber().GetID(); }

  bool TryIntersect(int pointId, IntersectData& data) const override {
    Segment wrap, chord;
    return TryFindSegments(pointId, wrap, chord) && Sweep(pointId, wrap, chord, rayOffset, data);
  }
  bool TryIntersect(int pointId, const Vector3& position, IntersectData& data) const override {
    Segment wrap, chord;
    return TryFindSegments(pointId, wrap, chord) &&
           Sweep(pointId, wrap, {position, position}, -rayOffset, data);
  }

  void Refresh() override {
    std::span<const View::Spline::SplineLine> drawn;
    if (IsActive() && IsLive()) drawn = Rubber().view->spline->Lines();
    while (_lines.size() < drawn.size()) _lines.emplace_back(*this, static_cast<int>(_lines.size()));
    for (std::size_t i = 0; i < _lines.size(); ++i)
      i < drawn.size() ? _lines[i].Lay(drawn[i]) : _lines[i].TakeOff();
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)

  class OwnLine final : public Line {
   public:
    OwnLine(Processor& owner, int index) : _owner(owner), _index(index) {}
    ~OwnLine() { TakeOff(); }

    void Lay(const View::Spline::SplineLine& drawn) {
      from = OnBoard(drawn.left.position);
      to = OnBoard(drawn.right.position);
      height = (Height(drawn.left.position) + Height(drawn.right.position)) / 2;
      if (!std::exchange(_isLaid, true)) AddLine(*this);
    }
    void TakeOff() {
      if (std::exchange(_isLaid, false)) RemoveLine(*this);
    }

    int GetID() const override { return _owner.GetID(); }
    int LineIndex() const override { return _index; }
    bool IsBusy() const override { return _owner.IsSliding(); }
    void LockBy(Point::IProcessor& point) override {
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
    if (points.size() < 2) return;
    for (auto* point : points)
      if (point->GetID() != pointId) middle += point->Position() / static_cast<float>(points.size() - 1);
    auto side = glm::cross(Engine::Normalized(middle - place), Vector3(1, 0, 0)) * settings->fanWidth * 0.5f;
    wrap = {place - side, place + side};
    chord = {middle - side, middle + side};
  }

  /// Of several lines the nearest counts; of several places on one line, the one nearest to the middle of the
  /// sweep.
  bool Sweep(int pointId, const Segment& start, const Segment& end, float offset, IntersectData& data) const {
    data = {};
    auto lines = FindLinesAhead(start, end);
    if (settings->sharedPinRadius > 0)
      std::erase_if(lines, [&](auto* line) { return SharesPin(*line, pointId); });
    if (lines.empty()) return false;
    float width = std::max(glm::distance(start.from, start.to), glm::distance(end.from, end.to));
    int count = static_cast<int>(width / rayStep);
    Line* best = nullptr;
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
      if (line == best ? deviation >= bestDeviation : distance >= bestDistance) continue;
      float beyond = hitOffset - deviation * deviationOffset / static_cast<float>(count);
      data = {from + direction * (offset + distance + beyond), line};
      best = line;
      bestDistance = distance;
      bestDeviation = deviation;
    }
    return best;
  }

  bool SharesPin(const Line& line, int movedId) const {
    return std::ranges::any_of(Rubber().path->Points(), [&](auto& point) {
      Vector2 place = OnBoard(point->Position());
      return point->IsActive() && point->GetID() != movedId &&
             std::min(glm::distance(place, line.from), glm::distance(place, line.to)) <
                 settings->sharedPinRadius;
    });
  }

  /// Those of higher bands that lie about where the band would pass.
  std::vector<Line*> FindLinesAhead(const Segment& start, const Segment& end) const {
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
    for (auto* line : Lines()) {
      if (line->height <= top + sameHeight || line->GetID() == GetID()) continue;
      Vector2 lineLow = glm::min(line->from, line->to), lineHigh = glm::max(line->from, line->to);
      if (glm::all(glm::lessThanEqual(lineLow, high + margin)) &&
          glm::all(glm::greaterThanEqual(lineHigh, low - margin)))
        found.push_back(line);
    }
    return found;
  }

  std::deque<OwnLine> _lines;  // in place, as the others hold them
};

static const NamedComponent<Processor> physics("Rubber.Physics");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics::Default
