#include "shell/loops.h"
#include "stage/camera/camera.h"
#include "ui/splash/splash.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"

// The splash covers the screen while one level makes way for the next.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// Fades in; as soon as that is done, it fades out again by itself.
namespace UISplash {
class Processor final : public ScreenLoopProcessorBase<IProcessor, HUD> {
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    Screen().ShowImmediately();
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await ToolKit::AsyncWaitForCompletion(ShowInLoop(Splash()), t);
    co_return LoopResult::Success;
  }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    HideInLoop(Splash());
  }
  SplashView& Splash() const { return *Screen().splashView; }
};
static const NamedComponent<Processor> loop("Shell.UISplash");
}  // namespace UISplash

/// Gives it the colour behind the scene.
namespace SplashColorLoad {
class Processor final : public ScreenLoopProcessorBase<IProcessor, HUD> {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Camera::IProcessor>(); }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    Screen().splashView->SetBackgroundColor(_camera->main->BackgroundColor());
    co_return LoopResult::Success;
  }
  Ref<Camera::IProcessor> _camera;
};
static const NamedComponent<Processor> loop("Shell.SplashColorLoad");
}  // namespace SplashColorLoad

namespace SplashColorReset {
class Processor final : public ScreenLoopProcessorBase<IProcessor, HUD> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    Screen().splashView->SetBackgroundColor(defaultColor);
    co_return LoopResult::Success;
  }
  Color defaultColor;
  FIELDS(defaultColor)
};
static const NamedComponent<Processor> loop("Shell.SplashColorReset");
}  // namespace SplashColorReset

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
