#include "puzzle/band/rubber.h"

// Reacts to each change of a band's outline: it decides how the band looks, whether it is covered, where its
// points face, and when it flies.
namespace Vadirivu::VodavaVozazu::Rubber::Bridge::PathListener {

using Point::Flags, View::RubberViewType;

/// A band that lies under another one on one pin is covered as a whole, by the same bands.
static void RefreshCoveredFlags(const Path::Points& points) {
  std::vector<int> covers;
  bool isCovered = false;
  for (auto* point : points) {
    if (!point->Has(Flags::PointCovered)) continue;
    isCovered = true;
    for (int id : point->coverIDs)
      if (std::ranges::find(covers, id) == covers.end()) covers.push_back(id);
  }
  for (auto* point : points) {
    if (point->Has(Flags::PointCovered)) continue;
    point->coverIDs = covers;
    point->Set(Flags::PathCovered, isCovered);  // this may come back here
  }
}

static void RefreshForwards(const Path::Points& points) {
  std::size_t count = points.size();
  for (std::size_t i = 0; count > 1 && i < count; ++i) {
    Vector3 middle =
        (points[(i + count - 1) % count]->Position() + points[(i + 1) % count]->Position()) * 0.5f;
    points[i]->forward = Engine::Normalized(middle - points[i]->Position());
  }
}

/// Throws the band off the board when it has let go of one of its last two pins: away from that pin.
class PusherListener {
 public:
  void OnChanged(Rubber::IProcessor& rubber) {
    auto points = rubber.path->ToActivePoints();
    int count = static_cast<int>(points.size());
    auto slides = [](auto* point) { return point->Has(Flags::Animated); };
    if (count == 2 && (_prevPointsCount != 2 || std::ranges::none_of(points, slides))) {
      _originPoint = *points[0];
      _from = points[0]->Position();
      _to = points[1]->Position();
    }
    if (count == 1 && _prevPointsCount >= 2) {
      if (_originPoint == *points[0]) std::swap(_from, _to);
      Vector3 direction = Engine::Normalized(_to - _from);
      rubber.animator->pusher->Play(direction);
      rubber.animator->neon->Play(_to + direction * 0.5f, _from - direction * 0.5f);
      points[0]->Deactivate();
    }
    _prevPointsCount = count;
  }

 private:
  int _prevPointsCount = -1;
  Ref<Point::IProcessor> _originPoint;
  Vector3 _from{0}, _to{0};
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnActivate() override {
    _pusherListener = {};
    Data().rubber.path->ChangedImmediately.Subscribe(ActivatableToken(), [this] { OnChanged(); });
    _pusherListener.OnChanged(Data().rubber);
  }

  void OnChanged() {
    auto& rubber = Data().rubber;
    auto points = rubber.path->ToActivePoints();
    auto& spline = *rubber.view->spline;
    if (spline.TiltAngle() != 0 && points.size() > 2) spline.SetTiltAngle(0);
    RefreshCoveredFlags(points);
    RefreshLook(points);
    RefreshForwards(points);
    _pusherListener.OnChanged(rubber);
  }

  /// On its last pin it is a ring.
  void RefreshLook(const Path::Points& points) {
    auto& view = *Data().rubber.view;
    bool isRing = view.IsViewType(RubberViewType::Torus);
    if (points.size() < 2 && !isRing) {
      view.SetViewType(RubberViewType::Torus);
      view.highlight->Activate();
      view.SetShadow(View::Shadow::ShadowType::Off);
    } else if (points.size() > 1 && isRing) {
      view.SetViewType(RubberViewType::Optimised);
      view.highlight->Activate();
      view.SetShadow(View::Shadow::ShadowType::Fake);
      view.shadow->Refresh();
    }
    if (points.size() == 1) view.SetPosition(points[0]->Position());
  }

  PusherListener _pusherListener;
};

static const NamedComponent<Processor> pathListener("Rubber.Bridge.PathListener");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Bridge::PathListener
