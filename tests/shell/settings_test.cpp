/*
 * Taps and frames drive the settings panel and the gem counter of a HUD cloned from templates, and
 * the outcome is read from global switches, the purse and the widgets. The fixture builds the UI
 * in its constructor and can rebuild it in a new scene, which stands for another launch. A bridge
 * is cloned into that scene once the UI is up. The sound, music and haptics switches are
 * process-wide, so the destructor turns them back on and empties the preferences.
 */
#include "../saving.h"
#include "../ui/fixture.h"
#include "engine/platform/preferences.h"
#include "services/progress/purse.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "shell/game.h"
#include "ui/hud/game_hud.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Sprocklet::Game::Test {

static const NamedComponent<Holder<Bridge::IProcessor>> bridgeHolder("Test.BridgeHolder");

struct Bridges : UiTest {
  Bridges() { Start(); }
  ~Bridges() override { End(); }

  void Start() {
    StartSaver(*scene);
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
  // A frame runs between dropping the old scene and resetting the shared data. Preferences are
  // left alone, so the new scene can start from what the old one saved.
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
  Pass(0.5f);
  Tap(Panel().OpenBtn->Object());
  Pass(0.5f);
  EXPECT_TRUE(beside.alpha == 0 && !beside.takesTouches) << "the panel lies on them";
  // Sound isn't tapped, so "music sound knocks" has to shrink to "sound ", with the space that
  // Heard() puts after the word.
  for (auto* button : {&Panel().MusicBtn, &Panel().VibroBtn}) Tap((*button)->Object());
  EXPECT_EQ(Heard(), "sound ");
  Panel().Shut();  // as the next level does it
  Pass(0.5f);
  EXPECT_FALSE(Panel().SoundBtn->IsVisible());
  EXPECT_TRUE(beside.alpha == 1 && beside.takesTouches);

  Restart();
  StartBridge("Bridge.Settings");
  EXPECT_EQ(Heard(), "sound ");
  // This button belongs to a newly cloned panel, so its state can't be a leftover of the old
  // scene.
  EXPECT_FALSE(Panel().MusicBtn->IsSwitched());
}

TEST_F(Bridges, ATouchBesideTheOpenSettingsOnlyShutsThem) {
  StartBridge("Bridge.Settings");
  Panel().ShowImmediately();
  Pass(0.5f);
  Tap(Panel().OpenBtn->Object());
  Pass(0.5f);
  EXPECT_TRUE(Panel().OpenBtn->IsSwitched());
  Engine::Input::Get().Press(0, Engine::Screen::Get().Size() * 0.5f);
  PassFrame();
  // The finger is still down here; the block has to last until the touch is over.
  EXPECT_TRUE(InputBlock::IsAny()) << "no pin feels it";
  Engine::Input::Get().Release(0);
  Pass(0.5f);
  EXPECT_FALSE(InputBlock::IsAny() || Panel().OpenBtn->IsSwitched());
}

TEST_F(Bridges, CountWhatHasArrived) {
  Purse::Add(Currency::Gems, 30);
  StartBridge("Bridge.Counters");
  auto& gems = UIMain::Get().GetWindow<HUD>().SourceGemCounter();
  EXPECT_EQ(gems.Value(), 30);
  {
    Purse::Add(Currency::Gems, 25);
    // The purse already holds 55, but the counter stays at 30 while this object lives. The end of
    // the block destroys it, and the next frame brings the counter to 55.
    Purse::Flying flying(Currency::Gems, 25);
    PassFrame();
    EXPECT_EQ(gems.Value(), 30);
  }
  PassFrame();
  EXPECT_EQ(gems.Value(), 55);
}

}  // namespace Vadirivu::Sprocklet::Game::Test
