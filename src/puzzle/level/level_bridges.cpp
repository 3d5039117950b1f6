#include "puzzle/level/level.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

/// Keeps pins equally easy to touch, however far away the camera is.
namespace Vadirivu::VodavaVozazu::Level::Bridge::InputColliderScaler {

struct Settings {
  float distanceToSize = 0.05f;  // 1 at the usual distance
  FIELDS(distanceToSize)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    Data().level.PinCreated.Subscribe(Token(), [this](auto&) { _lastZoom.reset(); });
    RunTick(Phase::PostLateUpdate);
  }
  void OnActivate() override { _lastZoom.reset(); }

  void OnTick(float) override {
    auto& bounds = *_camera->bounds;
    if (!bounds.IsActive() || !IsActive()) return _lastZoom.reset();
    if (_lastZoom && std::abs(bounds.zoom - *_lastZoom) < 0.1f) return;
    _lastZoom = bounds.zoom;
    auto& main = *_camera->main;
    float distance = glm::dot(main.Forward(), bounds.bounds.center - main.Position());
    for (auto& pin : Data().level.pins) Pin::SetInputColliderSize(*pin, distance * settings->distanceToSize);
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  std::optional<float> _lastZoom;  // at which they were sized
};

static const NamedComponent<Processor> bridge("Puzzle.LevelBridge.InputColliderScaler");

}  // namespace Vadirivu::VodavaVozazu::Level::Bridge::InputColliderScaler
