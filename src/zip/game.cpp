/*
 * Joins the parts of the zip game and turns touches into drags of a slider. The game's processor
 * starts the container, the input and the loader, and then registers itself, which is how
 * ZipGame() finds it. While the input is active, each tick sends the fingers' rays onto a plane
 * and passes the hits to one drag.
 */
#include "zip/game.h"

#include "engine/input/input.h"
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
  void OnActivate() override {
    _isFresh = true;
    RunTick(Phase::PreLateUpdate);
  }
  void OnDeactivate() override {
    StopTick();
    _drag.End();
  }
  void OnTick(float) override {
    if (InputBlock::IsAny()) return _drag.End();
    // Stands after the check for blocked input, so the flag survives blocked ticks and an early
    // finger is taken at the first free one.
    if (std::exchange(_isFresh, false)) TakeEarlyFinger();
    auto touches =
        CurrentTouches([this](auto& point) { return _camera->ScreenPointToRay(point); }, Engine::IsOverUi);
    if (std::ranges::none_of(touches,
                             [this](auto& touch) { return touch.InputData.TouchID == _drag.Finger(); }))
      _drag.End();  // the system has taken the finger away
    for (auto& [finger, isDown, isUp, aim] : touches) {
      // The UI only keeps a drag from beginning; one that has begun goes on above it. Begin, move
      // and end come in this order, so a tap within one frame passes through all three.
      if (isDown && !finger.IsOverUI) _drag.Begin(finger);
      float distance;
      // The plane goes through the origin and faces along x, so each hit has x = 0. The distance
      // is only used when the ray meets it.
      if (finger.WorldRay.Meets(Vector3(0), {1, 0, 0}, distance))
        _drag.MoveTo(finger, finger.WorldRay.At(distance));
      if (isUp) _drag.End(finger);
    }
  }

  /// Whoever couldn't wait until the thing was there, drags on from where his finger came down.
  void TakeEarlyFinger() {
    for (auto& touch : Engine::Input::Get().Touches())
      if (touch.IsDown() && !Engine::IsOverUi(touch.start))
        _drag.Begin({touch.start, _camera->ScreenPointToRay(touch.start), touch.finger, false});
  }

  Ref<Sprocklet::Camera::Main::IProcessor> _camera;
  SliderDrag _drag;
  bool _isFresh = false;
};
static const NamedComponent<Processor> input("Zip.Input");
}  // namespace Input

}  // namespace Vadirivu::ZipPuzzle::Game
