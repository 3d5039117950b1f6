/*
 * Turns progress along a straight track into a place for the pin, and a place back into progress.
 * A track has to be set first, while this is active; until then moving does nothing and `Project`
 * gives 0. Showing and hiding only slide the drawing along its local x axis.
 */
#include "puzzle/board/pin/drag_path.h"

#include "engine/tween/tween.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::Pin::DragPath::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  std::span<const Vector3> Points() const override { return _points; }
  float Progress() const override { return _progress; }

  void SetPath(std::vector<Vector3> points) override {
    if (!IsActive() || points.size() < 2) return;
    _points = std::move(points);
    path->Activate();
    path->SetPoints(_points);
  }

  void SetPinInProgress(float progress) override {
    if (!IsUsable()) return;
    _progress = std::clamp(progress, 0.f, 1.f);
    auto place = _points[0] + (_points[1] - _points[0]) * _progress;
    // The track goes with the pin, so it is moved back to where it lies.
    auto& track = Object().transform;
    // With the pin at x = 0 and a place at x = 1, the track goes back by 1, and the pin then
    // carries it forward by 1. This must come first, while the pin still has its old position.
    track.SetPosition(track.Position() - (place - Data().pin.root->Position()));
    Data().pin.SetPosition(place);
  }

  float Project(const Vector3& position) const override {
    if (!IsUsable()) return 0;
    auto along = _points[1] - _points[0];
    float squared = glm::dot(along, along);
    // On a track from x = 0 to 4, x = 3 gives 3 * 4 / 16 = 0.75, however far it lies to the side.
    // Equal ends give 0 instead of a division by zero.
    return squared > 0 ? std::clamp(glm::dot(position - _points[0], along) / squared, 0.f, 1.f) : 0;
  }

  void Show() override { Sink(0); }
  void Hide() override { Sink(1); }
  void ShowImmediate() override { SinkImmediately(0); }
  void HideImmediate() override { SinkImmediately(1); }

 private:
  Ref<HittableTarget::Path::IProcessor> path;  // draws it
  Ref<Transform> pathRoot;
  FIELDS(path, pathRoot)

  void OnInit() override {
    path->Init();
    path->Deactivate();
    HideImmediate();
  }
  void OnReset() override {
    _points.clear();
    path->Deactivate();
  }

  bool IsUsable() const { return IsActive() && path->IsActive() && _points.size() > 1; }

  void Sink(float depth) { _showAnimation = LocalMoveTo(*pathRoot, {depth, 0, 0}, 0.5f); }
  void SinkImmediately(float depth) {
    // A slide still running would pull `pathRoot` away again.
    _showAnimation.Kill();
    pathRoot->SetLocalPosition({depth, 0, 0});
  }

  std::vector<Vector3> _points;
  float _progress = 0;
  Engine::OwnedTween _showAnimation{Token()};
};

static const NamedComponent<Processor> dragPath("Pin.DragPath");

}  // namespace Vadirivu::VodavaVozazu::Pin::DragPath::Default
