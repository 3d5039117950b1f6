/*
 * Plays the duck and the balloon race from the offer on the map to the prize, with a clock that
 * moves only when a test moves it. Win counts a level, OpenMap and CloseMap start and end the loop
 * that offers races and shows their screens, and Saved reads the state from the saver, as the next
 * start would find it. Open starts everything anew on what was saved, so a test can end the
 * program at a moment of its choice. Join leaves the map open, so CloseMap follows before levels
 * are won.
 */
#include "../saving.h"
#include "../ui/fixture.h"
#include "races/screens.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/mode.h"
#include "toolkit/date_time.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Races {

using VodavaVozazu::Game::Info::IProcessor;

/// The clock and chance are the test's own.
struct RacesTest : UiTest {
  RacesTest() {
    DateTime::Clock = [this] { return now; };
    Random::Get().Seed(1);
    // The preferences are emptied only here; Open leaves them as they are, and that is what makes
    // it a restart.
    Engine::Preferences::Get().DeleteAll();
    // 12 hours, an offer period of 3, 4 levels to the goal, prizes for three places, and one to
    // two hours for each level of the others.
    Duck() = RaceModel{12, 3, 4, {100, 50, 30}, 3600, 7200, 10};
    // The period of 100 keeps this race out of the tests about ducks; those that want it set 3.
    Balloon() = RaceModel{48, 100, 10, {500, 300, 100}, 3600, 7200, 1};
    Open();
  }
  ~RacesTest() override {
    // The clock's lambda points to this fixture and the rules are global, so neither may outlast
    // the test.
    DateTime::Clock = {};
    Tornquil::RemoteConfig::RemoteConfig::ResetConfigs();
  }

  /// The program starts anew, with what was saved.
  void Open() {
    // Replaces the scene and all four refs below, so a screen fetched before this call must be
    // fetched again after it.
    SharedData::Reset();
    SharedData::IsFirstLoop = false;
    scene.emplace("Scene");
    saver = StartSaver(*scene);
    info = scene->Root().AddChild("info").Add<IProcessor>();
    // Each start is back on level 3; a test that goes on from another level has to set it again,
    // as the first one does with 8.
    info->CurrentLevelNumber.Set(3);
    SharedData::DI().Register<IProcessor>(*info);
    ui = Clone<UIMain>(R"({ "components": { "Rectangle": {}, "UIMain": {} }, "children": [
      { "template": "ui/hud/game-hud.json" },
      { "template": "races/start.json" }, { "template": "races/duck-rows.json" }, { "template": "races/win.json" },
      { "template": "races/balloon-start.json" }, { "template": "races/balloon-join.json" },
      { "template": "races/balloon-board.json" }, { "template": "races/balloon-win.json" }] })");
    ui->Init();
    mode = Clone<Sprocklet::Mode::IProcessor>(R"({ "template": "races/races.json" })");
    mode->Init();
    InitLoops(mode->loops, NoneData{});
  }

  static auto& Config() {
    return Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::RacesConfig>();
  }
  // Lets a test write Duck() = model: the temporary holds a reference, so the assignment reaches
  // the remote value itself.
  struct Rules {
    RemoteValue<RaceModel>& value;
    void operator=(RaceModel model) { value = std::move(model); }
  };
  static Rules Duck() { return {Config().DuckRace}; }
  static Rules Balloon() { return {Config().DuckBalloonRace}; }

  IAsyncLoop& Loop(const char* id) const { return **mode->loops.Find(ID(id)); }
  void Win(int level) {
    info->CurrentLevelNumber.Set(level);
    Loop("CountForRaces").AsyncRun().Forget();
    Pass(0.05f);
  }
  /// The map is open.
  void OpenMap() {
    Loop("OfferRaces").AsyncRun().Forget();
    Pass(0.5f);
  }
  void CloseMap() {
    Loop("OfferRaces").Fail();
    Pass(0.5f);
  }
  static void Click(ClickableView& button) {
    EXPECT_TRUE(button.IsVisible());
    static_cast<Engine::PointerListener&>(button).PointerClick({});
    Pass(0.5f);
  }
  // Relies on the start screen coming up by itself when the map opens.
  void Join() {
    OpenMap();
    Click(*FindScreen<StartScreen>(RaceKind::Duck).joinButton);
    Click(*Standings().continueButton);
  }
  RowsScreen& Standings() { return ui->GetWindow<RowsScreen>(); }
  WinScreen& Prize() { return FindScreen<WinScreen>(RaceKind::Duck); }
  RaceButtonView& Button() { return *ui->GetWindow<Sprocklet::UI::GameHUD>().FivePlayersRaceEventButton; }
  // The signs are separate objects and the first active one counts; an empty string means that
  // none is shown.
  std::string Sign() {
    for (auto* name : {"TimerText", "JoinText", "FinishedText"})
      if (auto& sign = *Button().Object().Find(name); sign.IsActive()) return sign.Get<Engine::Label>().text;
    return "";
  }
  RaceState Saved(const char* race = "duck_race") {
    RaceState state;
    ToolKit::Deserialize(state, *saver, std::string("race_state_") + race);
    return state;
  }
  // Only for a state that holds the player: without one, find gives the end of the list, which
  // must not be dereferenced.
  static Racer Player(const RaceState& state) {
    return *std::ranges::find(state.Racers, true, &Racer::IsPlayer);
  }
  static int Levels(const RaceState& state) {
    int levels = 0;
    for (auto& racer : state.Racers) levels += racer.CurrentProgress;
    return levels;
  }

  double now = 1'700'000'000;
  Ref<Shared::Saver::IProcessor> saver;
  Ref<IProcessor> info;
  Ref<UIMain> ui;
  Ref<Sprocklet::Mode::IProcessor> mode;
};

TEST_F(RacesTest, ThePlayerJoinsIsAwayForHoursWinsAndIsPaidOnce) {
  OpenMap();
  auto& start = FindScreen<StartScreen>(RaceKind::Duck);
  EXPECT_TRUE(start.IsVisible()) << "by itself, on its first level";
  Click(*start.closeButton);
  EXPECT_EQ(Sign(), "Join!");
  Click(Button());
  Click(*start.joinButton);
  EXPECT_FALSE(start.IsVisible());
  EXPECT_TRUE(Standings().IsVisible());
  EXPECT_EQ(Sign(), "12h");
  Click(*Standings().continueButton);
  CloseMap();
  EXPECT_FALSE(Button().IsVisible());
  EXPECT_EQ(Saved().Racers.size(), 5u);

  Win(3);
  Win(3);
  EXPECT_EQ(Levels(Saved()), 1) << "each level counts once";
  now += 3 * 3600;
  Open();
  Pass(0.1f);
  // At two hours a level or less, each of the four others has won at least one in these three
  // hours.
  EXPECT_GE(Levels(Saved()), 1 + 4) << "the others have gone on";
  for (int level : {4, 5, 6, 7}) Win(level);

  // Stands for a reward that is still on its way. It is optional so that reset can end the flight
  // in the middle of the test, and only then may the prize open.
  std::optional<Purse::Flying> hammers(std::in_place, Currency::Hammers, 1);
  OpenMap();
  EXPECT_FALSE(Prize().IsVisible()) << "they would seem to come out of its chest";
  hammers.reset();
  Pass(0.5f);
  EXPECT_TRUE(Prize().IsVisible());
  int place = 1;
  // Racers are saved in the order of their places, so the player's position gives the prize:
  // second place means index 1 and 50 gems.
  for (auto& racer : Saved().Racers) {
    if (racer.IsPlayer) break;
    ++place;
  }
  int gems = std::array{100, 50, 30}[static_cast<std::size_t>(place - 1)];
  Pass(1);
  Click(*Prize().getRewardButton);
  Pass(4);
  EXPECT_EQ(Purse::Get(Currency::Gems), gems);
  EXPECT_FALSE(Prize().IsVisible());
  EXPECT_FALSE(Saved().IsStarted);
  CloseMap();
  Open();
  info->CurrentLevelNumber.Set(8);
  OpenMap();
  EXPECT_FALSE(Prize().IsVisible());
  EXPECT_EQ(Sign(), "Join!");
  EXPECT_EQ(Purse::Get(Currency::Gems), gems);
}

/// Each moment at which the program may end: the prize is either paid, or still to be had.
TEST_F(RacesTest, APrizeIsNeitherLostNorPaidTwice) {
  Join();
  CloseMap();
  // The clock stands still meanwhile, so the others win nothing and the player comes first, for
  // 100 gems.
  for (int level : {3, 4, 5, 6}) Win(level);
  bool wasPaid = false;
  // Each round ends the program 0.3 seconds later than the one before, until the prize was paid in
  // time. Click passes half a second itself, so the first end comes 0.5 seconds after the tap.
  for (float moment = 0; !wasPaid; moment += 0.3f) {
    OpenMap();
    ASSERT_TRUE(Prize().IsVisible()) << moment;
    Pass(1);
    Click(*Prize().getRewardButton);
    Pass(moment);
    Open();
    wasPaid = Purse::Get(Currency::Gems) == 100;
    EXPECT_EQ(Saved().IsStarted, !wasPaid) << moment;
  }
}

TEST_F(RacesTest, ARaceEndsByTimeAndCanBeJoinedAgain) {
  Join();
  CloseMap();
  for (int level : {3, 4, 5}) Win(level);
  // At 360000 seconds, or 100 hours, a level, none of them reaches the goal in the 20 hours that
  // follow, so it is the limit of 12 hours that ends the race.
  Duck() = RaceModel{12, 3, 4, {100, 50, 30}, 360000, 720000, 10};  // the others are slow
  now += 20 * 3600;
  Win(6);
  EXPECT_TRUE(Saved().IsFinished);
  EXPECT_EQ(Player(Saved()).CurrentProgress, 3) << "a level after the end came too late";
  OpenMap();
  EXPECT_EQ(Sign(), "Finished");
  Click(Button());
  ASSERT_TRUE(Standings().IsVisible());
  EXPECT_EQ(Standings().Object().Find("Panel/Body/RemainingTimeText/Text")->Get<Engine::Label>().text,
            "Finished");
  Click(*Standings().closeButton);
  EXPECT_FALSE(Saved().IsStarted);
  EXPECT_EQ(Sign(), "Join!");

  Click(Button());
  auto& start = FindScreen<StartScreen>(RaceKind::Duck);
  Click(*start.joinButton);
  Click(*Standings().continueButton);
  CloseMap();
  now += 20 * 3600;
  info->CurrentLevelNumber.Set(13);
  Pass(0.1f);
  OpenMap();
  Click(*Standings().closeButton);
  EXPECT_TRUE(start.IsVisible()) << "nobody asked how the last one ended, and the next one is due";
}

TEST_F(RacesTest, NeitherAFlightNorAnUpdateCostsTime) {
  Join();
  auto left = FindRace(RaceKind::Duck).Remaining();
  // Nine hours east of UTC the local clock shows another time, but the race still ends at the same
  // instant.
  setenv("TZ", "JST-9", 1);
  tzset();
  EXPECT_EQ(FindRace(RaceKind::Duck).Remaining(), left);
  unsetenv("TZ");
  tzset();
  // The end was fixed when the player joined, so a duration of 1 hour doesn't shorten a race that
  // began with 12.
  Duck() = RaceModel{1, 3, 4, {100, 50, 30}, 3600, 7200, 10};  // shorter from now on
  Pass(0.1f);
  EXPECT_EQ(FindRace(RaceKind::Duck).Remaining(), left);
  EXPECT_EQ(Levels(Saved()), 0);
}

TEST_F(RacesTest, WhoComesTooLateGetsNoPrize) {
  Join();
  CloseMap();
  // Four levels take the others 8 hours at most, so after 11 all four are at the goal and the
  // three prizes are gone.
  now += 11 * 3600;  // all others are there
  for (int level = 3; level < 10; ++level) Win(level);
  EXPECT_EQ(Levels(Saved()), 5 * 4) << "nobody goes on beyond the goal, so the player overtakes nobody there";
  OpenMap();
  EXPECT_FALSE(Prize().IsVisible());
  EXPECT_TRUE(Standings().IsVisible());
  Click(*Standings().continueButton);
  EXPECT_FALSE(Saved().IsStarted);
  EXPECT_EQ(Purse::Get(Currency::Gems), 0);
}

/// Films that end too early change nothing.
TEST_F(RacesTest, AFilmLetsThePlayerJoinAndTriplesThePrize) {
  struct Films final : OmbKit {
    bool isWatched = false;
    std::string last;
    bool isRewardedAvailable(const std::string&) override { return true; }
    void showRewarded(const std::string& film, std::function<void(bool)> onClosed) override {
      last = film;
      onClosed(isWatched);
    }
  } films;
  // This hands over a pointer to a local object, which has to be replaced by nullptr before the
  // test returns. A failed ASSERT would return too early, so use only EXPECT in this test.
  OmbKit::Use(&films);
  auto& variants = Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::VariantsConfig>();
  auto& version = variants.DuckRaceJoinVersion;
  auto& balloonVersion = variants.DuckBalloonChallengeJoinVersion;
  version = 1;
  OpenMap();
  auto& start = FindScreen<StartScreen>(RaceKind::Duck);
  EXPECT_FALSE(start.joinButton->IsVisible());
  Click(*start.joinAdsButton);
  EXPECT_EQ(films.last, "ad_rewarded_race");
  EXPECT_TRUE(start.IsVisible());
  EXPECT_FALSE(Saved().IsStarted);
  films.isWatched = true;
  Click(*start.joinAdsButton);
  EXPECT_TRUE(Saved().IsStarted);
  Click(*Standings().continueButton);
  CloseMap();
  for (int level : {3, 4, 5, 6}) Win(level);
  OpenMap();
  films.isWatched = false;
  Click(*Prize().getMultipliedRewardButton);
  EXPECT_TRUE(Saved().IsStarted);
  films.isWatched = true;
  Click(*Prize().getMultipliedRewardButton);
  // 100 tripled is in the purse at once, while Shown follows only when the gems have flown.
  EXPECT_EQ(Purse::Get(Currency::Gems), 300) << "while the chest still opens";
  EXPECT_EQ(Purse::Shown(Currency::Gems), 0);
  Pass(4);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 300);
  CloseMap();

  // An empty model takes the duck race away, so the map offers the one with balloons.
  Duck() = RaceModel{};
  Balloon() = RaceModel{48, 3, 10, {500, 300, 100}, 3600, 7200, 1};
  balloonVersion = 1;
  OpenMap();
  Click(*FindScreen<StartScreen>(RaceKind::Balloon).joinAdsButton);
  EXPECT_TRUE(ui->GetWindow<JoinPlayersScreen>().IsVisible());
  // After a film the race is saved as started at once. With the plain join button it isn't yet
  // while the others join, as the test with a hundred racers shows.
  EXPECT_TRUE(Saved("duck_balloon_challenge").IsStarted) << "while the others still join";
  balloonVersion = 0;
  version = 0;
  OmbKit::Use(nullptr);
}

/// One screen at a time, however often the player taps, and none that outlives the map.
TEST_F(RacesTest, AScreenOpensOnceAndGoesWithTheMap) {
  OpenMap();
  auto& start = FindScreen<StartScreen>(RaceKind::Duck);
  Click(Button());
  CloseMap();
  EXPECT_FALSE(start.IsVisible());
  OpenMap();
  EXPECT_TRUE(start.IsVisible());
  // A tap while the screen is open must not queue a second opening, which would appear after the
  // close.
  Click(Button());
  Click(*start.closeButton);
  EXPECT_FALSE(start.IsVisible());
}

TEST_F(RacesTest, WhateverIsSentOrSavedTheGameGoesOn) {
  RaceModel good{12, 3, 4, {100}, 60, 60, 10};
  std::vector<RaceModel> broken(5, good);
  // Each copy breaks one field: no period, no levels, a duration whose seconds don't fit into 32
  // bits, a maximum of 3 below the minimum of 60, and a minimum of zero. Such rules must offer no
  // race at all.
  broken[0].OfferShowPeriod = 0;
  broken[1].LevelsToComplete = 0;
  broken[2].DurationInHours = 2'000'000'000;
  broken[3].EnemyMaxCompletionTime = 3;
  broken[4].EnemyMinCompletionTime = 0;
  for (auto& rules : broken) {
    Duck() = rules;
    OpenMap();
    EXPECT_FALSE(Button().IsVisible());
    CloseMap();
  }
  Duck() = good;
  Join();
  CloseMap();
  now += 61;
  for (int level : {3, 4, 5, 6}) Win(level);
  // In 61 seconds, at 60 a level, each of the four others wins one; the player has won four.
  EXPECT_EQ(Levels(Saved()), 4 + 4);
  auto state = Saved();
  // A saved race without its player can't go on, so after the restart it is gone and a new one can
  // be joined.
  state.Racers.erase(std::ranges::find(state.Racers, true, &Racer::IsPlayer));
  ToolKit::Serialize(state, *saver, "race_state_duck_race");
  Open();
  OpenMap();
  EXPECT_EQ(Sign(), "Join!");
}

/// Its board is one for all races: none is left over.
TEST_F(RacesTest, AHundredClimbWithBalloons) {
  Duck() = RaceModel{};
  Balloon() = RaceModel{48, 3, 10, {500, 300, 100}, 3600, 7200, 1};
  auto& board = ui->GetWindow<BoardScreen>();
  for (int race = 0; race < 2; ++race) {
    OpenMap();
    Click(*FindScreen<StartScreen>(RaceKind::Balloon).joinButton);
    auto& others = ui->GetWindow<JoinPlayersScreen>();
    EXPECT_TRUE(others.IsVisible());
    EXPECT_FALSE(Saved("duck_balloon_challenge").IsStarted);
    Pass(8);
    Click(*others.tapToContinueButton);
    EXPECT_TRUE(board.IsVisible());
    auto& content = *board.Object().Find("Safe/Scroll/Content");
    EXPECT_EQ(board.Object().Find("Front/Panel/TimerText/Text")->Get<Engine::Label>().text, "48h");
    // One more than the 10 levels. If the first race left its objects behind, the second would
    // find 22 here and 200 ducks below.
    EXPECT_EQ(content.Find("LevelsRoot")->Children().size(), 11u);
    EXPECT_EQ(content.Find("DucksRoot")->Children().size(), 100u);
    now += 50 * 3600;
    Pass(0.5f);
    EXPECT_TRUE(board.Object().Find("Front/YouLoseView")->IsActive());
    // In the first round the goal drops from 10 levels to 5 while the board is open, and the race
    // must still end properly.
    Balloon() = RaceModel{48, 3, race == 0 ? 5 : 10, {500, 300, 100}, 3600, 7200, 1};  // shorter meanwhile
    now += 2;
    Click(*board.continueButton);
    EXPECT_FALSE(Saved("duck_balloon_challenge").IsStarted);
    CloseMap();
    Balloon() = RaceModel{48, 3, 10, {500, 300, 100}, 3600, 7200, 1};
  }
}

}  // namespace Vadirivu::Races
