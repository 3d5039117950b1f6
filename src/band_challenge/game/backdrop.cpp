/*
 * Provides two kinds of backdrop under their own component names. One adds nothing to its base;
 * the other swaps the scene's background for a UI picture on Show and brings the scene back on
 * Hide.
 */
#include "band_challenge/game/backdrop.h"

#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::RubberChallenge::Backdrop {

class Ground final : public ModuleProcessorBase<IProcessor> {};
static const NamedComponent<Ground> ground("BandChallenge.Ground");

/// A picture of the UI, which moves while the player chooses a thing.
class UiBackground final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    // Show and Hide use both without a check, so camera and environment must be resolvable by now.
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    _environment = SharedData::DI().TryResolve<Sprocklet::Environment::IProcessor>();
  }
  void Show(bool isChoosing) override {
    using Sprocklet::Camera::WorldUI::UiBackgroundType;
    _environment->background->main->HideImmediately();
    _camera->worldUI->levelBG->Hide();
    _camera->worldUI->uiBG->Show(isChoosing ? UiBackgroundType::Dynamic : UiBackgroundType::Static);
    // The canvas is fitted to the camera on each Show, at the distance set in the fields.
    _camera->worldUI->AdjustWorldCanvasToCamera(distanceFromCamera);
  }
  /// At once: the next scene appears out of the last picture.
  void Hide() override {
    // The levelBG that Show has hidden is not brought back here.
    _camera->worldUI->uiBG->Hide();
    _environment->background->main->ShowImmediately();
  }

  float distanceFromCamera = 50;
  FIELDS(distanceFromCamera)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  Ref<Sprocklet::Environment::IProcessor> _environment;
};
static const NamedComponent<UiBackground> uiBackground("BandChallenge.UiBackground");

}  // namespace Vadirivu::RubberChallenge::Backdrop
