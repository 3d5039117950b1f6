#include "engine/platform/preferences.h"
#include "framework/optimizer.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"
#include "shell/app_version_handler.h"
#include "shell/game.h"
#include "ui/splash/splash.h"
#include "ui/views/buttons.h"

namespace Vadirivu {

using Tornquil::RemoteConfig::RemoteConfig;

/// A step that the game can do without.
template <class Step>
static void Try(const char* name, Step step) {
  try {
    step();
  } catch (const std::exception& error) {
    LogError("start-up goes on without {}: {}", name, error.what());
  }
}

/// So long the publisher may take to answer. Then the game starts without what he would send.
constexpr float publisherSeconds = 10;

/// The program's first component: it shows the splash, prepares everything behind it and hands over to the
/// game.
class GameStarter final : public Engine::Component {
 public:
  /// Forgets the number that is saved without a name.
  void ResetGameplayPrefs() { Saver().Clear<int>(""); }

 private:
  void OnCreate() override { AsyncInit().Forget(); }

  Task<> AsyncInit() {
    co_await NextFrame(Token());  // by then all that it refers to is there
    std::optional<Task<>> logoShown;
    try {
      ReadFirstRun();
      ShowSplash();
      for (auto& file : needed)
        if (Engine::LoadData(file).kind == Engine::Data::Kind::Null)
          throw std::runtime_error(file + " is damaged");
      if (!game) throw std::runtime_error("there is no game");
      logoShown = ShowLogo();  // meanwhile all is prepared
      co_await Optimize();
      Report("init_optimization");
      co_await WaitForPublisher();
      Report("omb_kit_init_0");
      InitServices();
      Report("init_configs");
      UIMain::Get().Init();
      game->Init({appVersionHandler});
      Report("init_game");
    } catch (const std::exception& error) {
      ShowFailure(error.what());
      co_return;
    }
    co_await std::move(*logoShown);
    Report("logo_show_ended");
    if (debugEnabled)
      for (auto& menu : debugMenus) menu->SetActive(true);
    Try("telling the publisher", [] { OmbKit::Get().trackApplicationLoaded(); });
    supportButton->SetInteractable(false);
    splash->Hide();
    SharedData::IsNameSeen = false;
    Sound::SystemMute = false;
  }

  void ReadFirstRun() {
    auto& stored = Engine::Preferences::Get();
    SharedData::IsFirstRun = stored.Int(SaverKeys::AppFirstRunKey, 1) != 0;
    if (!SharedData::IsFirstRun) return;
    stored.Set(SaverKeys::AppFirstRunKey, 0);
    stored.Save();
  }

  void ShowSplash() {
    splash->Init();
    logo->Init();
    logoNew->Init();
    supportButton->Init();
    splash->ShowImmediately();
    SharedData::IsNameSeen = true;
    supportButton->ShowImmediately();
    supportButton->OnClickEvent.Subscribe(Token(), [] { OmbKit::Get().openSupportPage(); });
  }

  Task<> WaitForPublisher() {
    double latest = Engine::FrameLoop::Get().UnscaledNow() + publisherSeconds;
    co_await WaitUntil(
        [=] { return OmbKit::Get().isReady() || Engine::FrameLoop::Get().UnscaledNow() > latest; }, Token());
  }

  Task<> Optimize() {
    try {
      optimizer->Init();
      co_await AsyncOptimize(*optimizer, Token());
    } catch (const std::exception& error) {
      LogError("start-up goes on without its optimisation: {}", error.what());
    }
  }

  void InitServices() {
    OmbKitWrapper::Init();
    Try("the banner", [] { OmbKit::Get().showBanner(); });
    appVersionHandler->Init();
    appVersionHandler->ProcessRemoteConfig();
    RemoteConfig::InitConfigs();
  }

  Task<> ShowLogo() {
    try {
      co_await WaitForPublisher();
      // As it was sent today: the player's own value is that of his first start.
      if (OmbKit::Get().configNumber("satisfy_version") == 1) {
        co_await logoNew->AnimateAppearance(Token());
      } else {
        co_await ToolKit::AsyncWaitForCompletion(logo->Show(), Token());
      }
    } catch (const std::exception& error) {
      LogError("start-up goes on without its logo: {}", error.what());
    }
  }

  /// The very first launch is reported to the publisher, stage by stage.
  void Report(const char* stage) {
    if (SharedData::IsFirstRun) Try("a report", [=] { OmbKitWrapper::TrackInitEvent(stage); });
  }

  void ShowFailure(const std::string& why) {
    LogError("the game can't start: {}", why);
    failure->SetText(OmbKitWrapper::GetLocalizedString("start_failed"));
    failure->Object().SetActive(true);
  }

  Ref<Sprocklet::Game::IProcessor> game;
  Ref<Sprocklet::AppVersionHandler::IProcessor> appVersionHandler;
  Ref<IOptimizerProcessor<>> optimizer;
  Ref<View> splash, logo;
  Ref<LogoView> logoNew;
  Ref<ButtonView> supportButton;
  Engine::OptionalRef<Engine::Label> failure;  // shown when nothing else can be
  std::vector<std::string> needed;             // files without which a player would be locked in somewhere
  bool debugEnabled = false;
  std::vector<Ref<SceneObject>> debugMenus;
  FIELDS(game, appVersionHandler, optimizer, splash, logo, logoNew, supportButton, failure, needed,
         debugEnabled, debugMenus)
};

static const NamedComponent<GameStarter> gameStarter("GameStarter");

}  // namespace Vadirivu
