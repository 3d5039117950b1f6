/*
 * Recolours the backdrop from level to level, and shows or hides the environment. The load loop
 * paints the colour whose id is saved, then saves how many colours there are. The unload loop
 * moves the id on. These two saved numbers are all that the pair shares, as unloading doesn't know
 * the list.
 */
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/collections.h"
#include "shell/loops.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

// The environment changes between two levels.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

struct ItemData {
  int id = 0;
  Engine::Color color;
  int GetID() const { return id; }
  FIELDS(id, color)
};

/// Paints what lies behind everything in the colour whose turn it is.
class BackgroundLoad final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& di = SharedData::DI();
    // The saved number is matched with an id, not with a position. Unloading counts from 0 up to
    // the count less one, so the ids should run from 0 without gaps: a gap shows the default
    // colour.
    auto* item = FindById(sequence, Saver().Deserialize<int>(SaverKeys::CameraBackgroundID));
    auto& color = item ? item->color : defaultColor;
    di.TryResolve<Camera::IProcessor>().main->SetBackgroundColor(color);
    di.TryResolve<Environment::IProcessor>().background->view->SetColorBehind(color);
    Saver().Serialize(static_cast<int>(sequence.size()), SaverKeys::CameraBackgroundsCount);
    co_return;
  }
  std::vector<ItemData> sequence;
  Color defaultColor;
  FIELDS(sequence, defaultColor)
};
static const NamedComponent<BackgroundLoad> backgroundLoad("Shell.BackgroundLoad");

/// Gives the next colour its turn.
class BackgroundUnload final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& di = SharedData::DI();
    int next = Saver().Deserialize<int>(SaverKeys::CameraBackgroundID) + 1;
    // With three colours, 1 leads to 2, and 2 to 3, which wraps to 0.
    if (next >= Saver().Deserialize<int>(SaverKeys::CameraBackgroundsCount)) next = 0;
    Saver().Serialize(next, SaverKeys::CameraBackgroundID);
    // The colour behind the environment stays until the next load.
    di.TryResolve<Camera::IProcessor>().main->SetBackgroundColor(defaultCameraBackgroundColor);
    co_return;
  }
  Color defaultCameraBackgroundColor;
  FIELDS(defaultCameraBackgroundColor)
};
static const NamedComponent<BackgroundUnload> backgroundUnload("Shell.BackgroundUnload");

/// Shows or hides the environment.
template <void (IMainAnimator::*Switch)()>
class EnvSwitch final : public Loop {
  // The method is a template argument, so both names below share this body.
  Task<> Run(AsyncTokenEXT) override {
    (*SharedData::DI().TryResolve<Environment::IProcessor>().background->main.*Switch)();
    co_return;
  }
};
static const NamedComponent<EnvSwitch<&IMainAnimator::ShowImmediately>> envShow("Shell.EnvShow");
static const NamedComponent<EnvSwitch<&IMainAnimator::HideImmediately>> envHide("Shell.EnvHide");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
