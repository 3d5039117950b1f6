#include "../ui/fixture.h"
#include "engine/platform/preferences.h"
#include "services/progress/purse.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "shell/game.h"
#include "shell/limited_event.h"
#include "ui/hud/game_hud.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Sprocklet::Game::Test {

static const NamedComponent<Holder<Shared::Saver::IProcessor>> saverHolder("Test.SavingBesideBridges");
static const NamedComponent<Holder<Bridge::IProcessor>> bridgeHolder("Test.BridgeHolder");

struct Bridges : UiTest {
  Bridges() { Start(); }
  ~Bridges() override { End(); }

  void Start() {
    auto& saver = Clone<Holder<Shared::Saver::IProcessor>>(
        R"({ "components": { "Test.SavingBesideBridges": { "held": { "Saver": {} } } } })");
    saver.held->Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(*saver.held);
    ui = Template<UIMain>(Engine::ParseData(R"({
      "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} },
      "children": [{ "template": "ui/hud/game-hud.json" }, { "template": "ui/screens/hud.json" }]
    })",
                                            "ui"))
             .Clone(scene->Root());
    ui->Init();
  }
  static void End() {
    Engine::Preferences::Get().DeleteAll();
    Sound::Mute = Sound::MusicMute = false;
    Haptics::isOn = true;
  }
  void Restart() {
    scene.reset();
    PassFrame();
    SharedData::Reset();
    SharedData::IsFirstLoop = false;
    scene.emplace("Scene");
    Start();
  }
  void StartBridge(const std::string& name) {
    auto& bridge = Clone<Holder<Bridge::IProcessor>>(
        R"({ "components": { "Test.BridgeHolder": { "held": { ")" + name + R"(": {} } } } })");
    bridge.held->Init();
  }
  static SettingsPanel& Panel() { return *UIMain::Get().GetWindow<UI::GameHUD>().SettingsPanel; }
  static std::string Heard() {
    return std::string(Sound::MusicMute ? "" : "music ") + (Sound::Mute ? "" : "sound ") +
           (Haptics::isOn ? "knocks" : "");
  }

  Ref<UIMain> ui;
};

TEST_F(Bridges, KeepWhatThePlayerHasSwitchedOff) {
  StartBridge("Bridge.Settings");
  Panel().ShowImmediately();
  EXPECT_EQ(Heard(), "music sound knocks");
  EXPECT_FALSE(Panel().MusicBtn->IsVisible()) << "the panel is shut";

  auto& beside =
      UIMain::Get().GetWindow<UI::GameHUD>().QuestButton->Object().Parent()->Get<Engine::CanvasGroup>();
  Tap(Panel().OpenBtn->Object());
  Pass(0.5f);
  EXPECT_TRUE(beside.alpha == 0 && !beside.takesTouches) << "the panel lies on them";
  for (auto* button : {&Panel().MusicBtn, &Panel().VibroBtn}) Tap((*button)->Object());
  EXPECT_EQ(Heard(), "sound ");
  Panel().Shut();  // as the next level does it
  Pass(0.5f);
  EXPECT_FALSE(Panel().SoundBtn->IsVisible());
  EXPECT_TRUE(beside.alpha == 1 && beside.takesTouches);

  Restart();
  StartBridge("Bridge.Settings");
  EXPECT_EQ(Heard(), "sound ");
  EXPECT_FALSE(Panel().MusicBtn->IsSwitched());
}

TEST_F(Bridges, CountWhatHasArrived) {
  Purse::Add(Currency::Gems, 30);
  StartBridge("Bridge.Counters");
  auto& gems = UIMain::Get().GetWindow<HUD>().SourceGemCounter();
  EXPECT_EQ(gems.Value(), 30);
  {
    Purse::Add(Currency::Gems, 25);
    Purse::Flying flying(Currency::Gems, 25);
    PassFrame();
    EXPECT_EQ(gems.Value(), 30);
  }
  PassFrame();
  EXPECT_EQ(gems.Value(), 55);
}

TEST_F(Bridges, OfferTheSpecialEventOnce) {
  using Bridge::SpecialEvent::V1::SpecialEventState;
  using namespace Tornquil::RemoteConfig;
  RemoteConfig::GetConfig<LevelConfig>().SpecialEvent = 1;
  double now = 1.7e9;
  DateTime::Clock = [&] { return now; };
  auto saver = []() -> auto& { return SharedData::DI().Resolve<Shared::Saver::IProcessor>(); };
  auto event = [&] {
    Bridge::SpecialEvent::V1::State state;
    state.Load(saver());
    return state;
  };
  auto button = []() -> auto& { return *UIMain::Get().GetWindow<UI::GameHUD>().SpecialEventBtn; };
  auto pass = [&](double seconds) {
    now += seconds;
    Pass(1.1f);
  };

  for (bool isStarted : {false, true}) {
    StartBridge("Bridge.SpecialEvent");
    EXPECT_TRUE(event().canShow);
    pass(100);
    EXPECT_FALSE(event().isInited) << "nobody has seen it";
    button().ShowImmediately();
    pass(0);
    EXPECT_EQ(button().Timer->Text(), "00:00:30");
    Restart();
    StartBridge("Bridge.SpecialEvent");
    pass(5000);
    EXPECT_EQ(event().state, SpecialEventState::None) << "he would miss it";
    button().ShowImmediately();
    pass(0);
    EXPECT_EQ(event().state, SpecialEventState::Unlocked);
    EXPECT_EQ(button().Timer->Text(), "00:00:30");
    if (isStarted) {
      auto state = event();
      state.state = SpecialEventState::Started;
      state.Save(saver());
    }
    pass(31);
    EXPECT_EQ(event().state, isStarted ? SpecialEventState::Started : SpecialEventState::Ended);
    EXPECT_FALSE(button().IsVisible());
    Restart();
    StartBridge("Bridge.SpecialEvent");
    EXPECT_FALSE(event().canShow) << "it doesn't come again";
    Engine::Preferences::Get().DeleteAll();
    Restart();
  }
  DateTime::Clock = {};
  RemoteConfig::GetConfig<LevelConfig>().SpecialEvent = 0;
}

}  // namespace Vadirivu::Sprocklet::Game::Test
