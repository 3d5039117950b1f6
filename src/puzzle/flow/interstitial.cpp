#include "puzzle/level/game.h"
#include "services/progress/toy_shop.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "ui/splash/splash.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A film between two levels. The splash covers the screen before it and stays until the next sequence takes
/// it away.
class Interstitial final : public ScreenLoopProcessorBase<IProcessor, HUD> {
  void OnInit() override {
    OmbKitWrapper::RewardAdsShown.Subscribe(Token(),
                                            [this] { _lastFilm = Engine::FrameLoop::Get().UnscaledNow(); });
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    using namespace Tornquil::RemoteConfig;
    std::string placement = interId;
    if (!RemoteConfigExtensions::CanDisplay(RemoteConfig::GetConfig<AdsConfig>().InterstitialDisplayPeriods,
                                            Puzzle().info->CurrentLevelNumber) ||
        !OmbKit::Get().isInterstitialAvailable(placement) || IsToyShopNew() ||
        Engine::FrameLoop::Get().UnscaledNow() - _lastFilm < restAfterFilm)
      co_return LoopResult::Success;
    co_await ToolKit::AsyncWaitForCompletion(ShowInLoop(*Screen().splashView), t);
    co_await OmbKitWrapper::AsyncShowInterstitial(placement, t);
    co_return LoopResult::Success;
  }

  /// The player can open the toy shop for the first time: nothing disturbs that.
  static bool IsToyShopNew() {
    return SharedData::DI().Resolve<Idler::Game::Info::IProcessor>().CanShowIdlerEnterTutorial();
  }

  ToolKit::InterstitialKey interId;
  float restAfterFilm = 30;  // seconds: nobody sees two in a row
  FIELDS(interId, restAfterFilm)
  double _lastFilm = -1000;
};

static const NamedComponent<Interstitial> interstitial("Puzzle.Interstitial");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
