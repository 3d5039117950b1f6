#include "puzzle/level/level.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

/// Keeps pins equally easy to touch, however far away the camera is.
namespace Vadirivu::VodavaVozazu::Level::Bridge::InputColliderScaler {

struct Settings {
  float distanceToSize = 0.058f;  // of the camera, for each unit
  FIELDS(distanceToSize)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    Data().level.PinCreated.Subscribe(Token(), [this](auto&) { _lastDistance.reset(); });
    RunTick(Phase::PostLateUpdate);
  }
  void OnActivate() override { _lastDistance.reset(); }

  void OnTick(float) override {
    auto& bounds = *_camera->bounds;
    if (!bounds.IsActive() || !IsActive()) return _lastDistance.reset();
    auto& main = *_camera->main;
    // The zoom changes at once, but the camera gets there later. A new shape of the window moves it, too.
    float distance = glm::dot(main.Forward(), bounds.bounds.center - main.Position());
    if (_lastDistance && std::abs(distance - *_lastDistance) < 0.1f) return;
    _lastDistance = distance;
    for (auto& pin : Data().level.pins) Pin::SetInputColliderSize(*pin, distance * settings->distanceToSize);
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  std::optional<float> _lastDistance;  // for which they were sized
};

static const NamedComponent<Processor> bridge("Puzzle.LevelBridge.InputColliderScaler");

}  // namespace Vadirivu::VodavaVozazu::Level::Bridge::InputColliderScaler

/// Pins bear the sign of the zone into which their band has to fly, as not everybody can tell all skins by their colours.
namespace Vadirivu::VodavaVozazu::Level::Bridge::PinSigns {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  void OnInit() override { RunTick(Phase::PostLateUpdate); }

  void OnTick(float) override {
    for (auto& pin : Data().level.pins) {
      int color = TopColor(*pin);
      pin->view->SetSign(HasZone(color) ? color : -1);
    }
  }
  static int TopColor(const Pin::IProcessor& pin) {
    for (auto& connector : pin.Connectors())
      if (connector->point->IsActive()) return connector->rubber->view->collection->GetID();
    return -1;
  }
  bool HasZone(int color) const {
    return std::ranges::any_of(Data().level.zones, [=](auto& zone) {
      return zone->Type() == ZoneType::Color && zone->view->SkinID() == color;
    });
  }
};

static const NamedComponent<Processor> bridge("Puzzle.LevelBridge.PinSigns");

}  // namespace Vadirivu::VodavaVozazu::Level::Bridge::PinSigns
