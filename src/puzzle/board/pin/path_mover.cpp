/*
 * Turns a speed in units a second into progress along a spline and puts the pin at the point
 * reached on each tick. SetPath comes before StartMove, because it fills the spline and works out
 * the speed. With fewer than two points there is nothing to travel, so the pin is not placed and
 * the drawn curve is left as it is. The movers share one count of holds: while it is above 0, none
 * of them advances.
 */
#include "puzzle/board/pin/path_mover.h"

#include "engine/render/spline.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::Pin::PathMover::Default {

struct Settings {
  float moveSpeed = 1;  // units a second
  FIELDS(moveSpeed)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  std::span<const Vector3> Path() const override { return _path; }
  float Progress() const override { return _progress; }

  void SetPath(std::vector<Vector3> points, int type, bool isClosed) override {
    _path = std::move(points);
    std::vector<Engine::SplinePoint> controls;
    for (auto& point : _path) controls.push_back({.position = point, .normal = {1, 0, 0}});
    splineObject->SetPoints(controls);
    splineObject->SetType(static_cast<Engine::SplineType>(type));
    splineObject->SetClosed(isClosed);
    _isLoop = isClosed;
    float length = splineObject->Length();
    // Progress covers the whole curve from 0 to 1, so at 2 units a second a curve of 8 units
    // advances by 0.25 a second. A curve without length gets 0, which avoids a division by zero.
    _progressSpeed = length > 0 ? settings->moveSpeed / length : 0;
  }

  void SetProgress(float progress) override {
    _progress = std::clamp(progress, 0.f, 1.f);
    PlacePin();
  }

  void StartMove() override {
    Hold(false);
    if (_path.size() > 1) RunTick();
  }
  /// All others wait for it, or a wheel of pins would lose its shape.
  void StopMove() override { Hold(_path.size() > 1); }

  void Show() override { Sink(0.46f); }
  void Hide() override { Sink(1); }

 private:
  Asset<Settings> settings;
  Ref<Engine::Spline> splineObject;
  Ref<Engine::PiecesRenderer> splineMesh;
  FIELDS(settings, splineObject, splineMesh)

  void OnDispose() override { Hold(false); }
  void OnReset() override {
    Hold(false);
    StopTick();
    _path.clear();
    splineObject->SetPoints({});
  }

  // Adds only the change of this mover's own hold to the shared count: 1 - 0 when it begins, 0 - 1
  // when it ends, 0 when repeated. So reset and dispose can release a hold that was never taken.
  void Hold(bool holds) { _held += holds - std::exchange(_holds, holds); }

  void OnTick(float deltaTime) override {
    if (_held > 0) return;
    _progress += _progressSpeed * deltaTime;
    if (_progress > 1 || _progress < 0) {
      // On an open curve 1.2 has passed one end: 0.2 is left, mirrored to 0.8, and the pin turns
      // back. From -0.3 the floor is -1, which leaves 0.7 and then 0.3. An even count, as in 2.3,
      // means two turns, so the direction stays. A loop just goes on from 0.2.
      float endsPassed = std::floor(_progress);
      _progress -= endsPassed;
      if (!_isLoop && std::fmod(endsPassed, 2) != 0) {
        _progress = 1 - _progress;
        _progressSpeed = -_progressSpeed;
      }
    }
    PlacePin();
  }

  void PlacePin() {
    if (_path.size() > 1) Data().pin.SetPosition(splineObject->PositionAt(_progress));
  }

  /// How deep the drawn curve lies in the board.
  void Sink(float depth) {
    if (_path.size() > 1) splineMesh->SetOffset({0, depth});
  }

  std::vector<Vector3> _path;
  float _progress = 0, _progressSpeed = 0;  // the speed is below 0 on the way back
  bool _isLoop = false;
  bool _holds = false;
  static inline int _held = 0;  // pins, by bands that got caught
};

static const NamedComponent<Processor> mover("Pin.PathMover");

}  // namespace Vadirivu::VodavaVozazu::Pin::PathMover::Default
