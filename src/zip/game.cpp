#include "zip/game.h"

#include "engine/ui/pointer.h"
#include "puzzle/zips/slider_drag.h"
#include "stage/camera/camera.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::ZipPuzzle::Game {

namespace Default {
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    container->Init();
    input->Init();
    loader->Init({container});
    SharedData::DI().Register<IProcessor>(*this);
  }
  FIELDS(container, input, loader, loops, presets)
};
static const NamedComponent<Processor> game("Zip.Game");
}  // namespace Default

/// The slider follows the finger on the plane of the table.
namespace Input {
class Processor final : public ActivatableProcessorBase<IProcessor> {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>().main; }
  void OnActivate() override { RunTick(Phase::PreLateUpdate); }
  void OnDeactivate() override {
    StopTick();
    _drag.End();
  }
  void OnTick(float) override {
    if (isHeld || InputBlock::IsAny()) return _drag.End();
    auto touches =
        CurrentTouches([this](auto& point) { return _camera->ScreenPointToRay(point); }, Engine::IsOverUi);
    if (std::ranges::none_of(touches,
                             [this](auto& touch) { return touch.InputData.TouchID == _drag.Finger(); }))
      _drag.End();  // the system has taken the finger away
    for (auto& [finger, isDown, isUp] : touches) {
      if (isDown && !finger.IsOverUI) _drag.Begin(finger);
      float distance;
      if (finger.WorldRay.Meets(Vector3(0), {1, 0, 0}, distance))
        _drag.MoveTo(finger, finger.WorldRay.At(distance));
      if (isUp) _drag.End(finger);
    }
  }

  Ref<Sprocklet::Camera::Main::IProcessor> _camera;
  SliderDrag _drag;
};
static const NamedComponent<Processor> input("Zip.Input");
}  // namespace Input

}  // namespace Vadirivu::ZipPuzzle::Game
