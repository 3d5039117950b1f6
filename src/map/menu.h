#pragma once

#include "services/progress/info.h"
#include "services/saving/saver.h"
#include "shell/main_loop.h"
#include "ui/screens/level_screens.h"
#include "ui/splash/splash.h"

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// The shop opens by itself before some levels, on the way to a new one.
bool IsShopDue();

/// Common to the map and to the list that can replace it.
class LevelMenuLoop : public Loop {
 protected:
  /// Until something is played. However it ends, the menu is closed.
  virtual Task<> Play(CancellationToken token) = 0;
  virtual void Close() = 0;

  static LevelMenuScreen& Screen() { return UIMain::Get().GetWindow<LevelMenuScreen>(); }
  static SplashView& Splash();
  static IAsyncLoop& Find(int id) { return SharedData::DI().Resolve<MainLoop::IProcessor>().GetLoop(id); }
  static Task<> RunLoop(int id) { co_await Find(id).AsyncRun(); }

  /// It was reached a moment ago, and hasn't been shown yet.
  static bool IsNew(int level);
  /// Only once on the way to a level: the player may come back here from another screen, or start the game anew.
  static Task<> OpenShopIfNeeded(int shop, CancellationToken token);

 private:
  Task<> Run(AsyncTokenEXT t) final;
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) final;
  void Leave();
};

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
