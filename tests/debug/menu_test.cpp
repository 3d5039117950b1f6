/*
 * Plays the game through its debug menu and checks that what the menu shows and what the game does
 * agree. Rows are read and set by name with Get and Set, or touched with Tap, which turns an
 * object's place on the canvas into a press on the screen. Time moves on when Pass or WaitForLevel
 * runs frames. The scene, the preferences and the shared data outlive a single test, so rows, time
 * scale and touches are put back before the next one.
 */
#include "debug/font_helper.h"
#include "debug/screen.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "engine/text/font.h"
#include "engine/ui/canvas.h"
#include "services/progress/info.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/sound/audio_switcher.h"
#include "shell/level_player.h"
#include "stage/camera/camera.h"
#include "toolkit/date_time.h"

namespace Vadirivu::Debug {

namespace {

using Engine::FrameLoop, Engine::Preferences, Sprocklet::LevelPlayer;
using Tornquil::RemoteConfig::LevelConfig, Tornquil::RemoteConfig::RemoteConfig;

/// The game with its menu, from the first level on.
struct MenuTest : testing::Test {
  // The preferences are emptied before the game starts, so that rows such as Gems begin with the
  // values the tests expect.
  static void SetUpTestSuite() {
    Engine::Screen::Get().Resize({540, 960});
    Preferences::Get().DeleteAll();
    Start();
  }
  static void TearDownTestSuite() {
    // The scene goes first and twelve frames follow, so its objects are gone before the shared
    // data is reset.
    scene.reset();
    Pass(0.2f);
    SharedData::Reset();
    Preferences::Get().DeleteAll();
  }
  // Also called in the middle of a test for a second start. emplace destroys a scene that is still
  // there.
  static void Start() {
    scene.emplace("Game");
    Template<>("debug/game.json").Clone(scene->Root());
    WaitForLevel();
    for (int i = 0; i < 300 && !DebugScreen::Get().IsLive(); ++i) FrameLoop::Get().RunFrame();
  }

  // Counts 60 frames to a second. Taking off half a frame rounds to the nearest count: 0.05 gives
  // 2.5 and so three frames, 0.02 gives 0.7 and so one.
  static void Pass(float seconds) {
    for (int i = 0; i < seconds * 60 - 0.5f; ++i) FrameLoop::Get().RunFrame();
  }
  // Waits for up to 1200 frames, 20 seconds of the game, and returns at once if a level is already
  // there.
  static void WaitForLevel() {
    for (int i = 0; i < 1200 && !LevelPlayer::Current(); ++i) FrameLoop::Get().RunFrame();
    ASSERT_TRUE(LevelPlayer::Current());
  }
  // Sets the first row with this word. What the row throws reaches the caller, which
  // GoesToAnyLevel needs for "twelve".
  static void Set(const std::string& word, const std::string& value = "") {
    for (auto& section : Sections())
      for (auto& row : RowsOf(section))
        if (row.Word() == word) return row.set(value);
    FAIL() << word;
  }
  // An unknown word gives a sentence that no expected value equals, so the comparison in the test
  // fails and prints it.
  static std::string Get(const std::string& word) {
    for (auto& section : Sections())
      for (auto& row : RowsOf(section))
        if (row.Word() == word) return row.get();
    return "there is no such row";
  }
  // A wrong path fails the test here, but the caller still gets an object to work with and not a
  // null pointer.
  static SceneObject& At(const std::string& path) {
    auto* object = scene->Root().Find("Game/Debug/DebugScreen/Safe/" + path);
    EXPECT_TRUE(object) << path;
    return object ? *object : None<SceneObject>();
  }
  static void Tap(const std::string& path) {
    auto& element = At(path);
    auto place = Engine::Canvas::Of(element).ToScreen(element.Get<Engine::Rectangle>().Center());
    // Press and release come without a frame between them. The six frames after them let the game
    // answer the touch.
    Engine::Input::Get().Press(0, place);
    Engine::Input::Get().Release(0);
    Pass(0.1f);
  }

  // Optional, so that a test can destroy the game and start it again.
  static inline std::optional<Engine::Scene> scene;
};

// The order of the cases matters, as each goes on from the level the last one reached: 0, two
// steps to 2, a jump to 12, -3 which stays at 12, back to 11, and 11 again.
TEST_F(MenuTest, GoesToAnyLevel) {
  auto& info = SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
  struct Case {
    std::vector<std::pair<const char*, const char*>> rows;
    int level;
  };
  for (auto& [rows, level] :
       {Case{{{"Previous", ""}}, 0}, Case{{{"Next", ""}, {"Next", ""}}, 2}, Case{{{"GoToLevel", "12"}}, 12},
        Case{{{"GoToLevel", "-3"}}, 12}, Case{{{"Previous", ""}}, 11}, Case{{{"Reload", ""}}, 11}}) {
    // A challenge is marked as running before each case. Going to a level must clear it to -1,
    // while Reload must keep the 3.
    info.ChallengeID.Set(3);
    auto* before = LevelPlayer::Current();
    ASSERT_TRUE(before);
    for (auto& [row, value] : rows) Set(row, value);
    // Three frames are enough for the old level to go, but must not be enough for the new one to
    // appear.
    Pass(0.05f);
    EXPECT_FALSE(LevelPlayer::Current()) << "the level goes on";
    WaitForLevel();
    EXPECT_EQ(info.CurrentLevelNumber.Value(), level);
    EXPECT_EQ(info.LastUnlockedLevelNumber.Value(), level);
    EXPECT_EQ(info.ChallengeID.Value(), rows[0].first == std::string("Reload") ? 3 : -1);
    // Reload has left the 3 in place, and later tests shall not start in a challenge.
    info.ChallengeID.Set(-1);
  }
  EXPECT_THROW(Set("GoToLevel", "twelve"), std::invalid_argument);
  Pass(0.1f);
  EXPECT_TRUE(LevelPlayer::Current()) << "nothing has stopped";
}

TEST_F(MenuTest, RowsChangeTheGame) {
  auto& store = Preferences::Get();
  auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
  // Taken before any row is set, so the clock can be compared with it once HoursAhead has moved it
  // by 30.
  auto now = DateTime::Now();
  struct Case {
    // What the row shows at first, and also what is set again at the end of the case.
    const char *row, *value, *before;
    std::function<bool()> hasEffect;
  };
  for (auto& [row, value, before, hasEffect] : {
           Case{"Gems", "500", "0",
                [&] { return SharedData::SoftGems == 500 && saver.Deserialize<int>("soft_gems") == 500; }},
           Case{"Keys", "2", "0", [&] { return saver.Deserialize<int>("collected_keys") == 2; }},
           Case{"Hammers", "7", "0", [&] { return saver.Deserialize<int>("idler_hammers") == 7; }},
           Case{"Speed", "0.5", "1", [] { return FrameLoop::Get().timeScale == 0.5f; }},
           Case{"HoursAhead", "30", "0", [&] { return (DateTime::Now() - now) / DateTime::Hour == 30; }},
           Case{"Language", "Ger", "Eng",
                [] { return OmbKit::Get().getLocalizedString("start_failed").starts_with("Spieldateien "); }},
           Case{"gems_per_level", "25", "10",
                [] { return RemoteConfig::GetConfig<LevelConfig>().GemsPerLevel == 25; }},
           Case{"TestGroup", "C", "None", [&] { return store.Text("abcd_test") == "C"; }},
           Case{"HideTheUI", "on", "off",
                [&] { return scene->Root().Find("Game/UI")->Get<Engine::CanvasGroup>().alpha == 0; }},
           Case{"HideFramesPerSecond", "off", "on", [] { return At("FramesPerSecond").IsActive(); }},
           Case{"31ThingsHaveBurst", "on", "off",
                [&] { return saver.Deserialize<int>("rubber_challenge_crushed_items_count") == 31; }},
       }) {
    // Fails too if an earlier test has left this row changed.
    EXPECT_EQ(Get(row), before) << row;
    Set(row, value);
    EXPECT_TRUE(hasEffect()) << row;
    EXPECT_EQ(Get(row), value) << row;
    // Shows that the change can be undone, and leaves the game as the next case and the next test
    // expect it.
    Set(row, before);
    EXPECT_EQ(Get(row), before) << row;
  }
}

TEST_F(MenuTest, EachRowTakesWhatItShows) {
  for (auto& section : Sections())
    for (auto& row : RowsOf(section)) {
      // Buttons and facts hold no value that could be written back.
      if (row.kind == RowKind::Button || row.kind == RowKind::Fact) continue;
      auto shown = row.get();
      EXPECT_NO_THROW(row.set(shown)) << row.name;
      EXPECT_EQ(row.get(), shown) << row.name;
    }
  // A row that starts the level anew when set gets these frames to do so, and the next test finds
  // a level running.
  Pass(0.1f);
  WaitForLevel();
}

TEST_F(MenuTest, IsUsedByTouch) {
  auto& root = At("DebugMenuRoot");
  Tap("OpenDebugScreenButton");
  EXPECT_TRUE(root.IsActive());
  Tap("DebugMenuRoot/PageButtons/PursePage");
  EXPECT_EQ(root.Find("Page/Content/GoToLevel"), nullptr);

  auto& message = At("DebugMenuRoot/Message").Get<Engine::Label>();
  // Counts on the purse being empty, so that one step up gives 1.
  Tap("DebugMenuRoot/Page/Content/Gems/More");
  EXPECT_EQ(SharedData::SoftGems, 1);
  // The order matters: "4o" ends in a letter and must be refused as a whole, which shows in the 40
  // of the case before it staying.
  for (auto& [typed, gems, complaint] :
       {std::tuple{"40", 40, ""}, std::tuple{"4o", 40, "\"4o\" is no number"}}) {
    Tap("DebugMenuRoot/Page/Content/Gems/Field");
    Engine::Input::Get().Type(typed);
    // The line break ends the typing and hands the text to the row.
    Engine::Input::Get().Type("\n");
    Pass(0.05f);
    EXPECT_EQ(SharedData::SoftGems, gems);
    EXPECT_TRUE(message.text.ends_with(complaint)) << message.text;
  }
  Set("Gems", "0");

  Tap("DebugMenuRoot/PageButtons/ViewPage");
  Tap("DebugMenuRoot/Page/Content/HideTheButtonOfThisMenu");
  Tap("DebugMenuRoot/Page/Content/HideTheUI");
  Tap("DebugMenuRoot/CloseDebugScreenButton");
  EXPECT_FALSE(root.IsActive());

  // Both are remembered by the game's next start. The button can be touched all the same.
  Set("daily_reward_version", "0");  // or the daily gift would stand before the level
  // From here on root and message refer to objects that are gone, so the lines below look
  // everything up again.
  scene.reset();
  // Written between the two starts and past the menu, so it is the start itself that has to drop
  // it.
  Preferences::Get().Set("abcd_test", "b");
  Start();
  EXPECT_EQ(Preferences::Get().Text("abcd_test"), "") << "there is no such group";
  EXPECT_EQ(At("OpenDebugScreenButton").Get<Engine::CanvasGroup>().alpha, 0);
  EXPECT_EQ(scene->Root().Find("Game/UI")->Get<Engine::CanvasGroup>().alpha, 0);
  Tap("OpenDebugScreenButton");
  EXPECT_TRUE(At("DebugMenuRoot").IsActive());
  // The hidden state is stored and would follow into the next tests.
  Set("HideTheUI", "off");
  Set("HideTheButtonOfThisMenu", "off");
  Tap("DebugMenuRoot/CloseDebugScreenButton");
}

TEST_F(MenuTest, RingsFollowTheFingers) {
  auto& rings = *scene->Root().Find("Game/Debug/DebugScreen/Touches");
  auto shown = [&] {
    std::string places;
    for (auto& ring : rings.Children())
      if (ring->IsActive()) {
        // Rings are placed on the canvas but fingers on the screen, so both are compared in screen
        // points, rounded to whole ones.
        auto place = Engine::Canvas::Of(rings).ToScreen(ring->transform.Position());
        places += fmt::format("{:.0f},{:.0f} ", place.x, place.y);
      }
    return places;
  };
  auto& input = Engine::Input::Get();
  Set("ShowTouches", "on");
  for (int finger : {1, 2, 3}) input.Press(finger, {10 * finger, 20});
  Pass(0.02f);
  EXPECT_EQ(shown(), "10,20 20,20 30,20 ");
  input.Release(1);
  input.Move(3, {300, 40});
  Pass(0.04f);
  EXPECT_EQ(shown(), "20,20 300,40 ");
  Set("ShowTouches", "off");
  Pass(0.02f);
  EXPECT_EQ(shown(), "");
  // Fingers 2 and 3 are still down though their rings are hidden. Left so, they would reach into
  // the next test.
  for (int finger : {2, 3}) input.Release(finger);
  Pass(0.05f);
}

TEST_F(MenuTest, SwitchesMoveWhileTheGameStandsStill) {
  Tap("OpenDebugScreenButton");
  DebugScreen::Get().OpenPage("Sound");
  auto& row = At("DebugMenuRoot/Page/Content/MuteMusic");
  auto& toggle = row.Get<UIBuilder::UIToggle>();
  auto knob = [&] { return row.Find("Switch/Knob")->Get<Engine::Rectangle>().AnchoredPosition().x; };
  std::string heard;
  // Declared after heard, so it is destroyed before the string that the subscribers write to.
  CancellationSource untilEnd;
  toggle.ValueSetOn.Subscribe(untilEnd.Token(), [&] { heard += "on "; });
  toggle.ValueSetOff.Subscribe(untilEnd.Token(), [&] { heard += "off "; });
  toggle.OnValueChange.Subscribe(untilEnd.Token(), [&](bool isOn) { heard += isOn ? "1 " : "0 "; });
  FrameLoop::Get().timeScale = 0;
  toggle.SetValueAnimated(false);
  toggle.SetValueAnimated(true);
  toggle.SetValueAnimated(true, true);
  // The first call tells nothing, as the switch is off already. The second turns it on, and the
  // third tells the same value again because of its second argument.
  EXPECT_EQ(heard, "on 1 on 1 ");
  Pass(0.1f);
  // The knob rests at -33 when off. It must have left that place although the time scale is 0.
  EXPECT_GT(knob(), -33);
  toggle.SetValueAnimated(false);  // at once after the other
  Pass(0.5f);
  EXPECT_EQ(knob(), -33);
  FrameLoop::Get().timeScale = 1;
  EXPECT_FALSE(Sound::MusicMute);
  Tap("DebugMenuRoot/CloseDebugScreenButton");
}

TEST_F(MenuTest, EachLetterIsLeftToOneFont) {
  auto& helper = Engine::FindLive<FontHelper>();
  // The second path leads to the same file as the first but counts as a font of its own, which
  // makes it the copy to be cleared.
  helper.fontassets = {"fonts/Quicksand-Bold.ttf", "fonts/../fonts/Quicksand-Bold.ttf",
                       "fonts/Cyrillic-Bold.ttf"};
  auto has = [&](std::size_t font, char32_t letter) {
    return Engine::Font::Load(helper.fontassets[font]).Has(letter);
  };
  helper.textLabel->text = "ÄЖ";
  auto drawing = helper.FillAssets();
  // Filling takes about six seconds of frames: not done after 5.9, done after 6.1.
  Pass(5.9f);
  EXPECT_FALSE(drawing.IsDone());
  Pass(0.2f);
  EXPECT_TRUE(drawing.IsDone());
  EXPECT_TRUE(has(0, U'Ä') && has(1, U'Ä') && has(2, U'Ж'));
  EXPECT_FALSE(has(1, U'Ö')) << "a static font draws no others";
  helper.RemoveCopies();
  // Ä stays with the first font that has it and leaves the second. Ж has no copy and stays.
  EXPECT_TRUE(has(0, U'Ä') && !has(1, U'Ä') && has(2, U'Ж'));
  // Load gives the same font for the same path, so a font left static would stay so for whoever
  // loads it next.
  for (auto& font : helper.fontassets) Engine::Font::Load(font).isDynamic = true;
}

}  // namespace

}  // namespace Vadirivu::Debug
