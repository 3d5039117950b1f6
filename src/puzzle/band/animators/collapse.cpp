#include "puzzle/band/rubber.h"
#include "puzzle/rules/slide.h"

// The heart of the game: a released point slides toward the middle between its neighbours, faster and faster.
// Either it gets there, and the band goes round one pin less, or it is caught on a higher band, which is then
// locked.
namespace Vadirivu::VodavaVozazu::Rubber::Animator::Collapse::Default {

using Point::Flags, Rules::SlideStep;

struct Settings : Rules::SlideSpeed {
  bool toMiddleOfAll = false;  // and not only of its neighbours
  FIELDS(startSpeed, maxSpeed, acceleration, toMiddleOfAll)
};

/// To the middle of its neighbours; of two points, to the other one.
static Vector3 FindEndPoint(const Point::IProcessor& point, const std::vector<Path::RubberLine>& lines) {
  Vector3 sum{0};
  int count = 0;
  for (auto& line : lines) {
    if (line.left == &point) sum += line.right->Position(), ++count;
    if (line.right == &point) sum += line.left->Position(), ++count;
  }
  return count == 0 ? point.Position() : sum / static_cast<float>(count);
}

static Vector3 FindMiddleOfOthers(const Point::IProcessor& point, const Path::Points& points) {
  Vector3 sum{0};
  for (auto* other : points)
    if (other != &point) sum += other->Position();
  return points.size() < 2 ? point.Position() : sum / static_cast<float>(points.size() - 1);
}

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying(int pointId) const override { return _slides.contains(pointId); }

  void Play(int pointId) override {
    if (IsPlaying(pointId) || !Has(pointId)) return;
    Slide(pointId, _slides.try_emplace(pointId, Token()).first->second.Token()).Forget();
    Played.Raise(pointId);
  }

  void Stop(int pointId) override {
    if (Has(pointId) && TryStop(pointId)) Stopped.Raise(pointId);
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)

  Path::IProcessor& BandPath() const { return *Data().rubber.path; }
  bool Has(int pointId) const {
    return std::ranges::any_of(BandPath().Points(), [=](auto& point) { return point->GetID() == pointId; });
  }

  void OnReset() override {
    while (!_slides.empty()) TryStop(_slides.begin()->first);
  }

  bool TryStop(int pointId) {
    auto slide = _slides.extract(pointId);
    if (!slide) return false;
    BandPath().Find(pointId).Set(Flags::Animated, false);
    return true;  // the slide ends with its source
  }

  Task<> Slide(int pointId, CancellationToken token) {
    auto& vibration = *Data().rubber.animator->vibration;
    vibration.Stop();
    float speed = settings->startSpeed;
    auto step = SlideStep::OnTheWay;
    std::optional<Path::ChangesLock> lock;  // once caught: later changes don't alter its shape
    while (true) {
      auto& point = BandPath().Find(pointId);
      if (!point.IsActive()) break;
      step = Advance(point, speed, lock);
      if (step != SlideStep::OnTheWay) break;
      co_await NextFrame(token, Phase::PreUpdate);
    }
    Stop(pointId);
    lock.reset();
    if (step == SlideStep::Caught) vibration.Play({}, 3, 12);
  }

  SlideStep Advance(Point::IProcessor& point, float& speed, std::optional<Path::ChangesLock>& lock) {
    point.SetRadiusIndex(0.2f);
    point.Set(Flags::Animated, true);
    auto end = settings->toMiddleOfAll ? FindMiddleOfOthers(point, BandPath().ToActivePoints())
                                       : FindEndPoint(point, BandPath().ToLines());
    Physics::IntersectData ahead;
    std::optional<Rules::Obstacle> obstacle;
    if (Data().rubber.physics->TryIntersect(point.GetID(), ahead))
      obstacle = {ahead.position, ahead.tag->IsBusy()};
    auto place = point.Position();
    auto step = Rules::Slide(place, speed, end, obstacle, Engine::FrameLoop::Get().Delta(), *settings);
    if (step == SlideStep::Caught) lock.emplace();
    point.SetPosition(place);
    if (step == SlideStep::Caught) {
      ahead.tag->LockBy(point);
      point.Set(Flags::Stuck, true);
    } else if (step == SlideStep::Arrived) {
      point.Deactivate();
      Data().rubber.physics->Refresh();
    }
    return step;
  }

  std::map<int, CancellationSource> _slides;  // that run, by the point
};

static const NamedComponent<Processor> collapse("Rubber.Animator.Collapse");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Collapse::Default
