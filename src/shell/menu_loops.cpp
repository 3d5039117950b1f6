#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "services/sound/sounds.h"
#include "shell/info.h"
#include "shell/loops.h"

// From a level to the map.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

using Sprackle::LevelFlags;

/// The map comes next, except after some kinds of levels.
class UpdateLevelMenuState final : public Loop {
  Task<> Run(AsyncTokenEXT) override { co_return; }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    if (except != LevelFlags::None && Has(CurrentLevelFlags().value_or(LevelFlags::None), except)) co_return;
    SharedData::DI().Resolve<Info::IProcessor>().AskForMap();
  }
  LevelFlags except = LevelFlags::None;
  FIELDS(except)
};
static const NamedComponent<UpdateLevelMenuState> updateLevelMenuState("Shell.UpdateLevelMenuState");

/// Asks the player to rate the game, at one level.
class AdsRateMe final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    using namespace Tornquil::RemoteConfig;
    auto& progress = PlayerProgress();
    int level = RemoteConfig::GetConfig<AdsConfig>().RateMeWindowLevel;
    if (progress.CurrentLevelNumber.Value() != level || !progress.IsFirstTimeLevelPass()) co_return;
    co_await Delay(delay, t);
    OmbKit::Get().openRatePrompt();
  }
  float delay = 1;
  FIELDS(delay)
};
static const NamedComponent<AdsRateMe> adsRateMe("Shell.AdsRateMe");

/// Each place has a piece of music of its own.
class SwitchMusic final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    Sound::Switch(SoundType::BackgroundMusic, version);
    co_return;
  }
  int version = 0;
  FIELDS(version)
};
static const NamedComponent<SwitchMusic> switchMusic("Shell.SwitchMusic");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
