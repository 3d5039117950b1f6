/*
 * Plays through the life of the special event's button and reads the outcome from the saved State,
 * not from the view. The fixture switches the event on in the shared config and replaces the clock
 * by a number that only a test moves, while Wait runs frames; so a test can tell played time from
 * time on the clock. The second test feeds presets good and damaged records.
 */
#include "puzzle/challenges/event/event.h"

#include "../hud/above_a_level.h"
#include "engine/input/input.h"
#include "ui/screens/level_screens.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu::Test {

using Sprocklet::Game::Bridge::SpecialEvent::V1::SpecialEventState,
    Sprocklet::Game::Bridge::SpecialEvent::V1::State, Tornquil::RemoteConfig::RemoteConfig,
    Tornquil::RemoteConfig::LevelConfig;

struct Event : AboveALevel {
  Event() : AboveALevel("puzzle/challenges/event.json") {
    RemoteConfig::GetConfig<LevelConfig>().SpecialEvent = 1;
    DateTime::Clock = [this] { return now; };
  }
  ~Event() override {
    RemoteConfig::GetConfig<LevelConfig>().SpecialEvent = 0;
    // The clock holds a pointer to this fixture and must not outlive it.
    DateTime::Clock = {};
  }
  void Relaunch() {
    Restart();
    Open();
    mode->bridges.InitBridges({});
  }
  State Saved() {
    State state;
    state.Load(*saver);
    return state;
  }
  static SpecialEventButtonView& Button() { return *Hud().SpecialEventBtn; }
  static void Touch() {
    Engine::Input::Get().Press(0, {5, 5});
    Engine::Input::Get().Release(0);
  }
  double now = 1.7e9;
};

TEST_F(Event, IsOfferedOnce) {
  auto map = []() -> View& { return UIMain::Get().GetWindow<LevelMenuScreen>(); };
  for (bool isStarted : {false, true}) {
    Engine::Preferences::Get().DeleteAll();
    Relaunch();
    EXPECT_TRUE(Saved().canShow);
    Wait(3);
    EXPECT_FALSE(Saved().isInited) << "nobody has seen it";
    Button().ShowImmediately();
    Wait(10.5f);
    // 30 s less 10.5 leave 19.5, and the label rounds up.
    EXPECT_EQ(Button().Timer->Text(), "0:20");
    Button().HideImmediately();
    Wait(10);
    saver->Save();
    Relaunch();
    // The clock leaps far beyond the countdown, which must not lose a second by it.
    now += 5000;
    Wait(0.5f);
    EXPECT_EQ(Button().Timer->Text(), "0:10") << "it passes while he plays something else";
    Wait(11);
    EXPECT_EQ(Saved().state, SpecialEventState::Unlocked);

    Button().ShowImmediately();
    Touch();
    Wait(5);
    EXPECT_EQ(Button().Timer->Text(), "0:30") << "it would end while he ponders over a board";
    map().ShowImmediately();
    Wait(60);
    EXPECT_EQ(Saved().state, SpecialEventState::Unlocked) << "the telephone lies there";
    {
      InputBlock shop;
      Touch();
      Wait(5);
    }
    EXPECT_GT(Button().Timer->Text(), "0:20") << "he looks at something else";
    if (isStarted) {
      auto state = Saved();
      state.state = SpecialEventState::Started;
      state.Save(*saver);
    }
    // On the map the time runs on only after a touch. Four times 8 s make 32, just more than the
    // 30 that are left at most.
    for (int i = 0; i < 4; ++i) Touch(), Wait(8);
    EXPECT_EQ(Saved().state, isStarted ? SpecialEventState::Started : SpecialEventState::Ended);
    EXPECT_FALSE(Button().IsVisible());
    Relaunch();
    EXPECT_FALSE(Saved().canShow) << "it doesn't come again";
  }
}

TEST_F(Event, StartsAfreshWhenItsRecordIsDamaged) {
  auto make = [this](const char* preset) -> auto& {
    return Template<Sprocklet::Game::Preset::IProcessor>(
               Engine::ParseData(
                   fmt::format(R"({{ "components": {{ "Preset.SpecialEvent": {} }} }})", preset), "preset"))
        .Clone(scene->Root());
  };
  auto &begun = make("{}"), &notBegun = make(R"({"isStarted": false, "flags": "None"})");
  EXPECT_TRUE(!begun.IsReady() && notBegun.IsReady());

  State state;
  state.state = SpecialEventState::Started;
  state.Save(*saver);
  // The record is 32 bytes, with the state in the last four, lowest byte first. The length is
  // given because the literal holds zero bytes.
  EXPECT_EQ(*ToolKit::FromBase64(saver->Deserialize<std::string>(SaverKeys::SpecialEventButtonState)),
            std::string(28, '\0') + std::string("\x02\0\0\0", 4));
  EXPECT_TRUE(begun.IsReady() && !notBegun.IsReady());

  saver->Serialize("no Base64!", SaverKeys::SpecialEventButtonState);
  // The same two presets answer anew after each save, so they read the record at every call. What
  // can't be read counts as an event that has not begun.
  EXPECT_TRUE(!begun.IsReady() && notBegun.IsReady());
  state.isInited = true;  // but when?
  state.Save(*saver);
  EXPECT_TRUE(!begun.IsReady() && notBegun.IsReady());
}

}  // namespace Vadirivu::VodavaVozazu::Test
