#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/loops.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "toolkit/collections.h"

// What lies behind a level changes between two of them.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// Paints the background in the colour whose turn it is.
namespace BackgroundLoad {

struct ItemData {
  int id = 0;
  Engine::Color color;
  int GetID() const { return id; }
  FIELDS(id, color)
};

class Processor final : public AsyncLoopProcessorBase<IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    auto& di = SharedData::DI();
    auto& saver = di.TryResolve<Shared::Saver::IProcessor>();
    auto* item = FindById(sequence, saver.Deserialize<int>(SaverKeys::CameraBackgroundID));
    di.TryResolve<Camera::IProcessor>().main->SetBackgroundColor(item ? item->color : defaultColor);
    saver.Serialize(static_cast<int>(sequence.size()), SaverKeys::CameraBackgroundsCount);
    co_return LoopResult::Success;
  }
  std::vector<ItemData> sequence;
  Color defaultColor;
  FIELDS(sequence, defaultColor)
};
static const NamedComponent<Processor> loop("Shell.BackgroundLoad");

}  // namespace BackgroundLoad

/// Gives the next colour its turn.
namespace BackgroundUnload {
class Processor final : public AsyncLoopProcessorBase<IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    auto& di = SharedData::DI();
    auto& saver = di.TryResolve<Shared::Saver::IProcessor>();
    int next = saver.Deserialize<int>(SaverKeys::CameraBackgroundID) + 1;
    if (next >= saver.Deserialize<int>(SaverKeys::CameraBackgroundsCount)) next = 0;
    saver.Serialize(next, SaverKeys::CameraBackgroundID);
    di.TryResolve<Camera::IProcessor>().main->SetBackgroundColor(defaultCameraBackgroundColor);
    co_return LoopResult::Success;
  }
  Color defaultCameraBackgroundColor;
  FIELDS(defaultCameraBackgroundColor)
};
static const NamedComponent<Processor> loop("Shell.BackgroundUnload");
}  // namespace BackgroundUnload

/// Shows or hides the environment.
template <void (IMainAnimator::*Switch)()>
class EnvSwitch final : public AsyncLoopProcessorBase<IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    (*SharedData::DI().TryResolve<Environment::IProcessor>().background->main.*Switch)();
    co_return LoopResult::Success;
  }
};
static const NamedComponent<EnvSwitch<&IMainAnimator::ShowImmediately>> envShow("Shell.EnvShow");
static const NamedComponent<EnvSwitch<&IMainAnimator::HideImmediately>> envHide("Shell.EnvHide");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
