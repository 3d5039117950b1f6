#include "puzzle/challenges/challenges.h"
#include "ui/widgets/tutorial_hands.h"

// How a big board of a challenge is shown: it is more than fits on the screen.

namespace Vadirivu::VodavaVozazu::Challenges {

/// First from near, then the camera goes back until all of it is seen.
class ShowBigBoard final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::Big)) co_return;
    auto& camera = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
    struct Ending {
      ~Ending() {
        camera.SetBlendType(blendType);
        if (wasActive) input.Activate();
      }
      Sprocklet::Camera::IProcessor& camera;
      IInputManager& input;
      int blendType = camera.BlendType();
      bool wasActive = input.IsActive();
    } ending{camera, *Puzzle().gameplay->input};
    ending.input.Deactivate();
    camera.SetBlendType(blendType);
    auto& bounds = *camera.bounds;
    bounds.Activate();
    bounds.zoom = bounds.MaxZoom() - distance;
    bounds.RefreshImmediately();
    camera.Blender().RefreshImmediately();
    bounds.zoom = 0;
    bounds.RefreshImmediately();
    camera.Blender().Refresh();
    co_await WaitUntil([&camera] { return !camera.Blender().IsBlending(); }, t);
  }
  int blendType = 0;
  float distance = 5;  // from the nearest place
  FIELDS(blendType, distance)
};
static const NamedComponent<ShowBigBoard> showBigBoard("Challenges.ShowBigBoard");

/// The player learns to look closer: until then he can do nothing else.
class TeachZoom final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::Big)) co_return;
    struct OnlyZoom {
      OnlyZoom() {
        input.Activate();
        input.DeactivateAllLayers();
        input.ActivateLayer(static_cast<int>(InputLayer::CameraZoom));
      }
      ~OnlyZoom() {
        input.ActivateAllLayers();
        if (!wasActive) input.Deactivate();
      }
      IInputManager& input = *Puzzle().gameplay->input;
      bool wasActive = input.IsActive();
    } onlyZoom;
    auto& bounds = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().bounds;
    bounds.Activate();
    CancellationSource lesson(t);
    ShowUntil(*UIMain::Get().GetWindow<TutorialHands>().zoomHand, lesson.Token());
    co_await WaitUntil([&bounds] { return bounds.zoom > 0; }, t);
    lesson.Cancel();
    co_await Delay(endDelay, t);
  }
  float endDelay = 0;
  FIELDS(endDelay)
};
static const NamedComponent<TeachZoom> teachZoom("Challenges.TeachZoom");

}  // namespace Vadirivu::VodavaVozazu::Challenges
