#include "engine/render/camera.h"
#include "framework/optimizer.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::Optimizer::Default {

/// Shows the things of a board to a camera of its own, one more in each frame, while the splash is in front:
/// so none of them is loaded when the player already sees the first level.
class Processor final : public ModuleProcessorBase<IOptimizerProcessor<>> {
  void Optimize() override { WarmUp(Token()).Forget(); }
  bool IsComplete() const override { return _isComplete; }
  void OnDispose() override { _isComplete = true; }  // whoever waits for it, goes on

  Task<> WarmUp(CancellationToken token) {
    _isComplete = false;
    camera->Object().SetActive(true);
    co_await ShowThings(token);
    co_await PlayPin(token);
    camera->Object().SetActive(false);
    _isComplete = true;
  }

  Task<> ShowThings(CancellationToken token) {
    co_await NextFrame(token);
    container->SetActive(true);
    for (auto& thing : things) {
      thing->SetActive(true);
      co_await NextFrame(token);
    }
    co_await NextFrame(token);
    container->SetActive(false);
  }

  Task<> PlayPin(CancellationToken token) {
    co_await NextFrame(token);
    Ref pin = pinTemplate.Clone(Object());
    pin->Init();
    pin->animator->main->ShowImmediately();
    pin->animator->lock->Show({0, 0, 1});
    co_await NextFrame(token);
    pin->animator->GetStandard(pinStandardId).Play(0);
    co_await NextFrame(token);
    co_await NextFrame(token);
    pin->Reset();
    pin->Object().Destroy();
  }

  Ref<Engine::Camera> camera;
  Ref<SceneObject> container;
  std::vector<Ref<SceneObject>> things;
  Template<Pin::IProcessor> pinTemplate;
  ID pinStandardId;
  FIELDS(camera, container, things, pinTemplate, pinStandardId)

  bool _isComplete = true;
};

static const NamedComponent<Processor> optimizer("Puzzle.Optimizer");

}  // namespace Vadirivu::VodavaVozazu::Optimizer::Default
